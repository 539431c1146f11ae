/*
 * Holds what a unit does whatever its state: it ages buffs, fills the attack timer, lets the state
 * act, meets other bodies, moves by pushes and checks for death, in that order each frame. Pushes
 * come in through the two velocity methods, which only store them; applyPush turns them into
 * movement and lets them fade. Neighbours are found through the kingdoms' Places, so those must
 * follow each unit's position.
 */
#include "battle/model/ServerSoldier.h"

#include "battle/model/HostServerGameManager.h"
#include "names/BattlePositions.h"
#include "names/UnitClass.h"

using CustomPhysics::PHYSICS_BODY_TYPE;
using CustomPhysics::VornPhysicsBody;
using engine::Vec3;

void ServerSoldier::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController, int layerTeam) {
    _TeamController = &teamController;
    TeamLayer = layerTeam;
    Design_Data = soldierData;
    ClientID = soldierData.ClientID;
    KingdomID = soldierData.KingdomID;
    TeamID = soldierData.TeamID;
    SoldierID = soldierData.SoldierID;
    LocalPosition = {soldierData.PositionX, soldierData.PositionY, soldierData.PositionZ};
    BoundOffset = {soldierData.BoundOffsetX, soldierData.BoundOffsetY};
    BoundRange = soldierData.BoundRange;
    Race = soldierData.Race;
    JobClass = soldierData.JobClass;
    Damage = soldierData.MinDamage;
    DamageArea = soldierData.Area_Damage;
    AttackSpeed = soldierData.Attack_Speed;
    Speed = soldierData.Speed;
    Range = soldierData.Range;
    AttackTimeScale = 1;
    SoldierType = soldierData.SoldierType;
    TargetTypes = soldierData.Target_Types;
    // The body is handed a pointer to this soldier, so the soldier must keep its address from here
    // on.
    PhysicsBody.emplace(PHYSICS_BODY_TYPE::CIRCLE, this, soldierData.Mass, 0.5f, soldierData.PhysicsBodySizeRadius,
                        Vec3(), Vec3(), Race, JobClass);
    _CurrentHp = soldierData.Hp;
    _TimeToAttack = AttackSpeed;  // ready for its first blow
    State = SOLDIER_STATE::STAND;
    // Starts as the unit's own position, so it has to wait until the place above is set.
    _TargetPosition = GetPosition();
}

void ServerSoldier::UpdateSoldier(float updateTime) {
    bool isStunned = false;
    for (std::size_t i = 0; i < BuffedList.size();) {
        if (BuffedList[i].IsCompleteBuff()) {
            // The index stays, because another buff takes the place of the removed one. A buff
            // that runs out during its update still counts for this frame and goes in the next.
            RemoveBuff(i);
            continue;
        }
        BuffedList[i].UpdateBuffEffect(updateTime, *this);
        isStunned |= BuffedList[i].Buff_Type == BUFF_EFFECT_TYPE::DEBUFF_STUNNING;
        ++i;
    }
    // Fills up to AttackSpeed and no further: at 1.5 seconds, 1.45 plus a step of 0.1 gives 1.5. A
    // stunned unit gains nothing.
    if (!isStunned && State != SOLDIER_STATE::DEPLOY && State != SOLDIER_STATE::ATTACK)
        _TimeToAttack = std::min(AttackSpeed, _TimeToAttack + AttackTimeScale * updateTime);

    // A stun holds back only searching and attacking; the other states go on.
    switch (State) {
        case SOLDIER_STATE::MARCHING: UpdateSoldierMarching(updateTime); break;
        case SOLDIER_STATE::STAND: UpdateSoldierStand(updateTime); break;
        case SOLDIER_STATE::FIND:
            if (!isStunned) UpdateSoldierFind(updateTime);
            break;
        case SOLDIER_STATE::ATTACK:
            if (!isStunned) HandleUpdateAttack(updateTime);
            break;
        case SOLDIER_STATE::DEATH: UpdateSoldierDeath(updateTime); break;
        case SOLDIER_STATE::DEPLOY: break;
    }

    // State is read anew, since the step above may have changed it. Bodies meet before the push is
    // applied, so a collision moves the unit in the same frame.
    if (State != SOLDIER_STATE::DEPLOY && State != SOLDIER_STATE::DEATH) UpdateSoldierPhysicsBody(updateTime);
    if (_IsHavePhysicsCollision) applyPush(updateTime, isStunned);
    CheckDeathState();
}

// ---- pushes ----

// A unit that walks to a building or hits one is only moved by giants.
void ServerSoldier::SetPhysicsBodyVelocity(Vec3 velocity, SOLDIER_CLASS interactiveClass) {
    const bool fightsUnit = _EnemyTarget && _EnemyTarget->isUnit();
    if (!fightsUnit && interactiveClass != SOLDIER_CLASS::GIANT && JobClass != SOLDIER_CLASS::GIANT) return;
    // Replaces the velocity, while an impulse adds to it. Both restart the cooldown, so the glide
    // is timed from the latest push.
    _Velocity = velocity;
    _IsHavePhysicsCollision = true;
    _PhysicsCooldownTime = 0;
}

void ServerSoldier::AddImpulsePhysicForce(Vec3 velocity) {
    _Velocity += velocity;
    _IsHavePhysicsCollision = true;
    _PhysicsCooldownTime = 0;
}

void ServerSoldier::updatePlace() {
    // Archers have no entry in Places, and their PlaceIndex would point at nothing of theirs.
    if (JobClass != SOLDIER_CLASS::BOW_MAN) _TeamController->GetKingdom().Places.move(PlaceIndex, GetPosition().xy());
}

// Every pair that touches meets twice a frame, once from each side. Most are parting already, and keep their
// velocities.
void ServerSoldier::UpdateSoldierPhysicsBody(float updateTime) {
    if (JobClass == SOLDIER_CLASS::BOW_MAN) return;
    const bool isAir = SoldierType == SOLDIER_TYPE::AIR;
    // The same rule as in SetPhysicsBodyVelocity, applied before any physics: a unit without a
    // unit as its target takes notice of giants only.
    const bool meetsAll = JobClass == SOLDIER_CLASS::GIANT || (_EnemyTarget && _EnemyTarget->isUnit());
    const auto meet = [&](ServerSoldier& other, engine::Vec2 way) {
        const ServerTeamSoldier& team = other.GetTeamSoldier();
        if (&other == this || (!meetsAll && team.TeamClass != SOLDIER_CLASS::GIANT)) return;
        // Flyers meet flyers and ground units meet ground units.
        if ((team.TeamType == SOLDIER_TYPE::AIR) != isAir) return;
        if (other.State == SOLDIER_STATE::DEATH || other.State == SOLDIER_STATE::DEPLOY) return;
        const Vec3 velocity = GetPhysicsBodyVelocity() - other.GetPhysicsBodyVelocity();
        // A product of exactly 0 goes on, so two units at rest that overlap are still handled.
        if (dot(velocity.xy(), VornPhysicsBody::normal(way)) < 0) return;
        PhysicsBody->UpdatePhysics(updateTime, *other.PhysicsBody);
    };
    // The unit's own kingdom is searched too, so comrades also push each other. When only giants
    // matter, a kingdom without any is skipped whole.
    for (const auto& kingdom : _TeamController->GetKingdom().GetHost().ServerKingdoms)
        if (meetsAll || kingdom->HasGiants) kingdom->Places.touching(GetPosition().xy(), PhysicsBody->Radius, meet);
}

void ServerSoldier::applyPush(float updateTime, bool isStunned) {
    constexpr float kDamping = 0.98f;  // a frame
    const Vec3 before = LocalPosition;
    LocalPosition += _Velocity * (Speed * updateTime);
    // The entire step is taken back, sideways movement included. The velocity stays and goes on
    // fading.
    if (isPushedIntoEnemyWall()) LocalPosition = before;

    _PhysicsCooldownTime += updateTime;
    // Applied once a call and not scaled by time: after 50 frames about 36 percent of the velocity
    // is left.
    _Velocity *= kDamping;
    if (_PhysicsCooldownTime >= _PHYSICS_COOLDOWN_TIME_MAX) {
        _PhysicsCooldownTime = 0;
        _Velocity = {};
        _IsHavePhysicsCollision = false;
    }

    if (isStunned || (_Velocity.x == 0 && _Velocity.y == 0)) return;
    _PhysicsSyncPositionTime += updateTime;
    if (_PhysicsSyncPositionTime < _PhysicsSyncPositionDelay) return;
    // Subtracts the delay instead of clearing the timer, so the surplus counts towards the next
    // report. With a delay of 0.2, a timer at 0.25 goes on from 0.05.
    _PhysicsSyncPositionTime -= _PhysicsSyncPositionDelay;
    report<SoldierPosition>(_Velocity, GetPosition());
}

bool ServerSoldier::isPushedIntoEnemyWall() const {
    constexpr float kDistance = 0.5f;
    const float x = GetPosition().x;
    // Only movement towards the enemy is stopped, so a unit already at the wall can still be
    // pushed back. For a home unit with BoundRange 0.4 and a wall at 8, this holds from x = 7.1
    // on.
    if (_TeamController->GetKingdom().GetIsHome())
        return _Velocity.x > 0 && x + BoundRange >= PRE_DEFINE_POSITION::RED_WALL_POS_X - kDistance;
    return _Velocity.x < 0 && x - BoundRange <= PRE_DEFINE_POSITION::BLUE_WALL_POS_X + kDistance;
}

// ---- everything else ----

// Keeps the share of hit points that it has left. Its buffs count again from their next change on.
void ServerSoldier::Upgrade(const Ser_Soldier& upgradeData) {
    Damage = upgradeData.MinDamage;
    DamageArea = upgradeData.Area_Damage;
    AttackSpeed = upgradeData.Attack_Speed;
    Speed = upgradeData.Speed;
    Range = upgradeData.Range;
    // Avoids a division by 0. The old maximum is needed here, so Design_Data is replaced only
    // afterwards: 60 of 80 becomes 90 of 120.
    if (Design_Data.Hp > 0) {
        const float share = static_cast<float>(_CurrentHp) / static_cast<float>(Design_Data.Hp);
        _CurrentHp = engine::roundToInt(static_cast<float>(upgradeData.Hp) * share);
    }
    Design_Data = upgradeData;
}

void ServerSoldier::SetTeamTarget(IServerBattleObject* target) {
    _EnemyTarget = target;
    // Set for a null target as well, so the flag alone does not mean that there is an enemy.
    _IsHaveTeamTarget = true;
}

SoldierJSONData ServerSoldier::ExportPlayerToNetworkData() const {
    SoldierJSONData data;
    const Vec3 position = GetPosition();
    data.SoldierID = snapshotField<std::uint8_t>(static_cast<float>(SoldierID));
    data.State = static_cast<std::uint8_t>(State);
    data.CurrentHP = snapshotField<std::int16_t>(static_cast<float>(_CurrentHp));
    // Positions travel in hundredths: 3.25 becomes 325.
    data.PositionX = snapshotField<std::int16_t>(position.x * 100);
    data.PositionY = snapshotField<std::int16_t>(position.y * 100);
    data.FrameToAttack = snapshotField<std::int16_t>(_TimeToAttack * 100);
    // Without a target the enemy fields keep their defaults.
    if (!_EnemyTarget) return data;
    data.EnemyTargetClientID = _EnemyTarget->GetClientId();
    data.EnemyTargetPillarID = snapshotField<std::int8_t>(static_cast<float>(_EnemyTarget->GetIBattleObjectPillarId()));
    data.EnemyTargetTeamID = snapshotField<std::int8_t>(static_cast<float>(_EnemyTarget->GetIBattleObjectTeamId()));
    data.EnemyTargetSoldierID =
        snapshotField<std::int8_t>(static_cast<float>(_EnemyTarget->GetIBattleObjectSoldierId()));
    return data;
}

// The race has no say; the class alone decides.
bool ServerSoldier::IsRangerType(SOLDIER_RACE, SOLDIER_CLASS soldierClass) { return isRangerClass(soldierClass); }
bool ServerSoldier::IsMeleeType(SOLDIER_RACE, SOLDIER_CLASS soldierClass) { return isMeleeClass(soldierClass); }

IModelSurroundings& ServerSoldier::surroundings() const {
    return _TeamController->GetKingdom().GetHost().surroundings();
}

void ServerSoldier::tell(Command&& command) { surroundings().report(std::move(command)); }
