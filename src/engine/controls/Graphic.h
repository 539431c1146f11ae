#pragma once
#include "engine/scene/Drawable.h"

namespace engine {

// A picture or text that fills the rectangle of a control. Also what touches hit, even where it is transparent.
class Graphic : public Drawable, public Tinted {
public:
    bool catchesTouches = true;

    Color color() const override { return color_; }
    void setColor(Color color) override { color_ = color; }
    void setAlpha(float alpha) { color_.a = alpha; }

    Rect worldBounds() const override;

protected:
    Rect area() const;  // of the rectangle, around the object's origin

private:
    Color color_;
};

}  // namespace engine
