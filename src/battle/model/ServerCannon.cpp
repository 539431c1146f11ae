/*
 * Steps the castle's cannon through its states: FINDING picks a target, ATTACK runs one timer
 * through a round that fires once and then decides whether to keep the target. A shot takes effect
 * later, through a delayed call that works on the place where the target stood, not on the target
 * itself. Search and hit share isInReach, so a ball hurts nobody beyond the cannon's reach along
 * the field.
 */
#include "battle/model/ServerCannon.h"

#include <cmath>
#include <limits>

#include "battle/model/UnitWalk.h"

using engine::Vec3;

ServerCannon::ServerCannon(ServerKingdom& kingdom, Vec3 position, const Ser_Pillar& castle)
    : TimeAttackDealDamage(castle.AttackDealDamageTime),
      MaxTimeAttack(castle.AttackTime),
      Position(position),
      ExplosionImpulse(castle.ExplosionImpulse),
      ExplosionImpulseOnAir(castle.ExplosionImpulseOnAir),
      kingdom_(kingdom),
      _TimeToAttack(castle.AttackSpeed),
      _MaxTargets(castle.MaxTargets) {
    // The timer already stands at AttackSpeed here, so the first shot waits only
    // TimeAttackDealDamage after the first target is found.
    Upgrade(castle);
}

void ServerCannon::Upgrade(const Ser_Pillar& castle) {
    Damage = castle.AttackPower;
    AttackSpeed = castle.AttackSpeed;
    AttackRadius = castle.Range;
    ExplosionAOE = castle.AOE;
}

void ServerCannon::UpdateCannon(float updateTime) {
    if (State == CANNON_STATE::FINDING) return UpdateFinding();
    if (State == CANNON_STATE::ATTACK) return UpdateAttack(updateTime);
}

void ServerCannon::SetCannonFind() {
    State = CANNON_STATE::FINDING;
    _EnemyTarget = nullptr;
    kingdom_.GetHost().surroundings().report(CannonFinding{kingdom_.ClientID});
}

bool ServerCannon::isInReach(const ServerSoldier& soldier) const {
    return std::abs(soldier.GetPosition().x - Position.x) <=
           kingdom_.GetMainPillar().BoundRange + AttackRadius + soldier.BoundRange;
}

// The nearest along the field; of equally near ones the last.
void ServerCannon::UpdateFinding() {
    ServerSoldier* best = nullptr;
    float least = std::numeric_limits<float>::max();
    walkUnits(kingdom_, {.Deploying = true}, [&](ServerSoldier& soldier) {
        const float distance = std::abs(soldier.GetPosition().x - Position.x);
        if (distance > least || !isInReach(soldier)) return;
        least = distance;
        best = &soldier;
    });
    if (!best) return;
    State = CANNON_STATE::ATTACK;
    _EnemyTarget = best;
    kingdom_.GetHost().surroundings().report(CannonAttack{kingdom_.ClientID, best->unitRef()});
}

// The timer stands while there is no target and goes on from there.
void ServerCannon::UpdateAttack(float updateTime) {
    // The timer and _IsAttackOnce are kept. When the target dies after the shot, the rest of this
    // round still passes on the next target before another ball flies.
    if (_EnemyTarget->IBattleObjectIsDead()) return SetCannonFind();
    _TimeToAttack += updateTime;
    // With AttackSpeed 2, TimeAttackDealDamage 0.5 and MaxTimeAttack 1, the ball leaves at 2.5 and
    // the round ends at 3.
    if (_TimeToAttack < AttackSpeed + TimeAttackDealDamage) return;
    if (!_IsAttackOnce) {
        _IsAttackOnce = true;
        return Attack();
    }
    if (_TimeToAttack < AttackSpeed + MaxTimeAttack) return;
    _IsAttackOnce = false;
    _TimeToAttack = 0;
    // The range is looked at again only between rounds, and more strictly than in isInReach: the
    // castle's own BoundRange is not added.
    if (distance(_EnemyTarget->GetPosition(), Position) > AttackRadius + _EnemyTarget->GetBoundRange()) SetCannonFind();
}

void ServerCannon::Attack() {
    const Vec3 target = _EnemyTarget->GetPosition();
    float flight = target.y < 1 ? CANNON_BALL_FLY_DURATION : CANNON_BALL_FLY_DIRECTLY_DURATION;
    if (distance(target, Position) <= DISTANCE_TO_SHOT_CANNON_BALL) flight = CANNON_BALL_FLY_INSTANT_DURATION;
    // Place and type are copied, since the target may move or die during the flight. The call
    // holds this cannon, which must still exist when it runs.
    kingdom_.GetHost().surroundings().after(
        flight, [this, target, type = _EnemyTarget->GetSoldierType()] { CannonBallDropped(target, type); });
}

void ServerCannon::CannonBallDropped(Vec3 position, SOLDIER_TYPE targetType) {
    constexpr float kSideReach = 0.353553f;  // how far above or below the place, as part of the cannon's reach
    int left = _MaxTargets;
    walkUnits(kingdom_, {.Types = {targetType, SOLDIER_TYPE::TOWER}}, [&](ServerSoldier& soldier) {
        const Vec3 at = soldier.GetPosition();
        // With a reach of 6 and a BoundRange of 0.5, a unit is spared from about 2.3 above or
        // below the place: 6.5 * 0.353553.
        if (distance(at, position) > ExplosionAOE + soldier.BoundRange ||
            std::abs(at.y - position.y) >= (AttackRadius + soldier.BoundRange) * kSideReach || !isInReach(soldier))
            return true;
        soldier.Injure({.Power = Damage, .IsSoldier = false, .Attacker = {"", -1, -1, 0}});
        soldier.PhysicsBody->AddImpulseRadiusForce(
            position, ExplosionAOE,
            soldier.SoldierType == SOLDIER_TYPE::AIR ? ExplosionImpulseOnAir : ExplosionImpulse);
        // Only units that were hit use up the count; with 3 targets the third one gives false.
        return --left > 0;
    });
}
