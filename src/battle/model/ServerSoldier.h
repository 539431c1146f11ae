#pragma once
// Host model of one unit, and base of every unit class in battle/model/units.
//
// A unit decides on its own when it searches, walks, attacks, is pushed and dies, and tells the views by commands. What
// a class does in its own way it overrides here; UnitFactory makes the right class for a race and class.
#include <functional>
#include <optional>
#include <vector>

#include "battle/model/BuffEffect.h"
#include "battle/model/FieldGeometry.h"
#include "battle/model/IServerBattleObject.h"
#include "battle/model/ServerTeamSoldier.h"
#include "battle/model/VornPhysicsBody.h"
#include "battle/protocol/BattleTypes.h"
#include "battle/protocol/Command.h"

class IModelSurroundings;
class ServerPillar;
struct SoldierJSONData;

class ServerSoldier : public IServerBattleObject, public CustomPhysics::IPhysicsBody {
public:
    using Action = std::function<void()>;

    // ---- as a target ----
    void IBattleObjectInjure(const Hit& hit) override { Injure(hit); }
    bool IBattleObjectIsDead() const override { return State == SOLDIER_STATE::DEATH; }
    engine::Vec3 GetPosition() const final {
        const engine::Vec3& team = _TeamController->Position;
        return {team.x + LocalPosition.x, team.y + LocalPosition.y, 0};
    }
    engine::Vec3 GetLocalPosition() const override { return LocalPosition; }
    engine::Vec3 GetRotation() const override { return Rotation; }
    engine::Vec2 GetBoundOffset() const override { return BoundOffset; }
    float GetBoundRange() const override { return BoundRange; }
    void SetPosition(engine::Vec3) override {}
    void SetLocalPosition(engine::Vec3 newLocalPosition) override { LocalPosition = newLocalPosition; }
    void SetRotation(engine::Vec3 newRotation) override { Rotation = newRotation; }
    void StartOvertimeBuff(int healthOvertime) override { _CurrentHp += healthOvertime; }
    SOLDIER_TYPE GetSoldierType() const override { return SoldierType; }
    SoldierTypes GetAttackTypes() const override { return TargetTypes; }
    const std::string& GetClientId() const override { return ClientID; }
    int GetIBattleObjectKingdomId() const override { return KingdomID; }
    int GetIBattleObjectPillarId() const override { return -1; }
    int GetIBattleObjectTeamId() const override { return TeamID; }
    int GetIBattleObjectSoldierId() const override { return SoldierID; }

    // ---- as a body ----
    engine::Vec3 GetPhysicsBodyVelocity() const final {
        if (State == SOLDIER_STATE::MARCHING) return _TeamController->GetDirection() * _TeamController->GetTeamSpeed();
        return _Velocity;
    }
    void SetPhysicsBodyVelocity(engine::Vec3 velocity, SOLDIER_CLASS interactiveClass) final;
    void AddImpulsePhysicForce(engine::Vec3 velocity) override;
    engine::Vec3 GetPhysicsBodyPosition() const final { return GetPosition(); }

    // ---- what unit classes may change ----
    virtual void UpdateSoldierStand(float) {}
    virtual void UpdateSoldierFind(float updateTime);
    virtual void UpdateSoldierMarching(float) {}  // its team moves it
    virtual void UpdateSoldierAttack(float updateTime);
    virtual void UpdateSoldierDeath(float) {}
    virtual void UpdateSoldierPhysicsBody(float updateTime);
    virtual void HandleUpdateAttack(float updateTime) { UpdateSoldierAttack(updateTime); }
    virtual void ChangeFromFindToAttackState();
    virtual void OnLoseEnemyTarget();
    virtual void Attack(const Action& callback);
    virtual void OnDeath(const Action& callback);
    virtual bool CheckIntoAttackRange(IServerBattleObject& enemyTarget);
    virtual bool CheckIntoSoldierAttackRange(const ServerSoldier& targetSoldier);
    virtual bool CheckTargetIntoAreaRange(engine::Vec3 droppedPosition, const IServerBattleObject& target);
    virtual bool CheckIntoPillarAttackRange(const ServerPillar& targetPillar);
    virtual void ChangeTarget(const std::string& clientID, int teamID, int soldierID);
    virtual IServerBattleObject* GetNearestEnemyTarget();
    // For GetNearestEnemyTarget: as long as there is another one, an enemy of the second choice is left alone.
    virtual bool isSecondChoice(const ServerSoldier&) const { return false; }
    virtual engine::Vec3 DetectEnemyPosition(const IServerBattleObject& enemy);
    // For UpdateSoldierFind: whether it takes the road through the gate to get at the enemy.
    virtual bool isFenceInTheWay(const IServerBattleObject& enemy) const {
        return SoldierType != SOLDIER_TYPE::AIR &&
               FieldGeometry::get().CheckLineIntersectWithFence(GetPosition(), enemy.GetPosition());
    }
    virtual void DoneAttackRound();
    virtual void CheckDeathState();
    virtual engine::Vec2 GetPillarOffsetPos(const IServerBattleObject& pillar);
    virtual engine::Vec2 GetSoldierOffsetPos(const IServerBattleObject& target);
    virtual bool CheckCanAttackTargetTeam(const ServerTeamSoldier& targetTeam) const;
    virtual bool CheckCanAttackTargetSoldier(const ServerSoldier& targetSoldier,
                                             const IServerBattleObject* enemyTarget) const;
    virtual bool CheckCanAttackSoldierType(SOLDIER_TYPE enemyType) const;
    virtual IServerBattleObject* FindTargetEnemy() { return GetNearestEnemyTarget(); }
    virtual void UpdateBuffToStates();
    virtual void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController, int layerTeam);
    virtual void UpdateSoldier(float updateTime);
    virtual void Reset() {}
    virtual void Injure(const Hit& hit);
    virtual void StartDeploy() { State = SOLDIER_STATE::DEPLOY; }
    virtual void StartFindEnemy(bool isSendToClient);
    // The rest names the giver, for the views' effect.
    virtual void AddBuff(const BuffEffect& bf, SOLDIER_RACE raceShowBuff, SOLDIER_CLASS classShowBuff,
                         int levelShowBuff);
    virtual void RemoveBuff(std::size_t index);  // in BuffedList
    virtual void Upgrade(const Ser_Soldier& upgradeData);
    virtual bool CheckCanAttack(SoldierTypes enemyAttackTypes) const;
    virtual bool GetIsMeleeType() const { return IsMeleeType(Race, JobClass); }
    virtual bool GetIsRangerType() const { return IsRangerType(Race, JobClass); }
    virtual bool IsInStateNeedStopMarching() const { return false; }

    // ---- everyone ----
    int GetCurrentHP() const { return _CurrentHp; }
    void SetCurrentHp(int currentHp) { _CurrentHp = currentHp; }
    void AddHp(int healHP);  // stays within 0 and the design's hit points
    UnitRef unitRef() const { return {ClientID, TeamID, SoldierID}; }
    Hit blow(int power, bool isSoldier = true) const { return {power, isSoldier, Race, JobClass, ref()}; }
    ServerTeamSoldier& GetTeamSoldier() const { return *_TeamController; }
    IServerBattleObject* GetEnemyTarget() const { return _EnemyTarget; }
    void SetTeamTarget(IServerBattleObject* target);
    bool IsHaveBuff(BUFF_EFFECT_TYPE buffType) const;
    void SetDeath();                // at once, whatever its hit points
    void updatePlace();             // in its kingdom's Places, after each move
    bool hasDamageTalents() const;  // its talents see every hit that it deals or takes
    SoldierJSONData ExportPlayerToNetworkData() const;
    std::string ExportPLayerBuffDataToString() const { return {}; }
    static bool IsMeleeType(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass);
    static bool IsRangerType(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass);

    engine::Vec3 LocalPosition, Rotation;
    std::optional<CustomPhysics::VornPhysicsBody> PhysicsBody;
    engine::Vec2 BoundOffset;
    float BoundRange = 0;
    std::string ClientID;
    int KingdomID = 0, TeamID = 0, SoldierID = 0;
    SOLDIER_STATE State = SOLDIER_STATE::MARCHING;
    SOLDIER_RACE Race = SOLDIER_RACE::NONE;
    SOLDIER_CLASS JobClass = SOLDIER_CLASS::NONE;
    Ser_Soldier Design_Data;
    int TeamLayer = 0;
    std::vector<BuffEffect> BuffedList;
    int Damage = 0, DamageArea = 0;  // after buffs, like the next three
    float Speed = 0, AttackSpeed = 0, Range = 0;
    float AttackTimeScale = 0;
    SOLDIER_TYPE SoldierType = SOLDIER_TYPE::GROUND;
    SoldierTypes TargetTypes;
    std::size_t PlaceIndex = 0;  // in its kingdom's Places

protected:
    void startAttack(IServerBattleObject& enemy);  // and tells the views
    // Tells the views a command about this unit: report<SoldierSkill>(place).
    template <class Record, class... Fields>
    void report(Fields... more) {
        tell(Record{unitRef(), std::move(more)...});
    }
    void tell(Command&& command);
    IModelSurroundings& surroundings() const;

    int _CurrentHp = 0;
    float _TimeToAttack = 0;
    ServerTeamSoldier* _TeamController = nullptr;
    IServerBattleObject* _EnemyTarget = nullptr;
    engine::Vec3 _TargetPosition;
    engine::Vec3 _Velocity;  // of a push, in units of the walking speed
    bool _IsAttackOnce = false;
    engine::Vec3 _RandomOffsetPos;
    bool _IsHaveTeamTarget = false;
    bool _IsHavePhysicsCollision = false;
    float _PhysicsCooldownTime = 0;  // seconds since the last accepted push
    float _PhysicsSyncPositionTime = 0;
    engine::Vec2 _EnemyOffsetPosition;

    static constexpr float _PHYSICS_COOLDOWN_TIME_MAX = 0.2f;
    static constexpr float _PhysicsSyncPositionDelay = 0.006666667f;

private:
    void chase(IServerBattleObject& enemy);
    void takeRoadThroughGate(const IServerBattleObject& enemy);
    void applyPush(float updateTime, bool isStunned);
    bool isPushedIntoEnemyWall() const;
};
