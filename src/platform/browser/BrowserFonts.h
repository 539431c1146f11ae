#pragma once
#include "engine/scene/MachineFont.h"

namespace platform {

// The browser's own, by which it shows any page.
class BrowserFonts final : public engine::MachineFont {
public:
    engine::Writing write(std::string_view run, float size) override;
};

}  // namespace platform
