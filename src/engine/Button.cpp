/*
 * Turns pointer events into the notices pressed and clicked and remembers whether it is held. Both
 * notices need the button and the canvas groups on and above its object to accept input.
 */
#include "engine/Button.h"

#include "engine/CanvasGroup.h"
#include "engine/ComponentTable.h"
#include "engine/Rectangle.h"

namespace engine {

bool takesInput(const SceneObject& object) {
    for (const SceneObject* o = &object; o; o = o->parent())
        if (o->rectangle() && o->rectangle()->group && !o->rectangle()->group->isInteractable) return false;
    return true;
}

void Button::OnPointerDown(const PointerEvent&) {
    if (!isInteractable || !takesInput(object())) return;
    held_ = true;
    pressed.send();
}

// Clears without asking, so a button switched off during a press does not stay held.
void Button::OnPointerUp(const PointerEvent&) { held_ = false; }

void Button::OnPointerClick(const PointerEvent&) {
    if (isInteractable && takesInput(object())) clicked.send();
}

COMPONENT(Button) {
    table.attribute("interactable", &Button::isInteractable);
    table.event("click", &Button::clicked);
    table.event("press", &Button::pressed);
}

}  // namespace engine
