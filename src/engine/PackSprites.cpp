#include "engine/PackSprites.h"

#include <algorithm>

#include "engine/Resources.h"
#include "engine/SpriteSet.h"
#include "engine/TexturePages.h"

namespace engine {

namespace {
constexpr float kLargest = 300;  // logical pixels of a side

struct PackedPages {
    std::vector<PageId> pages;
    ~PackedPages() {
        for (PageId page : pages) texturePages().release(page);
    }
};
}  // namespace

void packSprites(World& world) {
    std::vector<Sprite*> all, small;
    for (const auto& set : world.part<Resources>().loaded<SpriteSet>())
        for (const Sprite& sprite : set->sprites) {
            // Where a picture lies in memory is no part of what it is; everything else stays as it was loaded.
            all.push_back(const_cast<Sprite*>(&sprite));
            if (std::max(sprite.drawn.size().x, sprite.drawn.size().y) <= kLargest) small.push_back(all.back());
        }
    std::vector<PageId>& pages = world.part<PackedPages>().pages;
    pages.push_back(texturePages().pack(small));
    std::erase_if(pages, [&](PageId page) {
        if (std::ranges::any_of(all, [&](const Sprite* sprite) { return sprite->page == page; })) return false;
        texturePages().release(page);
        return true;
    });
}

}  // namespace engine
