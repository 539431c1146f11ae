/*
 * Paints one picture at its object's place, either plain, stretched to a set size or with its top
 * and bottom edges drawn out, and works out the area it covers. Areas are measured in logical
 * pixels and turned into world units for the bounds. Without a sprite nothing is painted and the
 * bounds shrink to a point.
 */
#include "engine/pictures/SpriteRenderer.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Screen.h"

namespace engine {

namespace {
bool isStretched(const SpriteRenderer& r) { return r.size.x > 0 && r.size.y > 0; }

// In logical pixels around the object's place.
Rect areaOf(const SpriteRenderer& r) {
    // The pivot falls on the object's place: size {40, 60} with pivot {0.5, 0} reaches from -20 to
    // 20 across and from 0 to 60 up. Callers check first that there is a sprite.
    Vec2 size = isStretched(r) ? r.size : r.sprite->size, corner = -(r.sprite->pivot * size);
    return {corner, corner + size};
}
}  // namespace

void SpriteRenderer::paint(const Painter& painter) const {
    if (!sprite) return;
    Color tint = color_.withAlpha(color_.a * painter.alpha);
    if (beyond > 0)
        paintWithBeyond(painter, tint);
    else if (isStretched(*this))
        painter.list.stretched(*sprite, areaOf(*this), painter.place(object()), tint);
    else
        painter.list.sprite(*sprite, painter.place(object()), tint);
}

// Three strips, one on the other: where the picture is half transparent, an overlap would show.
void SpriteRenderer::paintWithBeyond(const Painter& painter, Color tint) const {
    constexpr float kPale = 4;  // pixels at the edge that what lies beside them on the page may shine into
    const Affine place = painter.place(object());
    const Vec2 corner = areaOf(*this).min, from = corner + sprite->drawn.min, to = corner + sprite->drawn.max;
    const Rect& uv = sprite->uv;
    // kPale as a share of the page: 4 of 100 pixels, where the picture takes 0.2 of the page's
    // height, make 0.008. Rows on the page count downwards, so the bottom of the picture is at
    // uv.max.y.
    const float pale = kPale / (to.y - from.y) * uv.size().y, last = uv.max.y - pale, first = uv.min.y + pale;
    const float heights[] = {from.y - beyond, from.y + kPale, to.y - kPale, to.y + beyond};
    // The outer strips take the same row at both ends, which smears it over the added height; the
    // middle one shows the picture.
    const float rows[][2] = {{last, last}, {last, first}, {first, first}};
    for (int i = 0; i < 3; ++i)
        painter.list.quad(
            sprite->page,
            {place.apply({from.x, heights[i]}), place.apply({to.x, heights[i]}), place.apply({to.x, heights[i + 1]}),
             place.apply({from.x, heights[i + 1]})},
            {{uv.min.x, rows[i][0]}, {uv.max.x, rows[i][0]}, {uv.max.x, rows[i][1]}, {uv.min.x, rows[i][1]}},
            {tint, tint, tint, tint});
}

Rect SpriteRenderer::worldBounds() const {
    Vec2 at = object().position().xy();
    if (!sprite) return {at, at};
    Rect area = areaOf(*this);
    area.min.y -= beyond, area.max.y += beyond;
    // A turned object tilts the area, so two opposite corners wouldn't do and all four are
    // included.
    const Affine& place = object().transform();
    Vec2 first = place.apply(area.min / kPixelsPerUnit);
    Rect bounds{first, first};
    bounds.include(place.apply(area.max / kPixelsPerUnit));
    bounds.include(place.apply(Vec2{area.min.x, area.max.y} / kPixelsPerUnit));
    bounds.include(place.apply(Vec2{area.max.x, area.min.y} / kPixelsPerUnit));
    return bounds;
}

}  // namespace engine
