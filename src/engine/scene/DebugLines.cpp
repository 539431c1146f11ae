/*
 * Builds rectangles and circles out of single lines, which wait in one list until step() clears
 * it.
 */
#include "engine/scene/DebugLines.h"

namespace engine {

void DebugLines::rectangle(const Rect& area, Color color) {
    Vec2 corners[] = {area.min, {area.max.x, area.min.y}, area.max, {area.min.x, area.max.y}};
    for (int i = 0; i < 4; ++i) line(corners[i], corners[(i + 1) % 4], color);
}

void DebugLines::circle(Vec3 middle, float radius, Color color) {
    constexpr int kSides = 32;
    // Steps of 360 / 32 = 11.25 degrees; at(32) is a whole turn and closes the circle.
    auto at = [&](int i) {
        return middle.xy() + Affine::of({}, static_cast<float>(i) * 360 / kSides, {1, 1}).apply({radius, 0});
    };
    for (int i = 0; i < kSides; ++i) line(at(i), at(i + 1), color);
}

}  // namespace engine
