#pragma once
// The pictures in memory, many to a page. The platform copies what changed to the graphics card before it draws.
// They are the same for every world, so all worlds of a process share them.
#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/Sprite.h"

namespace engine {

class Drawable;

using Pixels = std::vector<std::uint32_t>;  // r, g, b, a from the lowest byte, premultiplied, first row on top

// A picture in a file. Its pixels are read whenever somebody asks for them; where the machine decodes pictures itself,
// they never come into our memory.
struct PictureFile {
    std::string path;
    int width = 0, height = 0;
    Pixels (*read)(const std::string& path) = nullptr;  // nothing when it is damaged
};

// A rectangle of such a picture, and where it lies on a page.
struct PagePiece {
    std::shared_ptr<const PictureFile> file;
    int left = 0, top = 0, width = 0, height = 0;
    int x = 0, y = 0;
};

class TexturePage {
public:
    int width = 0, height = 0;
    int number = 0;                      // its own, unlike its PageId, which is given out again
    int changedFrom = 0, changedTo = 0;  // rows that the platform has not taken yet
    bool smooth = true;                  // stays quiet when shown smaller; off where pixels keep changing
    bool isSoon = false;                 // not seen yet: fetched beside the game, and there until it is, see ShowSoon.h
    // What its pixels are put together from whenever somebody asks for them. Without any the page keeps them.
    std::vector<PagePiece> pieces;

    const Pixels& pixels() const;
    std::uint32_t* row(int y) { return const_cast<std::uint32_t*>(std::as_const(*this).row(y)); }
    const std::uint32_t* row(int y) const {
        return &pixels()[static_cast<std::size_t>(y) * static_cast<std::size_t>(width)];
    }
    void letGo();  // of pixels that can be made again
    void markChanged(int from, int to);

private:
    friend class TexturePages;
    void compose() const;
    mutable Pixels pixels_;
};

class TexturePages {
public:
    TexturePages();

    PageId add(int width, int height, Pixels pixels, bool smooth = true);
    PageId add(int width, int height, std::vector<PagePiece> pieces);
    void release(PageId page);             // its number is given out again
    TexturePage* find(PageId page) const;  // null when it was released
    int end() const { return static_cast<int>(pages_.size()); }

    // Pictures may still be on their way to the card. Whoever covers the whole screen waits until this is 1: how much
    // of what the last frame showed is there.
    float arrived = 1;
    bool comeLater = false;  // where a machine decodes pictures beside the game; a scene then waits for them
    bool isCovered = false;  // nobody minds what is missing; otherwise the last picture stays until all is there
    // The canvas that covers the whole screen meanwhile. The pictures of what lies below it are fetched, but not
    // painted.
    const Drawable* cover = nullptr;
    std::size_t coveredVertices = 0;  // of the last frame: those before the cover's own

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
