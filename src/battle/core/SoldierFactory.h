#pragma once
// The unit classes stand on a higher floor than the teams that are made of them.
#include <memory>

#include "battle/core/ServerSoldier.h"

// A new unit that still has to be initialised; null for a race and class that do not belong together. battle/units sets
// it before any battle starts.
using SoldierFactory = std::unique_ptr<ServerSoldier> (*)(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
inline SoldierFactory CreateSoldier = nullptr;
