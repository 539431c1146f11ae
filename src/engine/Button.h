#pragma once
#include "engine/Input.h"
#include "engine/Notice.h"

namespace engine {

class Button final : public Component, public PointerDownHandler, public PointerUpHandler, public PointerClickHandler {
public:
    Notice<> clicked;
    Notice<> pressed;  // the finger went down on it

    // When not, it still catches touches.
    bool isInteractable() const { return interactable_; }
    void setInteractable(bool on) { interactable_ = on; }
    bool isPressed() const { return held_; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;

private:
    bool interactable_ = true, held_ = false;
};

// False when the component or a canvas group above it is switched off for touches.
bool isInteractable(const SceneObject& object);

}  // namespace engine
