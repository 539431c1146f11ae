#pragma once
#include "engine/base/Notice.h"
#include "engine/controls/Input.h"

namespace engine {

// A switch. The child object "Checkmark", if there is one, shows that it is on.
class Toggle final : public Component, public PointerClickHandler {
public:
    Notice<bool> changed;  // also when code changes it
    bool isInteractable = true;

    bool isOn() const { return on_; }
    void setOn(bool on);

    void created() override { show(); }
    void OnPointerClick(const PointerEvent& event) override;

private:
    void show();
    bool on_ = false;
};

}  // namespace engine
