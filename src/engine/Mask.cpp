/*
 * Makes the object's rectangle clip from the mask's creation until it is destroyed.
 */
#include "engine/Mask.h"

#include "engine/ComponentTable.h"
#include "engine/Rectangle.h"

namespace engine {

void Mask::created() { Rectangle::of(object()).clips = true; }

void Mask::destroyed() {
    if (object().rectangle()) object().rectangle()->clips = false;
}

COMPONENT(Mask) {}

}  // namespace engine
