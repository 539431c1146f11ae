#pragma once
#include "engine/scene/World.h"

namespace platform {

// From now on the browser keeps the player's files, which lie in the page's memory. Saves.js says how.
void keepFiles(engine::World& world);

}  // namespace platform
