#pragma once
#include "engine/scene/Drawable.h"
#include "engine/scene/SceneObject.h"

// The flash of something that was hit: blue on the own side, red on the enemy's. One that still runs is not begun anew.
void flashHit(engine::Drawable& look, bool isHome);

// A blow squeezes a body for a moment.
void squash(engine::SceneObject& body);
