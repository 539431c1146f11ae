#pragma once
// The baked pictures of one drawing in one look.
//
// A set is named after its drawing and the style sheets laid over the base look, which is the blue side's:
// "units/human_swordsman", "units/human_swordsman.red", "units/human_swordsman.red.golden", "screen/icons".
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Sprite.h"

namespace engine {

struct SpriteSet {
    std::string name;
    std::vector<Sprite> sprites;  // as they are drawn, back to front; the same parts in every look
    // From here on they are the widened shapes of the parts before, in the same order; -1: it has none.
    int firstRim = -1;
    const Sprite* rim(std::size_t part) const {
        return firstRim < 0 ? nullptr : &sprites[static_cast<std::size_t>(firstRim) + part];
    }

    // The marked points of a drawing that moves, in logical pixels from the foot, y up. Those with a sprite are its
    // body parts.
    struct Joint {
        std::string name;
        Vec2 place;
        int sprite = -1;
    };
    std::vector<Joint> joints;

    const Sprite* find(std::string_view sprite) const;  // by its exact name, or null

    SpriteSet() = default;
    SpriteSet(const SpriteSet&) = delete;
    SpriteSet& operator=(const SpriteSet&) = delete;
    ~SpriteSet();  // releases its pages

    // Where the sprites lie on the pages of the set; they may since have been packed on another one, see PackSprites.h.
    struct Home {
        PageId page = 0;
        Rect uv;
    };
    std::vector<Home> homes;
};

// Reads a set. Its pixels are read when they are drawn, those of large pictures one by one. Each call reads anew: the
// resource store shares what it has loaded. Null when there is no such set; one that is broken logs a line.
std::shared_ptr<SpriteSet> loadSpriteSet(std::string_view name);

}  // namespace engine
