#pragma once
#include "engine/scene/Drawable.h"

// The flash of something that was hit: blue on the own side, red on the enemy's. One that still runs is not begun anew.
void flashHit(engine::Drawable& look, bool isHome);
