#pragma once
// One picture on a texture page.
#include <cstdint>
#include <string>

#include "engine/base/Vec.h"

namespace engine {

using PageId = std::uint16_t;  // see TexturePages; 0 is a page that is white all over

struct Sprite {
    std::string name;
    PageId page = 0;
    Rect uv{{0, 0}, {1, 1}};  // on the page, 0 to 1, y down

    // In logical pixels. The whole picture may be larger than what is drawn of it, since clear edges are not stored.
    Vec2 size;               // of the whole picture
    Rect drawn;              // the stored part, from the lower left corner of the whole, y up
    Vec2 pivot{0.5f, 0.5f};  // of the whole, 0 to 1, y up

    // Nine-slice cuts from the edges of the whole, 0 where the picture stretches as one.
    float left = 0, top = 0, right = 0, bottom = 0;
};

}  // namespace engine
