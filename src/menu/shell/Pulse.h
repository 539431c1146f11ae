#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/scene/Tween.h"

// A badge grows and shrinks for ever, until its tweens are cancelled. One that does so already goes on.
inline void pulse(engine::SceneObject& badge) {
    if (engine::tween::isTweening(badge)) return;
    engine::tween::scale(badge, {1.1f, 1.1f, 1.1f}, 0.75f).thereAndBack(engine::Tween::kForever);
}
