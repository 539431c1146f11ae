#pragma once
// Seeded random numbers, the same on every machine.
#include <cstdint>
#include <string>

#include "engine/base/Vec.h"

namespace engine {

class Random {
public:
    explicit Random(std::uint64_t seed = 1) { reseed(seed); }
    void reseed(std::uint64_t seed);

    std::uint32_t bits();
    float unit() { return static_cast<float>(bits() >> 8) * 0x1p-24f; }  // from 0 to below 1
    float real(float a, float b);                                        // both ends possible
    int below(int a, int b) { return b <= a ? a : a + static_cast<int>(pick(static_cast<std::uint32_t>(b - a))); }
    int within(int a, int b) { return below(a, b + 1); }  // both ends possible
    bool chance(float percent) { return unit() * 100 < percent; }
    Vec2 inCircle();  // evenly spread, radius 1

private:
    std::uint32_t pick(std::uint32_t count);  // from 0 to below count, evenly
    std::uint64_t state_ = 0;
};

// A new identity text of 36 characters, never from a seeded stream.
std::string newIdentity();

}  // namespace engine
