/*
 * Keeps a list of cameras per world, from which main() picks the first usable one, and converts
 * points between world, screen and viewport. Conversions to and from the world go through view(),
 * so they agree with each other.
 */
#include "engine/scene/Camera.h"

#include "engine/scene/World.h"

namespace engine {

namespace {
struct Cameras {
    std::vector<Camera*> all;
};
}  // namespace

void Camera::created() { world().part<Cameras>().all.push_back(this); }
void Camera::destroyed() { std::erase(world().part<Cameras>().all, this); }

Checked<Camera> Camera::main() {
    for (Camera* camera : World::current().part<Cameras>().all)
        if (camera->isEnabled() && camera->object().isActive()) return camera;
    return nullptr;
}

Affine Camera::view() const {
    Vec2 middle = screen().size() / 2;
    // A screen 720 high with a size of 3.6 gives 360 / 3.6 = 100 pixels per unit.
    float scale = orthographicSize > 0 ? middle.y / orthographicSize : 0;
    // Works from right to left: into the camera's own space first, then scaled and moved to the
    // middle of the screen.
    return Affine{scale, 0, 0, scale, middle.x, middle.y} * object().transform().inverse();
}

Vec3 Camera::screenToWorld(Vec2 point) const { return {view().inverse().apply(point), object().position().z}; }
Vec2 Camera::worldToScreen(Vec3 world) const { return view().apply(world.xy()); }
Vec2 Camera::worldToViewport(Vec3 world) const { return screenToViewport(worldToScreen(world)); }
Vec2 Camera::viewportToScreen(Vec2 viewport) const { return viewport * screen().size(); }
Vec2 Camera::screenToViewport(Vec2 point) const { return {point.x / screen().size().x, point.y / screen().size().y}; }

}  // namespace engine
