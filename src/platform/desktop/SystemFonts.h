#pragma once
#include <memory>

#include "engine/scene/MachineFont.h"

namespace platform {

// The fonts that are installed, chosen by fontconfig: for each character the first that has it, bold if it can be.
class SystemFonts final : public engine::MachineFont {
public:
    SystemFonts();
    ~SystemFonts() override;
    engine::Writing write(std::string_view run, float size) override;

private:
    struct Installed;
    std::unique_ptr<Installed> installed_;  // looked for when something is written
};

}  // namespace platform
