#pragma once
#include "engine/scene/Drawable.h"

namespace engine {

// The root of a tree of controls, which it paints. On the screen its rectangle is the screen and its units are logical
// pixels. In the world it is an object like any other, scaled to 100 pixels a unit.
class Canvas final : public Drawable {
public:
    bool inWorld = false;

    void fitScreen();  // takes the size of the screen; Input does it when that changes

    void created() override;
    void activated(bool active) override;
    void paint(const Painter& painter) const override;
    Rect worldBounds() const override;
    bool paintsChildren() const override { return true; }
    bool isOnScreen() const override { return !inWorld; }
};

// The active canvases on the screen, back to front.
std::vector<Canvas*> screenCanvases(World& world);

}  // namespace engine
