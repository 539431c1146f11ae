#pragma once
// The values of a unit as the player reads them, at its three levels: one text where all agree, else three in the
// colours of the levels. "0" stands for what the unit doesn't do.
#include <array>
#include <string>

#include "names/CharacterSoldierKind.h"

struct UnitSheet {
    std::string Stamina, HitPoints, Damage, AreaDamage, Range, AtkSpeed, DeployTime, Count, MoveSpeed;
    std::string SummonMinionName, SummonNumber = "0";
    CharacterSoldierKind Minion;  // empty for a unit that summons none
};
UnitSheet GetUnitSheet(const CharacterSoldierKind& kind);  // with the talents of the kind

// Of a unit that another one summons.
struct MinionSheet {
    std::string Name, HitPoints, Damage, AtkSpeed, MoveSpeed;
};
MinionSheet GetMinionSheet(const CharacterSoldierKind& kind);
