#pragma once
// The pictures in memory, many to a page. The platform copies pages that changed to the graphics card before it draws.
// They are the same for every world, so all worlds of a process share them.
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/Sprite.h"

namespace engine {

struct TexturePage {
    int width = 0, height = 0;
    std::vector<std::uint32_t> pixels;  // r, g, b, a from the lowest byte, premultiplied, first row on top
    bool dirty = true;                  // changed since the platform took it
    bool smooth = true;                 // shown smaller than it is without flicker; off where pixels keep changing
};

class TexturePages {
public:
    TexturePages();

    PageId add(int width, int height, std::vector<std::uint32_t> pixels, bool smooth = true);
    void release(PageId page);
    TexturePage* find(PageId page) const;  // null when it was released
    int end() const { return static_cast<int>(pages_.size()); }

    // Copies the pictures to one new page and points the sprites at it, so that they are drawn together. What doesn't
    // fit stays where it is. Answers the new page, for its release.
    PageId pack(std::span<Sprite* const> sprites, int side = 2048);

private:
    std::vector<std::unique_ptr<TexturePage>> pages_;
};

TexturePages& texturePages();

}  // namespace engine
