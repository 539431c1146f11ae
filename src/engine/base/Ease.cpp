#include "engine/base/Ease.h"

#include <cmath>

namespace engine {

namespace {
constexpr float kOvershoot = 1.70158f;
constexpr float kOvershootBoth = kOvershoot * 1.525f;

float bounce(float t) {
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d) return t -= 1.5f / d, n * t * t + 0.75f;
    if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + 0.9375f;
    return t -= 2.625f / d, n * t * t + 0.984375f;
}

float square(float t) { return t * t; }
float cube(float t) { return t * t * t; }
}  // namespace

float ease(Ease kind, float t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    const float u = 1 - t;  // time left
    switch (kind) {
        case Ease::LINEAR: return t;
        case Ease::OUT_QUAD: return 1 - u * u;
        case Ease::IN_CUBIC: return cube(t);
        case Ease::OUT_CUBIC: return 1 - cube(u);
        case Ease::IN_OUT_CUBIC: return t < 0.5f ? 4 * cube(t) : 1 - 4 * cube(u);
        case Ease::OUT_SINE: return std::sin(t * 1.57079633f);
        case Ease::IN_CIRC: return 1 - std::sqrt(1 - t * t);
        case Ease::OUT_CIRC: return std::sqrt(1 - u * u);
        case Ease::IN_OUT_CIRC:
            return t < 0.5f ? (1 - std::sqrt(1 - 4 * t * t)) / 2 : (1 + std::sqrt(1 - 4 * u * u)) / 2;
        case Ease::IN_EXPO: return std::exp2(-10 * u);
        case Ease::OUT_EXPO: return 1 - std::exp2(-10 * t);
        case Ease::IN_OUT_EXPO: return t < 0.5f ? std::exp2(20 * t - 10) / 2 : 1 - std::exp2(10 - 20 * t) / 2;
        case Ease::IN_BACK: return square(t) * ((kOvershoot + 1) * t - kOvershoot);
        case Ease::OUT_BACK: return 1 - square(u) * ((kOvershoot + 1) * u - kOvershoot);
        case Ease::IN_OUT_BACK: {
            float v = t < 0.5f ? 2 * t : 2 * u;
            float half = square(v) * ((kOvershootBoth + 1) * v - kOvershootBoth) / 2;
            return t < 0.5f ? half : 1 - half;
        }
        case Ease::OUT_BOUNCE: return bounce(t);
    }
    return t;
}

}  // namespace engine
