#pragma once
#include <span>

#include "engine/scene/Tween.h"

// Jerks an object from place to place around its own, so many seconds each, and puts it back.
engine::Ref<engine::Tween> shake(engine::SceneObject& object, std::span<const engine::Vec2> way, float strength,
                                 float step);

// The whole field trembles under something heavy: 1 for a castle that falls.
void shakeField(float strength);
