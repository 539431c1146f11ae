/*
 * Hangs the group on its object's rectangle, where painting, hit tests and takesInput look for it,
 * and takes it off again at the end so that no dead pointer stays behind.
 */
#include "engine/controls/CanvasGroup.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"

namespace engine {

void CanvasGroup::created() { Rectangle::of(object()).group = this; }

void CanvasGroup::destroyed() {
    if (Rectangle* rectangle = object().rectangle()) rectangle->group = nullptr;
}

COMPONENT(CanvasGroup) {
    table.attribute("alpha", &CanvasGroup::setAlpha);
    table.attribute("interactable", &CanvasGroup::isInteractable);
    table.attribute("blocksTouches", &CanvasGroup::blocksTouches);
}

}  // namespace engine
