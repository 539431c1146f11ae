#pragma once
// Looks at the world from the place of its object. The oldest active one is the main camera.
#include "engine/scene/Component.h"
#include "engine/scene/Screen.h"

namespace engine {

class Camera : public Component {
public:
    // Half the height that is seen, in world units.
    float orthographicSize = kLeastScreenHeight / kPixelsPerUnit / 2;

    static Checked<Camera> main();  // of the current world; null when there is none

    Vec3 screenToWorld(Vec2 screen) const;  // on the camera's own z
    Vec2 worldToScreen(Vec3 world) const;
    Vec2 worldToViewport(Vec3 world) const;  // 0 to 1 from the lower left corner
    Vec2 viewportToScreen(Vec2 viewport) const;
    Vec2 screenToViewport(Vec2 screen) const;
    Affine view() const;  // world to screen

    void created() override;
    void destroyed() override;
};

}  // namespace engine
