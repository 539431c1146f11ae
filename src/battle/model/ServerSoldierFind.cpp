// How a unit chooses its target and walks to it.
#include <cmath>
#include <limits>

#include "battle/model/FieldGeometry.h"
#include "battle/model/ServerSoldier.h"
#include "battle/model/StepToward.h"
#include "battle/model/UnitWalk.h"
#include "names/BattlePositions.h"

using engine::Vec2;
using engine::Vec3;

void ServerSoldier::StartFindEnemy(bool isSendToClient) {
    State = SOLDIER_STATE::FIND;
    _RandomOffsetPos = {};
    if (isSendToClient) report<SoldierFind>();
}

void ServerSoldier::ChangeFromFindToAttackState() {
    State = SOLDIER_STATE::ATTACK;
    _IsAttackOnce = false;
}

// The target is chosen anew in every frame.
void ServerSoldier::UpdateSoldierFind(float updateTime) {
    _EnemyTarget = nullptr;
    IServerBattleObject* enemy = FindTargetEnemy();
    if (!enemy || enemy->IBattleObjectIsDead()) return;

    if (CheckIntoAttackRange(*enemy)) {
        _IsHaveTeamTarget = false;
        _Velocity = {};
        startAttack(*enemy);
    } else if (isFenceInTheWay(*enemy)) {
        takeRoadThroughGate(*enemy);
    } else {
        chase(*enemy);
    }

    const Vec3 destination = _EnemyTarget ? _EnemyTarget->GetPosition() + Vec3(_EnemyOffsetPosition) : _TargetPosition;
    LocalPosition = stepToward(GetPosition(), destination, Speed * updateTime) - _TeamController->Position;
}

void ServerSoldier::startAttack(IServerBattleObject& enemy) {
    _EnemyTarget = &enemy;
    ChangeFromFindToAttackState();
    _TargetPosition = GetPosition();
    report<SoldierAttack>(enemy.ref(), _TargetPosition.xy());
}

// First sideways onto the road, then along it.
void ServerSoldier::takeRoadThroughGate(const IServerBattleObject& enemy) {
    constexpr float kOnRoad = 0.05f;
    const Vec3 position = GetPosition();
    const float road = _TeamController->GetYLineForPosition(position);
    const float ahead = DetectEnemyPosition(enemy).x >= position.x ? 1.0f : -1.0f;
    const Vec3 target = std::abs(position.y - road) >= kOnRoad
                            ? Vec3(position.x + kOnRoad * ahead, road)
                            : Vec3(std::abs(PRE_DEFINE_POSITION::BLUE_CANNON_POS_X) * ahead, position.y);
    if (target.xy() == _TargetPosition.xy()) return;
    _TargetPosition = target;
    report<SoldierTarget>(target.xy());
}

void ServerSoldier::chase(IServerBattleObject& enemy) {
    _EnemyTarget = &enemy;
    _TargetPosition = enemy.GetPosition();
    _EnemyOffsetPosition = enemy.isUnit() ? GetSoldierOffsetPos(enemy) : GetPillarOffsetPos(enemy);
    report<SoldierTarget>(_TargetPosition.xy(), _EnemyOffsetPosition, enemy.ref());
}

namespace {
ServerPillar* nearestBuilding(const ServerKingdom* kingdom, Vec3 position) {
    if (!kingdom) return nullptr;
    ServerPillar* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (const auto& pillar : kingdom->Pillars) {
        if (pillar->State == PILLAR_STATE::DEATH) continue;
        const float distance = (pillar->GetPosition() - position).length() - pillar->BoundRange;
        if (distance >= least) continue;
        least = distance;
        nearest = pillar.get();
    }
    return nearest;
}
}  // namespace

// The nearest unit in reach: far ahead, or a little behind. Shooters prefer what flies. A building that stands in the
// way comes first, and without a unit in reach the nearest building is the target.
IServerBattleObject* ServerSoldier::GetNearestEnemyTarget() {
    const ServerKingdom& own = _TeamController->GetKingdom();
    const Vec3 position = GetPosition();
    const float ahead = own.GetIsHome() ? 1.0f : -1.0f;
    const bool isArcher = JobClass == SOLDIER_CLASS::BOW_MAN;
    const bool prefersAir = GetIsRangerType() && TargetTypes.contains(SOLDIER_TYPE::AIR);
    const float reachAround = Design_Data.RangeBack + Range + BoundRange;
    const float reachAhead = std::max(Design_Data.RangeFind + BoundRange, reachAround);

    ServerSoldier* best = nullptr;
    float bestDistance = std::numeric_limits<float>::max();  // squared
    float farthest = bestDistance;                           // of those that may still be better
    bool isBestAir = false, isBestSecond = false;
    const UnitFilter filter{.Types = TargetTypes};
    const auto consider = [&](ServerSoldier& enemy, Vec2 way) {
        const float distance = way.lengthSquared();
        if (distance > farthest) return;
        const float reach = enemy.BoundRange + (isArcher || way.x * ahead > 0 ? reachAhead : reachAround);
        if (distance > reach * reach || !filter.accepts(enemy) || !filter.accepts(enemy.GetTeamSoldier())) return;
        const bool isAir = prefersAir && enemy.SoldierType == SOLDIER_TYPE::AIR;
        const bool isNearer = distance < bestDistance || isAir != isBestAir;
        if ((isBestAir && !isAir) || (!isNearer && !isBestSecond)) return;
        const bool isSecond = isSecondChoice(enemy);
        if (best && (isSecond == isBestSecond ? !isNearer : isSecond)) return;
        best = &enemy;
        bestDistance = distance;
        isBestAir = isAir;
        isBestSecond = isSecond;
        if (isAir == prefersAir && !isSecond) farthest = distance;
    };
    if (State != SOLDIER_STATE::DEPLOY && State != SOLDIER_STATE::DEATH)
        for (const auto& kingdom : own.GetHost().ServerKingdoms)
            if (kingdom.get() != &own) kingdom->Places.touching(position.xy(), reachAhead, consider);

    ServerPillar* building = nearestBuilding(own.GetHost().GetEnemyKingdom(own.ClientID), position);
    if (!best || !building) return best ? static_cast<IServerBattleObject*>(best) : building;
    const float buildingX = building->Position.x;
    const bool isBetween = (buildingX - position.x) * (best->GetPosition().x - buildingX) >= 0;
    return isBetween ? static_cast<IServerBattleObject*>(building) : best;
}

Vec3 ServerSoldier::DetectEnemyPosition(const IServerBattleObject& enemy) { return enemy.GetPosition(); }

// A point on the near half of the target's edge, so that attackers spread around it.
Vec2 ServerSoldier::GetSoldierOffsetPos(const IServerBattleObject& target) {
    const float degrees = static_cast<float>(surroundings().dice().within(90, 270));
    const double angle = static_cast<double>(degrees * 0.017453292f);
    const float radius = static_cast<const ServerSoldier&>(target).Design_Data.BoundRange;
    // Worked out in double: the last bit of a float's sine differs from one C library to the next, and with it battles.
    Vec2 offset{static_cast<float>(std::cos(angle)) * radius, static_cast<float>(std::sin(angle)) * radius};
    if (target.GetPosition().x < GetPosition().x) offset.x = -offset.x;
    // On his far side if a fence is on the near one: who aims into that is sent back to the road again and again.
    const FieldGeometry& field = FieldGeometry::get();
    const Vec3 place = target.GetPosition();
    if (field.CheckSoldierIntersectWithFence(place + Vec3(offset), 0) &&
        !field.CheckSoldierIntersectWithFence(place, 0))
        offset.x = -offset.x;
    return offset;
}

Vec2 ServerSoldier::GetPillarOffsetPos(const IServerBattleObject& pillar) {
    const auto& building = static_cast<const ServerPillar&>(pillar);
    engine::Random& dice = surroundings().dice();
    if (building.IsMainPillar) return {0, dice.real(0, building.Design_Data.BoundRange)};
    const float y = dice.real(0, building.Design_Data.BoundBoxSizeY / 2);
    return {0, GetPosition().y < building.Position.y ? -y : y};
}
