#pragma once
#include "engine/base/Notice.h"
#include "engine/controls/Input.h"

namespace engine {

class Button final : public Component, public PointerDownHandler, public PointerUpHandler, public PointerClickHandler {
public:
    Notice<> clicked;
    Notice<> pressed;  // the finger went down on it

    bool isInteractable = true;  // when not, it still catches touches
    bool closes = false;         // something that is open: the Escape key and a phone's way back press it too
    bool once = false;           // quick taps press it once, and not at all where the first one was for another
    bool isHeld() const { return held_; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void activated(bool active) override;

private:
    void setHeld(bool held);  // its picture is darker meanwhile
    bool held_ = false;
};

// False when a canvas group of the object or above it is switched off.
bool takesInput(const SceneObject& object);

}  // namespace engine
