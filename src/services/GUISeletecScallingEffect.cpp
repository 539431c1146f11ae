/*
 * Raises the alpha of the control's picture from frame to frame in a single routine, which a new
 * start or StopEffect ends.
 */
#include "services/GUISeletecScallingEffect.h"

#include "engine/scene/ComponentTable.h"

void GUISeletecScallingEffect::created() {
    VornGameObject::created();
    DisplayImage = object().component<engine::Image>();
}

void GUISeletecScallingEffect::StartEffectLoop(engine::Vec3 oriScale, engine::Vec3 desScale, float animTime) {
    OriginScale = oriScale;
    DesScale = desScale;
    AnimDisplayCoroutine.stop();
    if (DisplayImage) AnimDisplayCoroutine = start(display(animTime));
}

engine::Routine GUISeletecScallingEffect::display(float duration) {
    // The check comes before the frame is added, so the last pass goes beyond the duration and the
    // clamp ends at exactly 1. A duration of 0 shows the picture fully after one frame.
    for (float elapsed = 0; elapsed <= duration;) {
        co_await engine::nextFrame();
        elapsed += world().deltaTime();
        DisplayImage->setColor(engine::Color{}.withAlpha(duration > 0 ? std::min(elapsed / duration, 1.0f) : 1));
    }
}

void GUISeletecScallingEffect::StopEffect() {
    AnimDisplayCoroutine.stop();
    object().setLocalScale(OriginScale);
}

COMPONENT(GUISeletecScallingEffect) {}
