#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/scene/Tween.h"

constexpr float kBadgePulse = 1.1f, kButtonPulse = 1.05f;

// What asks for the player grows and shrinks for ever, until its tweens are cancelled. One that does so already goes
// on.
inline void pulse(engine::SceneObject& object, float size = kBadgePulse) {
    if (engine::tween::isTweening(object)) return;
    engine::tween::scale(object, {size, size, size}, 0.75f).from(1).thereAndBack(engine::Tween::kForever);
}
