/*
 * Flips a switch by click or from code and keeps its mark in step. Both ways go through setOn(),
 * which updates the mark before it tells the listeners.
 */
#include "engine/controls/Toggle.h"

#include "engine/controls/Button.h"
#include "engine/scene/ComponentTable.h"

namespace engine {

void Toggle::setOn(bool on) {
    // Setting the same value again stays silent.
    if (on_ == on) return;
    on_ = on;
    show();
    changed.send(on);
}

void Toggle::show() {
    if (SceneObject* mark = object().child("Checkmark")) mark->setActive(on_);
}

void Toggle::OnPointerClick(const PointerEvent&) {
    if (isInteractable && takesInput(object())) setOn(!on_);
}

COMPONENT(Toggle) {
    table.attribute("on", &Toggle::setOn);
    table.attribute("interactable", &Toggle::isInteractable);
    table.event("change", &Toggle::changed);
}

}  // namespace engine
