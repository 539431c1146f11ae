#include "engine/pictures/SpriteRenderer.h"

#include "engine/scene/SceneObject.h"
#include "engine/scene/Screen.h"

namespace engine {

namespace {
bool isStretched(const SpriteRenderer& r) { return r.size.x > 0 && r.size.y > 0; }

// In logical pixels around the object's place.
Rect areaOf(const SpriteRenderer& r) {
    Vec2 size = isStretched(r) ? r.size : r.sprite->size, corner = -(r.sprite->pivot * size);
    return {corner, corner + size};
}
}  // namespace

void SpriteRenderer::paint(const Painter& painter) const {
    if (!sprite) return;
    Color tint = color_.withAlpha(color_.a * painter.alpha);
    if (isStretched(*this))
        painter.list.stretched(*sprite, areaOf(*this), painter.place(object()), tint);
    else
        painter.list.sprite(*sprite, painter.place(object()), tint);
}

Rect SpriteRenderer::worldBounds() const {
    Vec2 at = object().position().xy();
    if (!sprite) return {at, at};
    Rect area = areaOf(*this);
    const Affine& place = object().transform();
    Vec2 first = place.apply(area.min / kPixelsPerUnit);
    Rect bounds{first, first};
    bounds.include(place.apply(area.max / kPixelsPerUnit));
    bounds.include(place.apply(Vec2{area.min.x, area.max.y} / kPixelsPerUnit));
    bounds.include(place.apply(Vec2{area.max.x, area.min.y} / kPixelsPerUnit));
    return bounds;
}

}  // namespace engine
