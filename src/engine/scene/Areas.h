#pragma once
// Boxes and circles as pure geometry in world space; they follow their object and its scale.
#include "engine/base/Vec.h"
#include "engine/scene/Component.h"

namespace engine {

class BoxArea final : public Component {
public:
    Vec3 offset, size{1, 1, 1};  // in the object's own space

    Vec3 center() const;
    Vec3 worldSize() const;
    Vec3 min() const { return center() - worldSize() * 0.5f; }
    Vec3 max() const { return center() + worldSize() * 0.5f; }
    bool overlaps(const BoxArea& other) const;  // on all three axes, edges included
};

class CircleArea final : public Component {
public:
    Vec3 offset;
    float radius = 0.5f;

    Vec3 center() const;
    float worldRadius() const;  // scaled by the larger of x and y
    bool overlaps(const CircleArea& other) const;
    bool overlaps(const BoxArea& box) const;
};

}  // namespace engine
