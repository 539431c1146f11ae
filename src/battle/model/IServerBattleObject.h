#pragma once
// Anything that a host unit can target or damage: a unit or a building.
//
// The host manager keeps every unit and building until the battle ends, so a plain pointer to one stays valid; ask
// IBattleObjectIsDead before using it.
#include <string>

#include "battle/protocol/References.h"
#include "design/Records.h"
#include "engine/base/Vec.h"

// A hit on its way to a unit or a building: how hard it is and who strikes.
struct Hit {
    int Power = 0;
    bool IsSoldier = true;  // what the views are told
    SOLDIER_RACE Race = SOLDIER_RACE::NONE;
    SOLDIER_CLASS Class = SOLDIER_CLASS::NONE;
    TargetRef Attacker;
};

class IServerBattleObject {
public:
    virtual ~IServerBattleObject() = default;

    virtual void IBattleObjectInjure(const Hit& hit) = 0;
    virtual bool IBattleObjectIsDead() const = 0;
    virtual engine::Vec3 GetPosition() const = 0;
    virtual engine::Vec3 GetLocalPosition() const = 0;
    virtual engine::Vec3 GetRotation() const = 0;
    virtual engine::Vec2 GetBoundOffset() const = 0;
    virtual float GetBoundRange() const = 0;
    virtual void SetPosition(engine::Vec3 newPosition) = 0;
    virtual void SetLocalPosition(engine::Vec3 newLocalPosition) = 0;
    virtual void SetRotation(engine::Vec3 newRotation) = 0;
    virtual void StartOvertimeBuff(int healthOvertime) = 0;
    virtual SOLDIER_TYPE GetSoldierType() const = 0;
    virtual SoldierTypes GetAttackTypes() const = 0;
    virtual const std::string& GetClientId() const = 0;
    virtual int GetIBattleObjectKingdomId() const = 0;
    virtual int GetIBattleObjectPillarId() const = 0;   // -1 for a unit
    virtual int GetIBattleObjectTeamId() const = 0;     // -1 for a building
    virtual int GetIBattleObjectSoldierId() const = 0;  // -1 for a building

    bool isUnit() const { return GetIBattleObjectPillarId() < 0; }
    TargetRef ref() const {
        return {GetClientId(), GetIBattleObjectTeamId(), GetIBattleObjectSoldierId(), GetIBattleObjectPillarId()};
    }
};

// The same unit or building, whichever pointer leads there.
inline bool isSameTarget(const IServerBattleObject& a, const IServerBattleObject& b) {
    return a.GetIBattleObjectTeamId() == b.GetIBattleObjectTeamId() &&
           a.GetIBattleObjectSoldierId() == b.GetIBattleObjectSoldierId() &&
           a.GetIBattleObjectPillarId() == b.GetIBattleObjectPillarId() && a.GetClientId() == b.GetClientId();
}
