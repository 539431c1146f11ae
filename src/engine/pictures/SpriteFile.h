#pragma once
// How a baked sprite set is stored: a line of JSON that describes the page, then its pixels compressed.
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"

namespace engine {

struct SpriteFile {
    // Pixels of the page for each logical pixel, as a rule.
    static constexpr float kDensity = 2;

    struct Picture {
        std::string name;
        std::array<int, 4> place{};     // on the page: left, top, width, height
        std::array<float, 2> size{};    // of the whole, in logical pixels like all that follows
        std::array<float, 2> corner{};  // lower left corner of the stored part, from that of the whole
        std::array<float, 2> pivot{};   // of the whole, 0 to 1
        std::array<float, 4> cuts{};    // left, top, right, bottom
        float density = kDensity;
        FIELDS(name, place, size, corner, pivot, cuts, density)
    };
    struct Joint {
        std::string name;
        std::array<float, 2> place{};
        int picture = -1;
        FIELDS(name, place, picture)
    };

    int width = 0, height = 0;
    std::vector<Picture> pictures;
    int firstRim = -1;  // from here on they are the rims of the pictures before, in the same order
    std::vector<Joint> joints;
    std::vector<std::uint32_t> pixels;  // r, g, b, a from the lowest byte, premultiplied, first row on top
    FIELDS(width, height, pictures, firstRim, joints)

    std::string encode() const;
    enum class Part { DESCRIPTION, ALL };  // without pixels, or with them
    // Nothing when the content is broken, with the reason in `error`.
    static std::optional<SpriteFile> decode(std::string_view content, std::string& error, Part part = Part::ALL);
};

}  // namespace engine
