#include "battle/model/units/PlainUnit.h"

#include <algorithm>

#include "battle/model/DamageTalents.h"
#include "names/UnitClass.h"

namespace {

// These look around after every attack round against a building, and so turn to enemy units that have come into reach.
constexpr SOLDIER_CLASS kWatchful[] = {SOLDIER_CLASS::GUNNER, SOLDIER_CLASS::HUNTRESS,    SOLDIER_CLASS::ANGEL,
                                       SOLDIER_CLASS::HORDE,  SOLDIER_CLASS::WINGS_RIDER, SOLDIER_CLASS::BOMB_SHIP};

}  // namespace

void PlainUnit::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController, int layerTeam) {
    ServerSoldier::Initialize(soldierData, teamController, layerTeam);
    Race = unitClass(class_).Race;
    JobClass = class_;
}

void PlainUnit::OnLoseEnemyTarget() {
    if (!IBattleObjectIsDead()) ServerSoldier::OnLoseEnemyTarget();
}

void PlainUnit::DoneAttackRound() {
    ServerSoldier::DoneAttackRound();
    if (_EnemyTarget && !_EnemyTarget->isUnit() && std::ranges::count(kWatchful, class_)) OnLoseEnemyTarget();
}

void PlainUnit::strikeWithTalents(IServerBattleObject& victim, int power) {
    if (hasDamageTalents())
        ExecuteAtDealDamage({power, *this, victim});
    else
        strike(victim, power);
}

void giveDebuff(const ServerSoldier& giver, IServerBattleObject& victim, BuffEffect debuff, float duration) {
    auto* unit = dynamic_cast<ServerSoldier*>(&victim);
    if (!unit || unit->IBattleObjectIsDead()) return;
    debuff.Duration = duration;
    debuff.TimeToUpdate = 2 * duration;
    unit->AddBuff(debuff, giver.Race, giver.JobClass, giver.Design_Data.Level);
}

void PlainUnit::after(float seconds, Action call) const { surroundings().after(seconds, std::move(call)); }

// The row that the views fly it by, too.
float PlainUnit::flightTime(float distance) const {
    const UnitShot& shot = unitClass(class_).Shot;
    return isFarShot(distance) ? shot.FarTime : distance > shot.Near ? shot.Time : shot.NearTime;
}

bool PlainUnit::isFarShot(float distance) const { return distance > unitClass(class_).Shot.Far; }

void Titan::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController, int layerTeam) {
    Ser_Soldier raised = soldierData;
    const float power = teamController.GetKingdom().GetHost().surroundings().titanPower();
    raised.MinDamage += engine::roundToInt(power * static_cast<float>(raised.MinDamage));
    raised.Hp += engine::roundToInt(power * static_cast<float>(raised.Hp));
    PlainUnit::Initialize(raised, teamController, layerTeam);
}
