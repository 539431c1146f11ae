#pragma once
// The place of a control: a size, a pivot and an anchor on the rectangle above it.
//
// The object's own position is the pivot's, so moving the object moves the control. The anchored position counts from
// the anchor: a point of the parent's rectangle, from (0, 0) at its lower left to (1, 1). It stays when the parent
// changes its size.
#include <array>

#include "engine/base/Vec.h"
#include "engine/scene/Component.h"

namespace engine {

class CanvasGroup;
class Tween;

class Rectangle final : public Component {
public:
    // The rectangle of an object, made if it has none.
    static Rectangle& of(SceneObject& object);

    Vec2 size() const { return size_; }
    void setSize(Vec2 size);
    Vec2 pivot() const { return pivot_; }
    void setPivot(Vec2 pivot);
    Vec2 anchor() const { return anchor_; }
    void setAnchor(Vec2 anchor) { anchor_ = anchor; }  // the object stays where it is
    Vec2 anchoredPosition() const;
    void setAnchoredPosition(Vec2 position);

    // Around the object's own origin, which is the pivot.
    Rect area() const { return {-(size_ * pivot_), size_ * (Vec2{1, 1} - pivot_)}; }
    // Lower left, upper left, upper right, lower right.
    std::array<Vec2, 4> worldCorners() const;
    Rect worldBounds() const;
    bool contains(Vec2 world) const;

    // So far off the screen that neither it nor anything below it is drawn, hit or laid out.
    bool isParked() const;

    // Said by the components of the same object.
    CanvasGroup* group = nullptr;
    bool clips = false;                  // what lies below is drawn and touched inside this rectangle only
    float fadeBelow = 0, fadeAbove = 0;  // and fades out over so many pixels towards the lower and the upper edge

    bool fillsHeight = false;  // as high as what it stands on, whenever that changes

private:
    Vec2 anchorOffset() const;  // from the parent's origin to the anchor
    template <class Change>
    void keepingChildren(Change change);

    Vec2 size_{100, 100}, pivot_{0.5f, 0.5f}, anchor_{0.5f, 0.5f};
};

// The smallest upright rectangle around a turned one.
Rect boundsOf(const Rect& area, const Affine& place);

namespace tween {
Tween& moveAnchored(Rectangle& rectangle, Vec2 to, float seconds);
}

}  // namespace engine
