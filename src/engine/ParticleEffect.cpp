/*
 * Fills a ParticleEffect from an XML element. Attributes go through set, where the type of the
 * field picks the parse overload, and child elements are appended to bursts and over by readParts.
 * The first thing not understood ends the reading with false and a message in error; what was read
 * before it stays in the effect.
 */
#include <pugixml.hpp>

#include "engine/Fields.h"
#include "engine/Particles.h"
#include "engine/Text.h"

namespace engine {

namespace {
// Like the overloads for int and bool, leaves the old value when the text is no number, so
// defaults survive.
bool parse(std::string_view text, float& out) {
    std::optional<float> number = parseFloat(text);
    if (number) out = *number;
    return number.has_value();
}
bool parse(std::string_view text, int& out) {
    std::optional<std::int32_t> number = parseInt(text);
    if (number) out = *number;
    return number.has_value();
}
bool parse(std::string_view text, bool& out) {
    std::optional<bool> flag = parseBool(text);
    if (flag) out = *flag;
    return flag.has_value();
}
bool parse(std::string_view text, Color& out) {
    std::uint32_t hex = 0;
    // Only "#" and six hex digits will do.
    if (text.size() != 7 || text[0] != '#') return false;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + 7, hex, 16);
    // A digit that is not hex stops from_chars early, as in "#12x456", and the text is refused.
    if (error != std::errc() || end != text.data() + 7) return false;
    // Keeps the alpha already there, so color and alpha may stand in either order in an element.
    out = Color::rgb(hex).withAlpha(out.a);
    return true;
}
// One number stands for both.
bool parsePair(std::string_view text, float& a, float& b) {
    // "0.4 0.8" gives 0.4 and 0.8, while "5" has no gap and gives 5 twice. If only the second
    // number is bad, the first is already stored.
    std::size_t gap = text.find(' ');
    return parse(text.substr(0, gap), a) && parse(gap == text.npos ? text : text.substr(gap + 1), b);
}
bool parse(std::string_view text, Range& out) { return parsePair(text, out.from, out.to); }
bool parse(std::string_view text, Vec2& out) { return parsePair(text, out.x, out.y); }

// Hands every attribute to `set`, until one is refused.
template <class Set>
bool eachAttribute(const pugi::xml_node& element, std::string& error, Set set) {
    for (const pugi::xml_attribute& a : element.attributes()) {
        if (set(std::string_view(a.name()), std::string_view(a.value()))) continue;
        error = join("<", element.name(), "> does not understand ", a.name(), "=\"", a.value(), "\"");
        return false;
    }
    return true;
}
}  // namespace

bool ParticleEffect::set(std::string_view name, std::string_view value, const SpriteFinder& sprites) {
#define FIELD(field) \
    if (name == #field) return parse(value, field);
    // Attributes are named exactly as the fields, so a field becomes readable by joining this
    // list. A match returns at once with the result of parse. A sprite that is not found is
    // refused like a bad number.
    ENGINE_EACH(FIELD, duration, loop, playOnActive, glow, local, max, color, rate, direction, spread, area, life,
                speed, size, angle, turn, gravity, drag)
#undef FIELD
    return name == "sprite" && (sprite = sprites(value)) != nullptr;
}

bool ParticleEffect::readParts(const pugi::xml_node& element, std::string& error) {
    for (const pugi::xml_node& part : element.children()) {
        std::string_view kind = part.name();
        // XML comments are passed over; other nodes must be a burst or an over.
        bool fine = part.type() == pugi::node_comment;
        if (kind == "burst") {
            // Appended before its attributes are read, so those left out keep their defaults.
            Burst& burst = bursts.emplace_back();
            fine = eachAttribute(part, error, [&](std::string_view name, std::string_view value) {
                return name == "at" ? parse(value, burst.at) : name == "count" && parse(value, burst.count);
            });
        } else if (kind == "over") {
            Key& key = over.emplace_back();
            fine = eachAttribute(part, error, [&](std::string_view name, std::string_view value) {
                if (name == "t") return parse(value, key.t);
                if (name == "color") return parse(value, key.color);
                if (name == "alpha") return parse(value, key.color.a);
                return name == "size" && parse(value, key.size);
            });
        } else if (!fine) {
            // Reached only for unknown parts. For a bad attribute, eachAttribute has already
            // written the message.
            error = join("<", element.name(), "> has no part <", kind, ">");
        }
        if (!fine) return false;
    }
    return true;
}

bool ParticleEffect::read(const pugi::xml_node& element, const SpriteFinder& sprites, std::string& error) {
    auto take = [&](std::string_view name, std::string_view value) { return set(name, value, sprites); };
    // The parts are read only when all attributes were understood, so error keeps the first
    // message.
    return eachAttribute(element, error, take) && readParts(element, error);
}

}  // namespace engine
