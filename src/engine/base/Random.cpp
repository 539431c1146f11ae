/*
 * Draws repeatable numbers from a 64-bit state, and identities from the system's random device.
 * The other draws go through bits(), so their order decides what each one gets.
 */
#include "engine/base/Random.h"

#include <random>

namespace engine {

void Random::reseed(std::uint64_t seed) {
    state_ = seed * 0x9E3779B97F4A7C15ull + 0xD1B54A32D192ED03ull;
    bits();
    bits();
}

// PCG32: small, fast and good enough to hide its pattern from any player.
std::uint32_t Random::bits() {
    std::uint64_t old = state_;
    state_ = old * 6364136223846793005ull + 1442695040888963407ull;
    auto shifted = static_cast<std::uint32_t>(((old >> 18) ^ old) >> 27);
    auto turn = static_cast<std::uint32_t>(old >> 59);
    // The mask turns a left shift by 32, undefined when turn is 0, into one by 0.
    return shifted >> turn | shifted << ((32 - turn) & 31);
}

std::uint32_t Random::pick(std::uint32_t count) {
    // The high half of the product: with count 6, bits of 0x80000000 give 3.
    return static_cast<std::uint32_t>(static_cast<std::uint64_t>(bits()) * count >> 32);
}

float Random::real(float a, float b) {
    float t = static_cast<float>(bits() >> 8) / 16777215.0f;
    return a + (b - a) * t;
}

Vec2 Random::inCircle() {
    for (;;) {
        Vec2 p{real(-1, 1), real(-1, 1)};
        // Points in the square's corners are drawn again, so the number of draws varies.
        if (p.lengthSquared() <= 1) return p;
    }
}

std::string newIdentity() {
    std::random_device source;
    constexpr char kHex[] = "0123456789abcdef";
    std::string id = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& c : id) {
        if (c == 'x') c = kHex[source() & 15];
        if (c == 'y') c = kHex[8 | (source() & 3)];
    }
    return id;
}

}  // namespace engine
