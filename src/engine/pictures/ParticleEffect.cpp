// How templates write particle effects.
#include "engine/pictures/Particles.h"
#include "engine/scene/ComponentTable.h"

namespace engine {

namespace {
// The words of a text, each to its value; the last ones may be missing.
template <class... Values>
bool readWords(std::string_view text, Values&... values) {
    auto next = [&text](auto& value) {
        if (text.empty()) return true;
        std::size_t gap = text.find(' ');
        bool good = readValue(text.substr(0, gap), value);
        text = gap == text.npos ? std::string_view() : trim(text.substr(gap));
        return good;
    };
    return !text.empty() && (next(values) && ...) && text.empty();
}
}  // namespace

static bool readValue(std::string_view text, Range& range) {
    if (!readWords(text, range.from, range.to)) return false;
    if (text.find(' ') == text.npos) range.to = range.from;
    return true;
}
static bool readValue(std::string_view text, ParticleEffect::Burst& burst) {
    return readWords(text, burst.at, burst.count);
}
static bool readValue(std::string_view text, ParticleEffect::Key& key) {
    return readWords(text, key.t, key.color, key.size);
}

#define EFFECT(field)                                                                \
    table.attribute(                                                                 \
        #field, +[](ParticleSystem& system, decltype(ParticleEffect::field) value) { \
            system.effect.field = std::move(value);                                  \
        });

COMPONENT(ParticleSystem) {
    ENGINE_EACH(EFFECT, duration, loop, playOnActive, glow, local, max, sprite, color, rate, bursts, direction, spread,
                area, lifetimes, speeds, sizes, angles, turns, gravity, drag, over)
    table.attribute("order", &ParticleSystem::sortingOrder);
}

}  // namespace engine
