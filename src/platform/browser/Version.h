#pragma once
#include "engine/scene/World.h"

namespace platform {

// Tells the game whether its page is still the newest one.
void watchVersion(engine::World& world);

}  // namespace platform
