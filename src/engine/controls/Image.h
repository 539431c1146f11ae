#pragma once
#include "engine/base/NamedEnum.h"
#include "engine/controls/Graphic.h"

namespace engine {

// How much of a picture shows: all of it, a part from one edge, or a sector that begins at the top.
NAMED_ENUM(Fill, FULL, FROM_LEFT, FROM_RIGHT, FROM_BOTTOM, FROM_TOP, CLOCKWISE, COUNTER_CLOCKWISE)

// A sprite stretched over the control's rectangle, by its nine-slice cuts if it has some. Without a sprite it is a
// plain area of its colour; with alpha 0 it still stops touches.
class Image final : public Graphic {
public:
    const Sprite* sprite = nullptr;  // belongs to the resource store
    Fill fill = Fill::FULL;
    float fillAmount = 1;  // 0 to 1

    void setNativeSize();  // the rectangle takes the sprite's size
    void paint(const Painter& painter) const override;

private:
    void paintSector(const Painter& painter, Color tint) const;
};

}  // namespace engine
