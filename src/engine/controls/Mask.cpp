/*
 * Switches clipping on in its object's rectangle, and off again if that still exists at the end.
 */
#include "engine/controls/Mask.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"

namespace engine {

void Mask::created() { Rectangle::of(object()).clips = true; }

void Mask::destroyed() {
    if (object().rectangle()) object().rectangle()->clips = false;
}

COMPONENT(Mask) {}

}  // namespace engine
