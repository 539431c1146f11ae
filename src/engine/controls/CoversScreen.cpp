/*
 * Fits its object's scale to the window at creation and on each update; the object must have a
 * rectangle.
 */
#include "engine/controls/CoversScreen.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Screen.h"

namespace engine {

void CoversScreen::created() { update(0); }

void CoversScreen::update(float) {
    const float middle = screen().height / 2, beside = std::abs(object().localPosition().y);
    const Rect window = screen().visible();
    // Growth goes both ways from the object's middle, hence the doubling below. With the middle at
    // 640, a window from -100 to 1380 and an offset of 20, it is 760, so a height of 1000 needs
    // scale 1.52.
    const float farthest = std::max(window.max.y - middle, middle - window.min.y) + beside;
    object().setLocalScale(std::max(2 * farthest / object().rectangle()->size().y, 1.0f));
}

COMPONENT(CoversScreen) {}

}  // namespace engine
