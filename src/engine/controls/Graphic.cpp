/*
 * Takes a control's extent from its rectangle and carries it through the object's transform for
 * the bounds in the world; without a rectangle the area is empty.
 */
#include "engine/controls/Graphic.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"

namespace engine {

Rect Graphic::area() const { return object().rectangle() ? object().rectangle()->area() : Rect{}; }

Rect Graphic::worldBounds() const { return boundsOf(area(), object().transform()); }

COMPONENT(Graphic) {
    table.attribute("color", &Graphic::setColor);
    table.attribute("alpha", &Graphic::setAlpha);
    table.attribute("touch", &Graphic::catchesTouches);
}

}  // namespace engine
