#pragma once
#include "engine/Input.h"
#include "engine/Notice.h"

namespace engine {

// A switch. What shows that it is on is the child object named "Checkmark", if there is one.
class Toggle final : public Component, public PointerClickHandler {
public:
    Notice<bool> changed;  // also when code changes it

    bool isOn() const { return on_; }
    void setOn(bool on);
    void setInteractable(bool on) { interactable_ = on; }

    void created() override { show(); }
    void OnPointerClick(const PointerEvent& event) override;

private:
    void show();
    bool on_ = false, interactable_ = true;
};

}  // namespace engine
