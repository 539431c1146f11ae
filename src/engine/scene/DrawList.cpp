/*
 * Turns sprites, rectangles and lines into quads of four vertices, gathered in batches in the
 * order of painting. Each shape works out its corners, uv and packed tints and hands them to
 * add(), which sends them to put(), by way of addFading() where a window fades its edges. Clip,
 * fading, blend, fill and layer height are state that applies to the quads added after it is set.
 * clear() resets it all, and pushClip() and popClip() keep the stacks of clips and fadings equally
 * long.
 */
#include "engine/scene/DrawList.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {
constexpr int kLayer = 64;  // heights that one has; further quads share the lowest

// Rounds to the nearest step: 0.5 becomes 127.5 + 0.5 = 128.
std::uint32_t channel(float value) { return static_cast<std::uint32_t>(cutToInt(clamp01(value) * 255 + 0.5f)); }

std::uint32_t pack(float r, float g, float b, float a) {
    return channel(r) | channel(g) << 8 | channel(b) << 16 | channel(a) << 24;
}

// A glowing quad adds its light: it has colour but covers nothing.
std::uint32_t tintOf(Color c, Blend blend) {
    // Colours are multiplied by their alpha here, so glowing and normal quads differ only in the
    // alpha byte and put() can mix them in one batch.
    return pack(c.r * c.a, c.g * c.a, c.b * c.a, blend == Blend::GLOW ? 0 : c.a);
}

// Blends each byte on its own, so that no channel carries into the next: from 0 to 200 with part
// 0.25 gives 50.
std::uint32_t mix(std::uint32_t a, std::uint32_t b, float part) {
    std::uint32_t out = 0;
    for (int shift : {0, 8, 16, 24}) {
        const auto from = static_cast<float>(a >> shift & 0xff), to = static_cast<float>(b >> shift & 0xff);
        out |= static_cast<std::uint32_t>(lerp(from, to, part) + 0.5f) << shift;
    }
    return out;
}

bool contains(const Rect& outer, const Rect& inner) { return outer.contains(inner.min) && outer.contains(inner.max); }
bool same(const Rect& a, const Rect& b) { return a.min == b.min && a.max == b.max; }

// Lower left, lower right, upper right, upper left. addFading() relies on this order: 0 to 3 is
// the left edge, 1 to 2 the right one.
void corners(const Rect& area, const Affine& place, Vec2 (&out)[4]) {
    out[0] = place.apply(area.min);
    out[1] = place.apply({area.max.x, area.min.y});
    out[2] = place.apply(area.max);
    out[3] = place.apply({area.min.x, area.max.y});
}

// The v of a page runs downwards while y runs up, so the lower corners take uv.max.y.
void uvCorners(const Rect& uv, Vec2 (&out)[4]) {
    out[0] = {uv.min.x, uv.max.y};
    out[1] = uv.max;
    out[2] = {uv.max.x, uv.min.y};
    out[3] = uv.min;
}

// Where the pixels of a picture come to lie along one side when it is stretched: what lies outside the cuts keeps its
// size, unless the side is too short for it.
struct Stretch {
    float from, to, low, high, size;

    // With size 40, cuts of 10 and a side from 0 to 100, pixel 5 stays at 5, 35 lands on 95 and 20
    // on 10 + 10 * 80 / 20 = 50. On a side of 10, k is 0.5 and the cuts meet at 5. When the cuts
    // use up the whole size, one of the two returns catches every pixel, so inner is never 0 in
    // the division.
    float operator()(float pixel) const {
        float room = to - from, fixed = low + high;
        float k = fixed > room && fixed > 0 ? room / fixed : 1;
        if (pixel <= low) return from + pixel * k;
        if (pixel >= size - high) return to - (size - pixel) * k;
        float inner = size - fixed;
        return from + low * k + (pixel - low) * (room - fixed * k) / inner;
    }
};
}  // namespace

void DrawList::clear(Rect visible) {
    vertices_.clear();
    batches_.clear();
    // The bottom entries of both stacks; popClip() leaves them, so add() and put() still find one
    // after a pop too many.
    clips_.assign(1, visible);
    fadings_.assign(1, {});
    blend_ = Blend::NORMAL;
    fill_ = 0;
    height_ = 0;
    left_ = 0;
}

// The alpha byte carries the weight, and the colour's own alpha is not used. A fill goes into all
// later vertices until it is set again or cleared.
void DrawList::setFill(Color color, float weight) { fill_ = weight <= 0 ? 0 : pack(color.r, color.g, color.b, weight); }

void DrawList::sprite(const Sprite& sprite, const Affine& place, Color tint) {
    if (tint.a <= 0) return;
    // The pivot is a part of the size and becomes the origin of place: 0.5, 0 of 100 by 50 is the
    // point 50, 0, and a drawn corner at 10, 5 moves to -40, 5.
    Vec2 pivot = sprite.pivot * sprite.size, at[4], uv[4];
    corners({sprite.drawn.min - pivot, sprite.drawn.max - pivot}, place, at);
    uvCorners(sprite.uv, uv);
    std::uint32_t t = tintOf(tint, blend_);
    add(sprite.page, at, uv, {t, t, t, t});
}

void DrawList::stretched(const Sprite& sprite, Rect area, const Affine& place, Color tint) {
    if (tint.a <= 0 || area.empty()) return;
    Stretch x{area.min.x, area.max.x, sprite.left, sprite.right, sprite.size.x};
    Stretch y{area.min.y, area.max.y, sprite.bottom, sprite.top, sprite.size.y};
    const Rect& drawn = sprite.drawn;
    auto inside = [](float v, float a, float b) { return std::clamp(v, a, b); };
    // The drawn part may be smaller than the sprite and end before a cut. Clamping then makes that
    // column or row empty, and the loop skips it.
    float xs[4] = {drawn.min.x, inside(sprite.left, drawn.min.x, drawn.max.x),
                   inside(sprite.size.x - sprite.right, drawn.min.x, drawn.max.x), drawn.max.x};
    float ys[4] = {drawn.min.y, inside(sprite.bottom, drawn.min.y, drawn.max.y),
                   inside(sprite.size.y - sprite.top, drawn.min.y, drawn.max.y), drawn.max.y};
    Vec2 perPixel = {sprite.uv.size().x / drawn.size().x, sprite.uv.size().y / drawn.size().y};
    std::uint32_t t = tintOf(tint, blend_);
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column) {
            Rect part{{xs[column], ys[row]}, {xs[column + 1], ys[row + 1]}};
            if (part.empty()) continue;
            Vec2 at[4], uv[4];
            corners({{x(part.min.x), y(part.min.y)}, {x(part.max.x), y(part.max.y)}}, place, at);
            // Rows count up from the bottom but v counts down from the top: with drawn from 0 to
            // 40 and v from 0.2 to 0.6, the row from 30 to 40 takes v 0.2 to 0.3.
            uvCorners({{sprite.uv.min.x + (part.min.x - drawn.min.x) * perPixel.x,
                        sprite.uv.min.y + (drawn.max.y - part.max.y) * perPixel.y},
                       {sprite.uv.min.x + (part.max.x - drawn.min.x) * perPixel.x,
                        sprite.uv.min.y + (drawn.max.y - part.min.y) * perPixel.y}},
                      uv);
            add(sprite.page, at, uv, {t, t, t, t});
        }
}

// The corners must come in the order that corners() gives, or fading mixes the wrong edges.
void DrawList::quad(PageId page, const Vec2 (&at)[4], const Vec2 (&uv)[4], const Color (&tints)[4]) {
    add(page, at, uv,
        {tintOf(tints[0], blend_), tintOf(tints[1], blend_), tintOf(tints[2], blend_), tintOf(tints[3], blend_)});
}

void DrawList::rectangle(Rect area, const Affine& place, Color color) {
    if (color.a <= 0) return;
    Vec2 at[4];
    corners(area, place, at);
    std::uint32_t t = tintOf(color, blend_);
    // All four corners read the same point of page 0, so the picture doesn't vary over the area.
    add(0, at, {{0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}}, {t, t, t, t});
}

void DrawList::line(Vec2 from, Vec2 to, float width, Color color) {
    Vec2 along = to - from;
    float length = along.length();
    if (length < kSamePlace) return;
    // The x axis runs along the line and the y axis across it: from 1, 1 to 4, 5 the length is 5
    // and the axes are 0.6, 0.8 and -0.8, 0.6. The check above keeps a line without length out of
    // this division.
    Affine place{along.x / length, along.y / length, -along.y / length, along.x / length, from.x, from.y};
    rectangle({{0, -width / 2}, {length, width / 2}}, place, color);
}

void DrawList::pushClip(Rect window, float fadeBelow, float fadeAbove) {
    Rect both = clip().cut(window);
    // Windows that don't meet leave an empty clip, for which put() drops every quad until the
    // matching popClip().
    if (both.empty()) both.max = both.min;
    clips_.push_back(both);
    const bool fades = fadeBelow > 0 || fadeAbove > 0;
    // A new fading replaces the outer one and is measured from the window as given, not as cut; a
    // window without one goes on with the outer fading.
    fadings_.push_back(fades ? Fading{window.min.y, window.max.y, fadeBelow, fadeAbove} : Fading(fadings_.back()));
}

void DrawList::popClip() {
    if (clips_.size() <= 1) return;
    clips_.pop_back();
    fadings_.pop_back();
}

float DrawList::Fading::at(float y) const {
    // With bottom 0 and below 20, y = 5 gives 0.25 and y = -5 gives 0. A side without a fade
    // counts as 1.
    auto part = [](float way, float whole) { return whole > 0 ? clamp01(way / whole) : 1; };
    return std::min(part(y - bottom, below), part(top - y, above));
}

void DrawList::add(PageId page, Corners at, Corners uv, Tints tints) {
    const Fading& fading = fadings_.back();
    const bool isWhole = (fading.below <= 0 && fading.above <= 0) ||
                         std::ranges::all_of(at, [&](Vec2 p) { return fading.at(p.y) == 1; });
    isWhole ? put(page, at, uv, tints) : addFading(page, at, uv, tints);
}

// In strips, so that each of them fades evenly from its lower to its upper edge.
void DrawList::addFading(PageId page, Corners at, Corners uv, Tints tints) {
    const Fading fading = fadings_.back();
    const float heights[] = {fading.bottom, fading.bottom + fading.below, fading.top - fading.above, fading.top};
    std::array<float, 6> cuts{0, 1};  // parts of the way from the lower edge to the upper one
    // A quad from 0 to 100 in a window of the same height, fading over 20 below and 25 above, is
    // cut at 0, 0.2, 0.75 and 1. The doubled 0 and 1 yield strips without height, which are
    // skipped.
    for (int i = 0; i < 4; ++i) cuts[i + 2] = inverseLerp(at[0].y, at[3].y, heights[i]);
    std::ranges::sort(cuts);
    for (std::size_t i = 1; i < cuts.size(); ++i) {
        const float low = cuts[i - 1], high = cuts[i];
        // The middle speaks for the whole strip, since the cuts lie on the window's edges: outside
        // them the fading is 0 throughout.
        if (low == high || fading.at(lerp(at[0].y, at[3].y, (low + high) / 2)) == 0) continue;
        auto strip = [&](Corners p) {
            return std::array{lerp(p[0], p[3], low), lerp(p[1], p[2], low), lerp(p[1], p[2], high),
                              lerp(p[0], p[3], high)};
        };
        const std::array place = strip(at), picture = strip(uv);
        std::uint32_t faded[4];
        for (int c = 0; c < 4; ++c) {
            const bool isLeft = c == 0 || c == 3;
            const std::uint32_t tint = mix(tints[isLeft ? 0 : 1], tints[isLeft ? 3 : 2], c < 2 ? low : high);
            // Mixing from 0 scales colour and alpha alike, as tints already multiplied by alpha
            // need; a glowing quad keeps its alpha of 0.
            faded[c] = mix(0, tint, fading.at(place[c].y));
        }
        put(page, {place[0], place[1], place[2], place[3]}, {picture[0], picture[1], picture[2], picture[3]}, faded);
    }
}

void DrawList::put(PageId page, Corners at, Corners uv, Tints tints) {
    Rect bounds{at[0], at[0]};
    for (Vec2 p : at) bounds.include(p);
    if (clip().empty() || !bounds.overlaps(clip())) return;

    // A quad that no window cuts may join the quads of another window.
    Batch* last = batches_.empty() ? nullptr : &batches_.back();
    // Only the last batch is tried, since joining an earlier one would change the order of
    // painting. With different clips the quad must lie wholly within both, so that neither would
    // cut it.
    bool joins = last && (same(last->clip, clip()) || (contains(clip(), bounds) && contains(last->clip, bounds)));
    std::uint32_t slot = 0;
    if (joins) {
        while (slot < last->pageCount && last->pages[slot] != page) ++slot;
        // A slot equal to pageCount means a page new to the batch, which is entered below if there
        // is room; a full batch makes the quad start another.
        joins = slot < Batch::kPages;
    }
    if (!joins) {
        last = &batches_.emplace_back(Batch{{}, 0, clip(), static_cast<std::uint32_t>(vertices_.size()), 0});
        slot = 0;
    }
    if (slot == last->pageCount) last->pages[last->pageCount++] = page;

    for (int i = 0; i < 4; ++i)
        vertices_.emplace_back(at[i].x, at[i].y, uv[i].x, uv[i].y, tints[i], fill_, static_cast<std::uint8_t>(slot),
                               left_ > 0, height_);
    last->vertexCount += 4;
    // Stops at 1, so from the 64th quad on they share a height that is still one above what came
    // before the layer.
    if (left_ > 1) --left_, --height_;
}

// Each of its quads lies below the last one, and all lie above what was painted before.
void DrawList::beginLayer() {
    left_ = kLayer;
    height_ = static_cast<std::uint16_t>(height_ + kLayer);
}
// Undoes the steps down: from height 0 a layer starts at 64, three quads take 64, 63 and 62, and
// 61 + 64 - 61 ends at 64 again. The next layer then spans 128 to 65, above all of this one. Needs
// a beginLayer() before it, or the height rises by a full layer.
void DrawList::endLayer() { height_ = static_cast<std::uint16_t>(height_ + kLayer - std::exchange(left_, 0)); }

}  // namespace engine
