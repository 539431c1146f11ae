/*
 * Gives castle and wall one common behaviour as targets: they answer the same questions as units
 * do, take hits and keep their share of hit points through upgrades. The kinds differ through
 * three virtual methods: Initialize, Death and designOfLevel. A building is constructed empty and
 * becomes usable with Initialize; after that IBattleObjectInjure leads to Death at most once.
 */
#pragma once
// Host model of a building. It takes damage and falls; the kingdom's cannon and the archers on the wall do its
// fighting.
#include <functional>
#include <optional>

#include "battle/model/IServerBattleObject.h"
#include "battle/model/VornPhysicsBody.h"
#include "battle/protocol/BattleSnapshot.h"
#include "battle/protocol/BattleTypes.h"

class ServerKingdom;

class ServerPillar : public IServerBattleObject {
public:
    using Action = std::function<void()>;

    // Keeps a reference, so the kingdom must outlive its buildings.
    explicit ServerPillar(ServerKingdom& kingdom) : kingdom_(kingdom) {}
    virtual void Initialize(const Ser_Pillar& pillarData);

    void IBattleObjectInjure(const Hit& hit) override;
    bool IBattleObjectIsDead() const override { return State == PILLAR_STATE::DEATH; }
    // Height is flattened to 0 here, while GetLocalPosition returns Position as it is. Otherwise
    // the two agree, for a building belongs to no team whose place would have to be added.
    engine::Vec3 GetPosition() const override { return {Position.x, Position.y, 0}; }
    engine::Vec3 GetLocalPosition() const override { return Position; }
    engine::Vec3 GetRotation() const override { return Rotation; }
    engine::Vec2 GetBoundOffset() const override { return BoundOffset; }
    float GetBoundRange() const override { return BoundRange; }
    void SetPosition(engine::Vec3 newPosition) override { Position = newPosition; }
    void SetLocalPosition(engine::Vec3 newLocalPosition) override { Position = newLocalPosition; }
    void SetRotation(engine::Vec3 newRotation) override { Rotation = newRotation; }
    // Does nothing: buffs have no effect on a building.
    void StartOvertimeBuff(int) override {}
    SOLDIER_TYPE GetSoldierType() const override { return SOLDIER_TYPE::TOWER; }
    SoldierTypes GetAttackTypes() const override { return TargetTypes; }
    const std::string& GetClientId() const override { return ClientID; }
    int GetIBattleObjectKingdomId() const override { return KingdomID; }
    int GetIBattleObjectPillarId() const override { return PillarID; }
    // With -1 for team and unit and a real pillar id, a snapshot shows that a soldier's target is
    // a building.
    int GetIBattleObjectTeamId() const override { return -1; }
    int GetIBattleObjectSoldierId() const override { return -1; }

    void Upgrade(int level);  // keeps the share of hit points that it has left
    int GetCurrentHp() const { return _CurrentHp; }
    // Overwrites the values without any report and without running Death, even when the state
    // given is DEATH.
    void SetPillarProperties(PILLAR_STATE state, int currentHp, float attackLimitTime, float attackTime);
    PillarJSONData ExportPillarToNetWorkData() const;

    std::string ClientID;
    int KingdomID = 0, PillarID = 0;  // 0 the castle, 1 the wall
    // Replaced as a whole by Upgrade; the ids and the position are to be read from the fields
    // around it.
    Ser_Pillar Design_Data;           // at its present level
    engine::Vec3 Position, Rotation;
    engine::Vec2 BoundOffset;
    float BoundRange = 0;
    PILLAR_STATE State = PILLAR_STATE::LIVE;
    bool IsMainPillar = false;
    int MaxHp = 0;
    SoldierTypes TargetTypes{SOLDIER_TYPE::GROUND, SOLDIER_TYPE::AIR};
    // Empty until Initialize, which must come before any use of it.
    std::optional<CustomPhysics::VornPhysicsBody> PhysicsBody;

protected:
    // An override has to call the callback, or the host never learns that the building fell.
    virtual void Death(const Action& callback) { callback(); }
    // Asked by Upgrade for the figures of the new level, so each kind of building can have its own
    // table.
    virtual Ser_Pillar designOfLevel(int level) const = 0;

    ServerKingdom& kingdom_;

private:
    // A hit of 50 on the last 30 leaves -20. Whether the building stands is told by State, not by
    // this number.
    int _CurrentHp = 0;                                 // may fall below 0
    float _AttackLimitTime = 2.0f, _AttackTime = 2.0f;  // for the snapshot only
};

class ServerCastle : public ServerPillar {
public:
    using ServerPillar::ServerPillar;

protected:
    Ser_Pillar designOfLevel(int level) const override;
};

// Its archers fall with it.
class ServerWall : public ServerPillar {
public:
    using ServerPillar::ServerPillar;
    void Initialize(const Ser_Pillar& pillarData) override;

protected:
    void Death(const Action& callback) override;
    Ser_Pillar designOfLevel(int level) const override;
};
