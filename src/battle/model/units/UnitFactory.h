#pragma once
#include <memory>

#include "battle/model/ServerSoldier.h"

// A new unit that still has to be initialised; null for a race and class that do not belong together.
std::unique_ptr<ServerSoldier> CreateSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
