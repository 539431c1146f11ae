/*
 * Packs the loaded sprites, smallest first, onto one new texture page, then releases earlier
 * packed pages that no loaded sprite uses. The world keeps the list of pages in PackedPages, whose
 * destructor releases the rest.
 */
#include "engine/PackSprites.h"

#include <algorithm>

#include "engine/Resources.h"
#include "engine/SpriteFile.h"
#include "engine/SpriteSet.h"
#include "engine/TexturePages.h"

namespace engine {

namespace {
constexpr int kSide = 2048;
constexpr float kFilled = 0.8f;  // of the page; rows of unequal pictures leave gaps

float areaOf(const Sprite* sprite) {
    const Vec2 size = sprite->drawn.size() * SpriteFile::kDensity;
    return size.x * size.y;
}

struct PackedPages {
    std::vector<PageId> pages;
    ~PackedPages() {
        for (PageId page : pages) texturePages().release(page);
    }
};
}  // namespace

void packSprites(World& world) {
    std::vector<Sprite*> all;
    for (const auto& set : world.part<Resources>().loaded<SpriteSet>())
        for (const Sprite& sprite : set->sprites)  // where it lies in memory is no part of what a resource is
            all.push_back(const_cast<Sprite*>(&sprite));
    std::ranges::stable_sort(all, {}, areaOf);
    std::size_t count = 0;
    // The area is added before the test, so the sprite that would reach the limit, about 3.36
    // million of the page's 4.19 million pixels, is left out along with the larger ones after it.
    for (float area = 0; count < all.size() && (area += areaOf(all[count])) < kFilled * kSide * kSide;) ++count;

    std::vector<PageId>& pages = world.part<PackedPages>().pages;
    pages.push_back(texturePages().pack(std::span(all).first(count), kSide));
    std::erase_if(pages, [&](PageId page) {
        if (std::ranges::any_of(all, [&](const Sprite* sprite) { return sprite->page == page; })) return false;
        texturePages().release(page);
        return true;
    });
}

}  // namespace engine
