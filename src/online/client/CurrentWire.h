#pragma once
// The world's road to the online service. The program's main lays it before the first scene; without one the game is
// alone, and everything online fails as if nobody answered.
#include <memory>

#include "engine/scene/World.h"
#include "online/wire/Wire.h"

namespace online {

inline engine::WorldValue<std::shared_ptr<Wire>> currentWire;

}  // namespace online
