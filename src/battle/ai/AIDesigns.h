#pragma once
// What the design tables tell an AI about each unit class, read once: it asks about every unit on the field.
#include <vector>

#include "design/AIRecords.h"

const std::vector<AI_SOLDIER_BATTLE_TYPE>& rolesOf(SOLDIER_CLASS soldierClass);  // what it is good for
const std::vector<CharacterSoldierKind>& countersOf(SOLDIER_CLASS enemyClass);   // the best answer first
