#pragma once
// What a frame shows: quads in the order in which they are painted, in logical screen pixels with the origin at the
// lower left. The platform hands it to the graphics card; without a window nobody does, and all else is the same.
#include <cstdint>
#include <vector>

#include "engine/Sprite.h"
#include "engine/Vec.h"

namespace engine {

// Colours have premultiplied alpha, so that normal and glowing (additive) quads share a batch.
struct Vertex {
    float x, y, u, v;
    std::uint32_t tint;  // r, g, b, a from the lowest byte
    std::uint32_t fill;  // a colour laid over the picture, its weight in a: the flash of a hit
};

enum class Blend { NORMAL, GLOW };

class DrawList {
public:
    struct Batch {
        PageId page;
        Rect clip;                               // logical pixels
        std::uint32_t firstVertex, vertexCount;  // four vertices a quad
    };

    // Begins a new frame; the clip is the whole screen.
    void clear(Vec2 screenSize);

    // The look of the quads that follow.
    void setBlend(Blend blend) { blend_ = blend; }
    void setFill(Color color, float weight);

    // The picture with its pivot at the origin of `place`, which leads from its pixels to the screen.
    void sprite(const Sprite& sprite, const Affine& place, Color tint);
    // The picture stretched over a rectangle, by its nine-slice cuts if it has some.
    void stretched(const Sprite& sprite, Rect area, const Affine& place, Color tint);
    // Corners lower left, lower right, upper right, upper left, each with its own place on the page and colour.
    void quad(PageId page, const Vec2 (&corners)[4], const Vec2 (&uv)[4], const Color (&tints)[4]);
    void rectangle(Rect area, const Affine& place, Color color);
    void line(Vec2 from, Vec2 to, float width, Color color);

    // Nothing is painted outside the innermost window.
    void pushClip(Rect window);
    void popClip();
    Rect clip() const { return clips_.back(); }

    const std::vector<Vertex>& vertices() const { return vertices_; }
    const std::vector<Batch>& batches() const { return batches_; }
    Vec2 screenSize() const { return screenSize_; }

private:
    Vertex* add(PageId page);  // room for one quad

    std::vector<Vertex> vertices_;
    std::vector<Batch> batches_;
    std::vector<Rect> clips_{Rect{}};
    Vec2 screenSize_;
    Blend blend_ = Blend::NORMAL;
    std::uint32_t fill_ = 0;
};

}  // namespace engine
