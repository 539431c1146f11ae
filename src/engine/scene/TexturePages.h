#pragma once
// The pictures in memory, many to a page. The platform copies what changed to the graphics card before it draws.
// They are the same for every world, so all worlds of a process share them.
#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/scene/Sprite.h"

namespace engine {

using Pixels = std::vector<std::uint32_t>;  // r, g, b, a from the lowest byte, premultiplied, first row on top

class TexturePage {
public:
    int width = 0, height = 0;
    int changedFrom = 0, changedTo = 0;  // rows that the platform has not taken yet
    bool smooth = true;                  // stays quiet when shown smaller; off where pixels keep changing
    // Makes the pixels whenever somebody asks for them. Without it the page keeps them.
    std::function<Pixels()> source;

    const Pixels& pixels() const;
    std::uint32_t* row(int y) { return const_cast<std::uint32_t*>(std::as_const(*this).row(y)); }
    const std::uint32_t* row(int y) const {
        return &pixels()[static_cast<std::size_t>(y) * static_cast<std::size_t>(width)];
    }
    void letGo();  // of pixels that can be made again
    void markChanged(int from, int to);

private:
    friend class TexturePages;
    mutable Pixels pixels_;
};

class TexturePages {
public:
    TexturePages();

    PageId add(int width, int height, Pixels pixels, bool smooth = true);
    PageId add(int width, int height, std::function<Pixels()> source);
    void release(PageId page);             // its number is given out again
    TexturePage* find(PageId page) const;  // null when it was released
    int end() const { return static_cast<int>(pages_.size()); }

private:
    PageId add(std::unique_ptr<TexturePage> page);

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
