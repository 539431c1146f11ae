/*
 * Places controls in the scene tree by size, pivot and anchor. The anchored position isn't stored:
 * it is the object's local position less an offset worked out from the parent's current area. A
 * change of size or pivot therefore reads the children's anchored positions first and writes them
 * back afterwards. Corners, bounds and hit tests go through the object's world transform.
 */
#include "engine/scene/Rectangle.h"

#include <vector>

#include "engine/scene/Screen.h"
#include "engine/scene/Tween.h"
#include "engine/scene/World.h"

namespace engine {

namespace {
// Nothing of a control reaches farther than this from its rectangle, in logical pixels.
constexpr float kParked = 3000;
}  // namespace

Rectangle& Rectangle::of(SceneObject& object) {
    return object.rectangle() ? *object.rectangle() : object.add<Rectangle>();
}

Vec2 Rectangle::anchorOffset() const {
    const SceneObject* above = object().parent();
    if (!above || !above->rectangle()) return {};
    // A parent of 200 by 100 with its pivot in the middle has its lower left at (-100, -50), so an
    // anchor of (1, 0.5) gives (100, 0).
    Rect area = above->rectangle()->area();
    return area.min + area.size() * anchor_;
}

Vec2 Rectangle::anchoredPosition() const { return object().localPosition().xy() - anchorOffset(); }

void Rectangle::setAnchoredPosition(Vec2 position) {
    object().setLocalPosition({position + anchorOffset(), object().localPosition().z});
}

template <class Change>
void Rectangle::keepingChildren(Change change) {
    // Taken before the change, because anchoredPosition() reads this rectangle's area and would
    // measure from the moved anchor afterwards.
    std::vector<std::pair<Rectangle*, Vec2>> places;
    for (int i = 0; i < object().childCount(); ++i)
        if (Rectangle* below = object().child(i)->rectangle()) places.emplace_back(below, below->anchoredPosition());
    change();
    for (auto& [below, place] : places) below->setAnchoredPosition(place);
}

void Rectangle::setSize(Vec2 size) {
    if (size.x == size_.x && size.y == size_.y) return;
    keepingChildren([&] { size_ = size; });
    // Only the height is handed down. Each such child keeps its own children in place and passes
    // the height on in turn.
    for (int i = 0; i < object().childCount(); ++i)
        if (Rectangle* below = object().child(i)->rectangle(); below && below->fillsHeight)
            below->setSize({below->size().x, size.y});
}

void Rectangle::setPivot(Vec2 pivot) {
    keepingChildren([&] { pivot_ = pivot; });
}

std::array<Vec2, 4> Rectangle::worldCorners() const {
    Rect r = area();
    const Affine& t = object().transform();
    return {t.apply(r.min), t.apply({r.min.x, r.max.y}), t.apply(r.max), t.apply({r.max.x, r.min.y})};
}

Rect boundsOf(const Rect& area, const Affine& place) {
    Vec2 first = place.apply(area.min);
    Rect bounds{first, first};
    bounds.include(place.apply({area.min.x, area.max.y}));
    bounds.include(place.apply(area.max));
    bounds.include(place.apply({area.max.x, area.min.y}));
    return bounds;
}

Rect Rectangle::worldBounds() const { return boundsOf(area(), object().transform()); }

bool Rectangle::contains(Vec2 world) const {
    const Affine& t = object().transform();
    // A control scaled to nothing has no inverse to bring the point into its own space, so it
    // contains no point.
    return std::abs(t.determinant()) > 1e-9f && area().contains(t.inverse().apply(world));
}

bool Rectangle::isParked() const {
    Rect near = screen().visible();
    near.min -= {kParked, kParked};
    near.max += {kParked, kParked};
    return !worldBounds().overlaps(near);
}

namespace tween {
Tween& moveAnchored(Rectangle& rectangle, Vec2 to, float seconds) {
    SceneObject& object = rectangle.object();
    // The anchor's offset is the same at both ends, so the way is also right for the local
    // position.
    Vec2 way = to - rectangle.anchoredPosition();
    return moveLocal(object, object.localPosition() + Vec3(way), seconds);
}
}  // namespace tween

}  // namespace engine
