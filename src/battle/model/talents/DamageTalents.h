#pragma once
// The talents that act while a unit fights, for the table in Talent.cpp.
#include "battle/model/talents/Talent.h"

namespace damageTalents {

int dealAdditionalDamage(const Talent& talent, const DealDamage& hit);
int restoreHealth(const Talent& talent, const DealDamage& hit);
int slowTarget(const Talent& talent, const DealDamage& hit);
int stunTarget(const Talent& talent, const DealDamage& hit);
int addDamageOnPillar(const Talent& talent, const DealDamage& hit);
int sacrificeHealth(const Talent& talent, const DealDamage& hit);
int blockRangeDamage(const Talent& talent, ServerSoldier& unit, const Hit& hit);
int blockMeleeDamage(const Talent& talent, ServerSoldier& unit, const Hit& hit);
void explode(const Talent& talent, ServerSoldier& unit);

}  // namespace damageTalents
