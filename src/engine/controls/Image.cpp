/*
 * Paints a control's rectangle with a sprite or a plain colour. A partial fill from an edge
 * shrinks the plain area or clips the sprite, and a partial sector is put together from triangles.
 * A full amount takes the plain path whatever the fill.
 */
#include "engine/controls/Image.h"

#include <cmath>
#include <numbers>

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"

namespace engine {

void Image::setNativeSize() {
    if (sprite) Rectangle::of(object()).setSize(sprite->size);
}

namespace {
// The part of an area that shows when it is filled from one edge.
Rect filled(Rect area, Fill fill, float amount) {
    // A quarter of an area from 0 to 200 is 50 wide: FROM_RIGHT then moves min.x to 150. FULL and
    // the sectors match no case and return the area whole.
    Vec2 part = area.size() * clamp01(amount);
    if (fill == Fill::FROM_LEFT) area.max.x = area.min.x + part.x;
    if (fill == Fill::FROM_RIGHT) area.min.x = area.max.x - part.x;
    if (fill == Fill::FROM_BOTTOM) area.max.y = area.min.y + part.y;
    if (fill == Fill::FROM_TOP) area.min.y = area.max.y - part.y;
    return area;
}

// Where a sector's edge leaves the square from (-1, -1) to (1, 1), for a turn from the top (0 to 1).
Vec2 edgeOfSquare(float turn) {
    float angle = turn * 2 * std::numbers::pi_v<float>, x = std::sin(angle), y = std::cos(angle);
    // Dividing by the larger side pushes the point out to the border: a turn of 0.125 gives (1,
    // 1), and 0.25 gives (1, 0). Sine and cosine are never both 0, so the divisor isn't either.
    return Vec2{x, y} / std::max(std::abs(x), std::abs(y));
}
}  // namespace

void Image::paint(const Painter& painter) const {
    Color tint = color().withAlpha(color().a * painter.alpha);
    if (tint.a <= 0 || fillAmount <= 0) return;
    Affine place = painter.place(object());
    // Counts on the two sector kinds standing last in Fill.
    if (fill >= Fill::CLOCKWISE && fillAmount < 1) {
        paintSector(painter, tint);
    } else if (!sprite) {
        painter.list.rectangle(filled(area(), fill, fillAmount), place, tint);
    } else if (fill == Fill::FULL || fillAmount >= 1) {
        painter.list.stretched(*sprite, area(), place, tint);
    } else {
        // The sprite is drawn at full size behind a window, as drawing it into the smaller area
        // would squeeze it.
        painter.list.pushClip(boundsOf(filled(area(), fill, fillAmount), place).cut(painter.list.clip()));
        painter.list.stretched(*sprite, area(), place, tint);
        painter.list.popClip();
    }
}

void Image::paintSector(const Painter& painter, Color tint) const {
    Rect whole = area(), uv{};
    if (sprite) {
        // The lower bound of 1 keeps an empty sprite size from dividing by zero.
        Vec2 scale = whole.size() * Vec2{1 / std::max(sprite->size.x, 1.0f), 1 / std::max(sprite->size.y, 1.0f)};
        // Only the drawn part of the sprite is covered: drawn from 10 to 90 of 100, in an area 200
        // wide, it runs from 20 to 180.
        whole = {whole.min + sprite->drawn.min * scale, whole.min + sprite->drawn.max * scale};
        uv = sprite->uv;
    }
    Affine place = painter.place(object());
    // Takes a point of the square to its place and to its spot on the page. Up in the square is
    // towards uv.min.y, hence the subtraction.
    auto corner = [&](Vec2 square, Vec2& at, Vec2& onPage) {
        Vec2 part = (square + Vec2{1, 1}) * 0.5f;
        at = place.apply(whole.min + whole.size() * part);
        onPage = {uv.min.x + uv.size().x * part.x, uv.max.y - uv.size().y * part.y};
    };
    // From corner to corner of the square, so that every piece is a triangle.
    constexpr float kCorners[] = {0, 0.125f, 0.375f, 0.625f, 0.875f, 1};
    // An amount of 0.3 makes two pieces, 0 to 0.125 and 0.125 to 0.3. One triangle across a corner
    // would cut that corner off.
    for (int i = 0; i + 1 < static_cast<int>(std::size(kCorners)) && kCorners[i] < fillAmount; ++i) {
        float from = kCorners[i], to = std::min(kCorners[i + 1], fillAmount);
        // Negative turns run the same pieces the other way from the top.
        if (fill == Fill::COUNTER_CLOCKWISE) from = -from, to = -to;
        Vec2 at[4], onPage[4];
        corner({}, at[0], onPage[0]);
        corner(edgeOfSquare(from), at[1], onPage[1]);
        corner(edgeOfSquare(to), at[2], onPage[2]);
        // The list takes four corners; repeating the centre makes the quad a triangle.
        at[3] = at[0], onPage[3] = onPage[0];
        painter.list.quad(sprite ? sprite->page : PageId{0}, at, onPage, {tint, tint, tint, tint});
    }
}

COMPONENT(Image) {
    EXTENDS(Graphic);
    table.attribute("sprite", &Image::sprite);
    table.attribute("fill", &Image::fill);
    table.attribute("amount", &Image::fillAmount);
}

}  // namespace engine
