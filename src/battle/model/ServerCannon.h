#pragma once
// The cannon on a kingdom's castle: shoots at the nearest enemy in reach, in fixed rounds; its ball hurts and throws
// back the units around the place where the target stood when it was fired.
#include <string>

#include "battle/model/IServerBattleObject.h"
#include "battle/protocol/BattleTypes.h"

class ServerKingdom;
class ServerSoldier;

class ServerCannon {
public:
    // Takes its figures from the castle of the first level.
    ServerCannon(ServerKingdom& kingdom, engine::Vec3 position, const Ser_Pillar& castle);
    // Its pushes, times and number of targets stay as they are.
    void Upgrade(const Ser_Pillar& castle);
    void UpdateCannon(float updateTime);
    void SetCannonFind();
    void SetCannonStop() { State = CANNON_STATE::STOP; }
    void SetDeathState() { State = CANNON_STATE::DEATH; }

    CANNON_STATE State = CANNON_STATE::STOP;
    int Damage = 0;
    float AttackSpeed = 0;  // seconds that open each round, before the two times below
    float AttackRadius = 0, ExplosionAOE = 0;
    float TimeAttackDealDamage = 0, MaxTimeAttack = 0;
    engine::Vec3 Position;
    float ExplosionImpulse = 0, ExplosionImpulseOnAir = 0;

private:
    static constexpr float DISTANCE_TO_SHOT_CANNON_BALL = 1.35f;
    static constexpr float CANNON_BALL_FLY_INSTANT_DURATION = 0.2f;
    static constexpr float CANNON_BALL_FLY_DIRECTLY_DURATION = 0.35f;
    static constexpr float CANNON_BALL_FLY_DURATION = 0.4f;

    void UpdateFinding();
    void UpdateAttack(float updateTime);
    void Attack();
    void CannonBallDropped(engine::Vec3 position, SOLDIER_TYPE targetType);
    bool isInReach(const ServerSoldier& soldier) const;  // along the field only

    ServerKingdom& kingdom_;
    IServerBattleObject* _EnemyTarget = nullptr;
    float _TimeToAttack = 0;
    bool _IsAttackOnce = false;
    int _MaxTargets = 0;
};
