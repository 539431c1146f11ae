/*
 * Takes a graphic's area from its object's rectangle, or an empty one without it, and places that
 * area in the world by the object's transform.
 */
#include "engine/Graphic.h"

#include "engine/ComponentTable.h"
#include "engine/Rectangle.h"

namespace engine {

Rect Graphic::area() const { return object().rectangle() ? object().rectangle()->area() : Rect{}; }

Rect Graphic::worldBounds() const { return boundsOf(area(), object().transform()); }

COMPONENT(Graphic) {
    table.attribute("color", &Graphic::setColor);
    table.attribute("alpha", &Graphic::setAlpha);
    table.attribute("touch", &Graphic::catchesTouches);
}

}  // namespace engine
