/*
 * Shakes an object by a chain of short moves around its resting place, and the field by doing so
 * to the main camera with jerks that grow weaker.
 */
#include "battle/client/Shake.h"

#include "engine/scene/Camera.h"
#include "engine/scene/SceneObject.h"

using engine::Vec2;
using engine::Vec3;

engine::Ref<engine::Tween> shake(engine::SceneObject& object, std::span<const Vec2> way, float strength, float step) {
    const Vec3 home = object.localPosition();
    engine::Sequence jerks = engine::tween::sequence(object);
    // Every place is reckoned from home, so the offsets do not add up.
    for (Vec2 place : way) jerks.append(engine::tween::moveLocal(object, home + place * strength, step));
    jerks.then([&object, home] { object.setLocalPosition(home); });
    return jerks.tween();
}

void shakeField(float strength) {
    constexpr float kStep = 0.04f;
    constexpr Vec2 kWay[] = {{0.03f, -0.05f}, {-0.06f, 0.045f}, {0.05f, -0.035f}, {-0.04f, 0.03f},
                             {0.03f, -0.02f}, {-0.02f, 0.015f}, {0.01f, -0.01f}};
    engine::Camera* camera = engine::Camera::main();
    // A camera that is still moving is left alone, as its passing position would be taken for
    // home.
    if (camera && !engine::tween::isTweening(camera->object())) shake(camera->object(), kWay, strength, kStep);
}
