#pragma once
// The pictures in memory, many to a page. The platform copies what changed to the graphics card before it draws.
// They are the same for every world, so all worlds of a process share them.
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/Sprite.h"

namespace engine {

struct TexturePage {
    int width = 0, height = 0;
    std::vector<std::uint32_t> pixels;   // r, g, b, a from the lowest byte, premultiplied, first row on top
    int changedFrom = 0, changedTo = 0;  // rows that the platform has not taken yet
    bool smooth = true;                  // stays quiet when shown smaller; off where pixels keep changing

    std::uint32_t* row(int y) { return &pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(width)]; }
    const std::uint32_t* row(int y) const { return const_cast<TexturePage*>(this)->row(y); }
    void markChanged(int from, int to);
};

class TexturePages {
public:
    TexturePages();

    PageId add(int width, int height, std::vector<std::uint32_t> pixels, bool smooth = true);
    void release(PageId page);             // its number is given out again
    TexturePage* find(PageId page) const;  // null when it was released
    int end() const { return static_cast<int>(pages_.size()); }

    // Copies the pictures to one new page and points the sprites at it, so that they are drawn together. What doesn't
    // fit stays where it is. Answers the new page, for its release.
    PageId pack(std::span<Sprite* const> sprites, int side = 2048);

private:
    std::vector<std::unique_ptr<TexturePage>> pages_;
};

TexturePages& texturePages();

// Finds room for rectangles on a page, row by row. Quick and tight when they come sorted by height.
class PagePacker {
public:
    PagePacker(int width, int height) : width_(width), height_(height) {}
    bool place(int width, int height, int& x, int& y);

private:
    int width_, height_, x_ = 0, y_ = 0, rowHeight_ = 0;
};

// A soft round spot of 64 pixels.
const Sprite& softSpot();

}  // namespace engine
