#pragma once
#include "engine/base/Vec.h"

// One step on the way to a place; never past it, and none when it is as good as reached.
inline engine::Vec3 stepToward(engine::Vec3 from, engine::Vec3 destination, float length) {
    constexpr float kReached = 0.01f;
    const float way = distance(from, destination);
    return way > kReached ? engine::lerp(from, destination, length / way) : from;
}
