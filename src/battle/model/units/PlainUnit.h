#pragma once
// A unit that fights as every unit does, and the base of those that fight in their own way: what they share to hurt
// others stands here.
#include "battle/model/ServerSoldier.h"
#include "battle/model/UnitWalk.h"

// Puts a debuff on a living unit and does nothing to a building. An enemy that bears the same keeps the old one.
void giveDebuff(const ServerSoldier& giver, IServerBattleObject& victim, BuffEffect debuff, float duration);

class PlainUnit : public ServerSoldier {
public:
    explicit PlainUnit(SOLDIER_CLASS soldierClass) : class_(soldierClass) {}

    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController, int layerTeam) override;
    // Projectiles also land after their thrower's death; that must not set it searching again.
    void OnLoseEnemyTarget() override;
    void DoneAttackRound() override;

protected:
    ServerKingdom& kingdom() const { return GetTeamSoldier().GetKingdom(); }

    // One blow of this unit; the other one lets the talents see it first.
    void strike(IServerBattleObject& victim, int power, bool isSoldier = true) {
        victim.IBattleObjectInjure(blow(power, isSoldier));
    }
    void strikeWithTalents(IServerBattleObject& victim, int power);

    // Calls back after so many seconds of battle time, whether or not this unit still lives.
    void after(float seconds, Action call) const;
    // How long a projectile of this class flies over a distance, and whether that counts as far.
    float flightTime(float distance) const;
    bool isFarShot(float distance) const;
    float distanceToTarget() const { return distance(_EnemyTarget->GetPosition(), GetPosition()); }
    // Whether this is the unit's target, and alive.
    bool isStillTarget(const IServerBattleObject* object) const {
        return object && object == _EnemyTarget && !object->IBattleObjectIsDead();
    }

    // Calls visit(unit) for the enemies that a blow at the target may hit too: alive and, unless the target is a
    // building, of its type. One that returns a bool ends the walk with false.
    template <class Visit>
    void forEachBesideTarget(Visit visit) {
        walkUnits(kingdom(), {}, [&](ServerSoldier& enemy) {
            if (!CheckCanAttackTargetSoldier(enemy, _EnemyTarget)) return true;
            if constexpr (std::is_same_v<std::invoke_result_t<Visit&, ServerSoldier&>, bool>) {
                return visit(enemy);
            } else {
                visit(enemy);
                return true;
            }
        });
    }
    // The same for those within reach of something that lands there.
    template <class Visit>
    void forEachAround(engine::Vec3 droppedPosition, Visit visit) {
        forEachBesideTarget([&](ServerSoldier& enemy) {
            if (CheckTargetIntoAreaRange(droppedPosition, enemy)) visit(enemy);
        });
    }

private:
    SOLDIER_CLASS class_;
};

// Every titan is stronger than the one before.
class Titan final : public PlainUnit {
public:
    using PlainUnit::PlainUnit;
    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController, int layerTeam) override;
};
