#pragma once
// The world's road to the online service. The program's main lays it before the first scene; without one the game is
// alone, and everything online fails as if nobody answered.
#include <memory>

#include "engine/scene/World.h"
#include "online/wire/Wire.h"

namespace online {

inline engine::WorldValue<std::shared_ptr<Wire>> currentWire;

// Where a device keeps its key and whatever else is the online service's: beside the saved games, whose folder may be
// listed and emptied.
engine::files::Path folderOf(const engine::World& world);
// Writes a file there that only its owner can read; one log line when that fails.
bool writeSecret(const engine::World& world, const std::string& name, std::string_view content);

}  // namespace online
