#pragma once
// What a frame shows: quads in the order in which they are painted, in logical screen pixels with the origin at the
// lower left. The platform hands it to the graphics card; without a window nobody does, and all else is the same.
#include <array>
#include <cstdint>
#include <vector>

#include "engine/base/Vec.h"
#include "engine/scene/Sprite.h"

namespace engine {

// Colours have premultiplied alpha, so that normal and glowing (additive) quads share a batch.
struct Vertex {
    float x, y, u, v;
    std::uint32_t tint;  // r, g, b, a from the lowest byte
    std::uint32_t fill;  // a colour laid over the picture, its weight in a: the flash of a hit
    std::uint8_t page;   // which of the batch's pages
    std::uint8_t isLayered;
    std::uint16_t height;  // how near it lies; it hides what is farther, also if that comes later
};

enum class Blend { NORMAL, GLOW };

class DrawList {
public:
    // One call to the graphics card. It reads several pages at once, so that pictures and texts may take turns.
    struct Batch {
        static constexpr int kPages = 8;
        std::array<PageId, kPages> pages;
        std::uint32_t pageCount;
        Rect clip;                               // logical pixels
        std::uint32_t firstVertex, vertexCount;  // four vertices a quad
    };

    // Begins a new frame; the clip is all that the screen shows.
    void clear(Rect visible);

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

    // Nothing is painted outside the innermost window. Towards its lower and upper edge pictures may fade out, over so
    // many pixels.
    void pushClip(Rect window, float fadeBelow = 0, float fadeAbove = 0);
    void popClip();
    Rect clip() const { return clips_.back(); }
    Rect visible() const { return clips_.front(); }

    // A layer is painted front to back: what comes first hides what follows, also where it is half transparent. So a
    // figure fades as a whole and doesn't show what lies behind its clothes.
    void beginLayer();
    void endLayer();

    const std::vector<Vertex>& vertices() const { return vertices_; }
    const std::vector<Batch>& batches() const { return batches_; }

private:
    struct Fading {
        float bottom, top;  // the window's
        float below, above;
        float at(float y) const;  // 0 at the edges, 1 where the picture is whole
    };
    using Corners = const Vec2 (&)[4];
    using Tints = const std::uint32_t (&)[4];
    void add(PageId page, Corners at, Corners uv, Tints tints);
    void addFading(PageId page, Corners at, Corners uv, Tints tints);
    void put(PageId page, Corners at, Corners uv, Tints tints);

    std::vector<Vertex> vertices_;
    std::vector<Batch> batches_;
    std::vector<Rect> clips_{Rect{}};
    std::vector<Fading> fadings_{Fading{}};  // the innermost that fades, for each clip
    Blend blend_ = Blend::NORMAL;
    std::uint32_t fill_ = 0;
    std::uint16_t height_ = 0;  // of the next quad
    int left_ = 0;              // heights of the layer that is painted
};

}  // namespace engine
