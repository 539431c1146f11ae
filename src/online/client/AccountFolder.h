#pragma once
#include <string>
#include <string_view>

#include "engine/scene/World.h"

namespace online {

// Where a device keeps its key and whatever else is the online service's: a folder of its own among the saved games.
// One that stands beside them, as it once did and as a backup brings it back, is taken in whole when the game starts.
const engine::files::Path& folderOf(engine::World& world);
// Writes a file there that only its owner can read; one log line when that fails.
bool writeSecret(engine::World& world, const std::string& name, std::string_view content);

}  // namespace online
