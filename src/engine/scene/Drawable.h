#pragma once
// Everything that paints. A frame is painted in this order: the world by sorting number (higher in front), then z
// (smaller in front), then tree order; over it the screen canvases by sorting number, each with its controls in tree
// order. Painting changes nothing.
#include "engine/scene/Component.h"
#include "engine/scene/DrawList.h"
#include "engine/scene/Tween.h"

namespace engine {

struct Painter {
    DrawList& list;
    Affine view;  // from world places (SceneObject::transform) to logical screen pixels
    float
        unitsPerPixel;  // what one pixel of a picture measures in the object's space: 0.01 in the world, 1 in a canvas
    float alpha = 1;    // of the canvas groups above
    Affine place(const SceneObject& object) const;  // from pixels of a picture to the screen
};

// An object has one of them at most.
class Drawable : public Component {
public:
    int sortingOrder = 0;
    // A colour laid over the picture, and how much of it shows (0 to 1): the flash of a hit.
    Color fillColor{1, 1, 1, 1};
    float fillPhase = 0;

    // Called for active objects while the component is switched on.
    virtual void paint(const Painter& painter) const = 0;
    // The same with its colours. What can't be painted is missing alone.
    void show(const Painter& painter) const;
    // What it covers, in the space of SceneObject::position(). Empty: it covers nothing now.
    virtual Rect worldBounds() const = 0;
    // Whether any of it may lie there.
    virtual bool reaches(const Rect& area) const { return worldBounds().overlaps(area); }

    // A canvas paints all that hangs below it; one on the screen lies over the world and needs no camera.
    virtual bool paintsChildren() const { return false; }
    virtual bool isOnScreen() const { return false; }
};

// Fills the list with everything the world shows now.
void paintWorld(World& world, DrawList& list);

}  // namespace engine
