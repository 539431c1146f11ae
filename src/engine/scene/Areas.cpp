/*
 * Works out the place and extent of boxes and circles in the world anew on each call, from the
 * transform of their object, and tests them for contact. Boxes stay parallel to the axes: only the
 * object's scale enters their size.
 */
#include "engine/scene/Areas.h"

#include <cmath>

#include "engine/scene/ComponentTable.h"

namespace engine {

Vec3 BoxArea::center() const { return object().toWorld(offset); }

Vec3 BoxArea::worldSize() const {
    Vec3 scale = object().worldScale();
    // Without abs a mirrored object would swap min and max, and overlaps would fail.
    return {std::abs(size.x * scale.x), std::abs(size.y * scale.y), std::abs(size.z * scale.z)};
}

bool BoxArea::overlaps(const BoxArea& other) const {
    Vec3 a = min(), b = max(), c = other.min(), d = other.max();
    return a.x <= d.x && b.x >= c.x && a.y <= d.y && b.y >= c.y && a.z <= d.z && b.z >= c.z;
}

Vec3 CircleArea::center() const { return object().toWorld(offset); }

float CircleArea::worldRadius() const {
    Vec3 scale = object().worldScale();
    return radius * std::max(std::abs(scale.x), std::abs(scale.y));
}

bool CircleArea::overlaps(const CircleArea& other) const {
    return distance(center(), other.center()) <= worldRadius() + other.worldRadius();
}

bool CircleArea::overlaps(const BoxArea& box) const {
    Vec3 c = center(), a = box.min(), b = box.max();
    // The point of the box closest to the centre; for a centre inside the box it is the centre
    // itself, at distance 0.
    Vec3 nearest{std::clamp(c.x, a.x, b.x), std::clamp(c.y, a.y, b.y), std::clamp(c.z, a.z, b.z)};
    return distance(c, nearest) <= worldRadius();
}

COMPONENT(BoxArea) {
    table.attribute("offset", &BoxArea::offset);
    table.attribute("size", &BoxArea::size);
}

COMPONENT(CircleArea) {
    table.attribute("offset", &CircleArea::offset);
    table.attribute("radius", &CircleArea::radius);
}

}  // namespace engine
