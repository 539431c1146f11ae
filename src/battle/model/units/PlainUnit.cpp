#include "battle/model/units/PlainUnit.h"

#include <algorithm>

#include "battle/model/TalentExecuteController.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/OuterDelayMethodController.h"
#include "battle/session/TitanSpawnController.h"
#include "names/UnitClass.h"

namespace {

// A projectile takes one of three times (seconds) by the distance to its target (world units).
struct FlightTimes {
    SOLDIER_CLASS Class;
    float FarFrom, CloseUpTo;
    float Far, Near, Close;
};
constexpr FlightTimes kFlightTimes[] = {
    {SOLDIER_CLASS::DRUID, 1.75f, 0.1f, 0.5f, 0.2f, 0.1f},
    {SOLDIER_CLASS::SHAMAN, 1.75f, 0.1f, 0.5f, 0.2f, 0.1f},
    {SOLDIER_CLASS::PRIEST, 1.0f, 0.25f, 0.25f, 0.2f, 0.125f},
    {SOLDIER_CLASS::HORDE, 1.0f, 0.4f, 0.3f, 0.2f, 0.05f},
    {SOLDIER_CLASS::WINGS_RIDER, 1.0f, 0.4f, 0.3f, 0.2f, 0.05f},
    {SOLDIER_CLASS::SPEARMAN, 1.0f, 0.4f, 0.4f, 0.25f, 0.05f},
    {SOLDIER_CLASS::DRAGON, 2.0f, 1.0f, 0.3f, 0.2f, 0.1f},
    {SOLDIER_CLASS::HUNTRESS, 1.75f, 0.5f, 0.35f, 0.25f, 0.2f},
    {SOLDIER_CLASS::FLETCHER, 2.0f, 1.0f, 0.5f, 0.2f, 0.1f},
};

const FlightTimes& flightTimes(SOLDIER_CLASS soldierClass) {
    return *std::ranges::find(kFlightTimes, soldierClass, &FlightTimes::Class);
}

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

void PlainUnit::strike(IServerBattleObject& victim, int power, bool isSolider) {
    victim.IBattleObjectInjure(power, isSolider, Race, JobClass, ClientID, TeamID, SoldierID, -1);
}

void PlainUnit::strikeWithTalents(IServerBattleObject& victim, int power) {
    if (hasDamageTalents())
        Design_Data.TalentExecution->ExecuteAtDealDamage(Design_Data.Level, {power, *this, victim});
    else
        strike(victim, power);
}

void PlainUnit::giveDebuff(IServerBattleObject& victim, BuffEffect debuff, float duration) {
    auto* unit = dynamic_cast<ServerSoldier*>(&victim);
    if (!unit || unit->IBattleObjectIsDead()) return;
    debuff.Duration = duration;
    debuff.TimeToUpdate = 2 * duration;
    unit->AddBuff(debuff, Race, JobClass, Design_Data.Level);
}

void PlainUnit::after(float seconds, Action call) {
    GameManagerController::Instance->OuterDelayMethod_GC->AddNewDelayMethod(std::move(call), seconds);
}

float PlainUnit::flightTime(float distance) const {
    const FlightTimes& times = flightTimes(class_);
    return distance > times.FarFrom ? times.Far : distance > times.CloseUpTo ? times.Near : times.Close;
}

bool PlainUnit::isFarShot(float distance) const { return distance > flightTimes(class_).FarFrom; }

void Titan::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController, int layerTeam) {
    Ser_Soldier raised = soldierData;
    if (const TitanSpawnController* timer = GameManagerController::Instance->TitanSpawner_GC) {
        const float power = timer->GetStackPower();
        raised.MinDamage += engine::roundToInt(power * static_cast<float>(raised.MinDamage));
        raised.Hp += engine::roundToInt(power * static_cast<float>(raised.Hp));
    }
    PlainUnit::Initialize(raised, teamController, layerTeam);
}
