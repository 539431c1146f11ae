/*
 * Turns pointer notices into a button's signals and shades its picture while it is held. A press
 * or click goes out only if neither the button nor a group at or above it is switched off. The
 * held look changes through setHeld alone.
 */
#include "engine/controls/Button.h"

#include "engine/controls/CanvasGroup.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Rectangle.h"

namespace engine {

namespace {
constexpr Color kShade = Color::rgb(0x2b1a2e);
constexpr float kShadeWeight = 0.25f;
}  // namespace

bool takesInput(const SceneObject& object) {
    for (const SceneObject* o = &object; o; o = o->parent())
        if (o->rectangle() && o->rectangle()->group && !o->rectangle()->group->isInteractable) return false;
    return true;
}

void Button::OnPointerDown(const PointerEvent&) {
    if (!isInteractable || !takesInput(object())) return;
    setHeld(true);
    pressed.send();
    world().system<Input>().buttonPressed.send(*this);
}

void Button::OnPointerUp(const PointerEvent&) { setHeld(false); }

// Either way the hold ends: Input sends nothing to an inactive object, so a button hidden under a
// finger would miss its OnPointerUp and stay dark.
void Button::activated(bool) { setHeld(false); }

void Button::setHeld(bool held) {
    // The picture's fill is touched only on a real change.
    if (held == held_) return;
    held_ = held;
    if (Drawable* picture = object().drawable()) {
        picture->fillColor = kShade;
        picture->fillPhase = held ? kShadeWeight : 0;
    }
}

void Button::OnPointerClick(const PointerEvent& event) {
    // Input::click decides what counts as repeated, by time and place.
    if (once && event.isRepeated) return;
    if (isInteractable && takesInput(object())) clicked.send();
}

COMPONENT(Button) {
    table.attribute("interactable", &Button::isInteractable);
    table.attribute("closes", &Button::closes);
    table.attribute("once", &Button::once);
    table.event("click", &Button::clicked);
    table.event("press", &Button::pressed);
}

}  // namespace engine
