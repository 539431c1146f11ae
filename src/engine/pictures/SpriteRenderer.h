#pragma once
// A picture at the place of its object.
#include "engine/scene/Drawable.h"

namespace engine {

class SpriteRenderer : public Drawable, public Tinted {
public:
    SpriteRenderer() = default;
    explicit SpriteRenderer(const Sprite* sprite) : sprite(sprite) {}

    const Sprite* sprite = nullptr;  // belongs to the resource store; none: nothing is shown
    Vec2 size;                       // logical pixels to stretch it to; 0: its own size
    float beyond = 0;                // pixels that its first and last rows go on above and below it, in its own size

    Color color() const override { return color_; }
    void setColor(Color color) override { color_ = color; }
    void paint(const Painter& painter) const override;
    Rect worldBounds() const override;

private:
    void paintWithBeyond(const Painter& painter, Color tint) const;
    Color color_;
};

}  // namespace engine
