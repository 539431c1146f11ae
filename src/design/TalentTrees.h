#pragma once
// Which talents a player can choose for each unit class: assets/talents.csv, a row a class.
#include <array>
#include <optional>

#include "design/Talent.h"

// At unit levels 2 and 3 the player chooses the left (0) or the right branch (1), and each holds one talent at most.
// Level 1 has nothing to choose.
struct SoldierTalentDesign {
    std::array<std::array<std::optional<Talent>, 2>, 3> Branches;  // [level - 1][branch]

    // Null for an empty branch, and for a number from outside that names none.
    const Talent* at(int level, int branch) const;
};

// Null for archers, titans and minions.
const SoldierTalentDesign* GetTalentBySoldier(SOLDIER_CLASS soldierClass);
