// How a unit strikes, is hurt, dies and carries buffs.
#include <cmath>

#include "battle/model/DamageTalents.h"
#include "battle/model/FieldGeometry.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/model/ServerSoldier.h"

using engine::Rect;
using engine::Vec2;
using engine::Vec3;

// ---- who may be attacked ----

bool ServerSoldier::CheckCanAttackTargetTeam(const ServerTeamSoldier& targetTeam) const {
    // Reads only the target team, so this unit's own state and TargetTypes must be checked
    // elsewhere.
    return targetTeam.TeamBestJob != SOLDIER_CLASS::BOW_MAN && targetTeam.State != TEAM_STATE::DEPLOY &&
           targetTeam.State != TEAM_STATE::DEATH;
}

// With the target of an area attack: whether that attack also reaches this one.
bool ServerSoldier::CheckCanAttackTargetSoldier(const ServerSoldier& targetSoldier,
                                                const IServerBattleObject* enemyTarget) const {
    if (targetSoldier.State == SOLDIER_STATE::DEATH) return false;
    // Without a main target there is nothing to compare with, so every living unit passes.
    if (!enemyTarget) return true;
    if (targetSoldier.TeamID == enemyTarget->GetIBattleObjectTeamId() &&
        targetSoldier.SoldierID == enemyTarget->GetIBattleObjectSoldierId())
        return false;
    // Around a GROUND target the attack reaches GROUND and TOWER units but not AIR ones; around a
    // TOWER it reaches all types.
    const SOLDIER_TYPE type = targetSoldier.SoldierType, enemyType = enemyTarget->GetSoldierType();
    return type == enemyType || type == SOLDIER_TYPE::TOWER || enemyType == SOLDIER_TYPE::TOWER;
}

bool ServerSoldier::CheckCanAttackSoldierType(SOLDIER_TYPE enemyType) const {
    return State != SOLDIER_STATE::DEPLOY && State != SOLDIER_STATE::DEATH && TargetTypes.contains(enemyType);
}

// The mirror of CheckCanAttackSoldierType: here this unit is the one to be struck, and
// enemyAttackTypes belongs to the striker.
bool ServerSoldier::CheckCanAttack(SoldierTypes enemyAttackTypes) const {
    return JobClass != SOLDIER_CLASS::BOW_MAN && State != SOLDIER_STATE::DEPLOY && State != SOLDIER_STATE::DEATH &&
           enemyAttackTypes.contains(SoldierType);
}

// ---- what is in range ----

// How far above or below it a unit can strike, as part of its reach.
static constexpr float kSideReach = 0.707106f;

bool ServerSoldier::CheckIntoSoldierAttackRange(const ServerSoldier& targetSoldier) {
    const Vec3 position = GetPosition(), target = targetSoldier.GetPosition();
    // With Range 2 and both bounds 0.5, the centres may be 3 apart, but less than 2.5 * 0.707 =
    // 1.77 in y. The y test leaves out the offsets and the target's bound.
    const float reach = Range + BoundRange;
    return distance(target.xy() + targetSoldier.BoundOffset, position.xy() + BoundOffset) <=
               reach + targetSoldier.BoundRange &&
           std::abs(target.y - position.y) < reach * kSideReach;
}

bool ServerSoldier::CheckIntoPillarAttackRange(const ServerPillar& targetPillar) {
    const Vec2 position = GetPosition().xy(), target = targetPillar.Position.xy();
    // A main pillar is measured as a circle, every other one as a box against a box.
    if (targetPillar.IsMainPillar)
        return distance(target + targetPillar.BoundOffset, position + BoundOffset) <=
               BoundRange + Range + targetPillar.BoundRange;
    // Range counts on both sides of the unit: a design bound of 1 and Range 2 give a square of 5.
    const float size = Design_Data.BoundRange + 2 * Range;
    const Ser_Pillar& wall = targetPillar.Design_Data;
    return Rect::around(position, {size, size})
        .overlaps(Rect::around(target, {wall.BoundBoxSizeX, wall.BoundBoxSizeY}));
}

// Whatever is not a unit is cast to a pillar unchecked, so a third kind of target would need its
// own branch here.
bool ServerSoldier::CheckIntoAttackRange(IServerBattleObject& enemyTarget) {
    const bool inRange = enemyTarget.isUnit()
                             ? CheckIntoSoldierAttackRange(static_cast<const ServerSoldier&>(enemyTarget))
                             : CheckIntoPillarAttackRange(static_cast<const ServerPillar&>(enemyTarget));
    // For the others a fence between the two puts even a near enemy out of range, and
    // UpdateSoldierFind then walks on instead of attacking.
    if (!inRange || JobClass == SOLDIER_CLASS::BOW_MAN || SoldierType == SOLDIER_TYPE::AIR) return inRange;
    return !FieldGeometry::get().CheckLineIntersectWithFence(GetPosition(), enemyTarget.GetPosition());
}

bool ServerSoldier::CheckTargetIntoAreaRange(Vec3 droppedPosition, const IServerBattleObject& target) {
    // The circle lies around the point of impact, but the y limit is measured from this unit, so a
    // drop near the limit reaches less on its far side.
    const Vec3 position = target.GetPosition();
    return distance(position, droppedPosition) <= Design_Data.Area_Attack_Radius + target.GetBoundRange() &&
           std::abs(position.y - GetPosition().y) < (Range + BoundRange) * kSideReach;
}

// ---- the attack ----

// One round: the timer runs from 0 to AttackSpeed, then comes the blow's own time, at whose end the timer starts again.
// A hastened unit reaches its blow sooner, which then takes as long as ever.
void ServerSoldier::UpdateSoldierAttack(float updateTime) {
    // With AttackSpeed 1 and AttackFrames 0.5, scale 1 ends the round at 1.5. Scale 2 ends it at
    // 2, but the timer runs twice as fast: the blow begins after 0.5 seconds and still lasts 0.5.
    const float roundEnd = AttackSpeed + Design_Data.AttackFrames * AttackTimeScale;
    const bool hasLostTarget = !_EnemyTarget || _EnemyTarget->IBattleObjectIsDead();
    if (hasLostTarget && _TimeToAttack <= AttackSpeed) return OnLoseEnemyTarget();
    _TimeToAttack += AttackTimeScale * updateTime;
    if (hasLostTarget) {  // a blow under way plays to its end
        if (_TimeToAttack >= roundEnd) OnLoseEnemyTarget();
        return;
    }

    if (_TimeToAttack < AttackSpeed + Design_Data.AttackDealDamageFrameIndex) return;
    // Several frames pass this point in one round; the flag lets only the first of them strike.
    if (!_IsAttackOnce) {
        _IsAttackOnce = true;
        // The target is read when the callback runs, not when it is made, so an override of Attack
        // that delays it must expect another target or none.
        Attack([this] {
            if (_EnemyTarget && !_EnemyTarget->IBattleObjectIsDead()) _EnemyTarget->IBattleObjectInjure(blow(Damage));
        });
    }
    // The flag is tested again because Attack may have led to its being cleared, as AddBuff does
    // for a stun; such a round is not finished.
    if (!_IsAttackOnce || _TimeToAttack < roundEnd) return;

    _IsAttackOnce = false;
    _TimeToAttack = 0;
    DoneAttackRound();
    // The blow or an override of DoneAttackRound may have ended the target or changed State, so
    // both are looked at afresh.
    if (!_EnemyTarget || _EnemyTarget->IBattleObjectIsDead()) {
        _EnemyTarget = nullptr;
        if (State == SOLDIER_STATE::ATTACK) OnLoseEnemyTarget();
    } else if (!CheckIntoAttackRange(*_EnemyTarget)) {
        // Range is tested only here, between rounds, so a target that steps away during a blow is
        // still hit.
        StartFindEnemy(true);
    }
}

void ServerSoldier::Attack(const Action& callback) {
    // With damage talents the callback is never run: ExecuteAtDealDamage takes over the whole
    // blow, and anything else a caller puts into the callback is skipped.
    if (!hasDamageTalents()) return callback();
    if (_EnemyTarget) ExecuteAtDealDamage({Damage, *this, *_EnemyTarget});
}

void ServerSoldier::DoneAttackRound() { report<SoldierDoneAttack>(); }

void ServerSoldier::OnLoseEnemyTarget() {
    // Starting an attack does not reset the timer, so a value left here would let the next fight
    // begin in the middle of a round.
    _TimeToAttack = 0;
    _IsAttackOnce = false;
    _EnemyTarget = nullptr;
    _TargetPosition = GetPosition();
    report<SoldierLoseTarget>();
    StartFindEnemy(true);
}

// Turns on an attacker in range.
void ServerSoldier::ChangeTarget(const std::string& clientID, int teamID, int soldierID) {
    const ServerKingdom* kingdom = _TeamController->GetKingdom().GetHost().GetKingdom(clientID);
    ServerSoldier* attacker = kingdom ? kingdom->GetSoldierFromKingdom(teamID, soldierID) : nullptr;
    if (!attacker || attacker->JobClass == SOLDIER_CLASS::BOW_MAN || attacker->State == SOLDIER_STATE::DEATH) return;
    if (!TargetTypes.contains(attacker->SoldierType) || !CheckIntoSoldierAttackRange(*attacker)) return;
    _EnemyTarget = attacker;
    report<SoldierChangeTarget>(attacker->unitRef());
}

// ---- damage and death ----

bool ServerSoldier::hasDamageTalents() const {
    return Design_Data.TalentExecution.IsHaveAnyTalentsAtLevel(Design_Data.Level);
}

void ServerSoldier::Injure(const Hit& hit) {
    // Hit points can be 0 before CheckDeathState sets DEATH. Without the second test, another hit
    // in between would report a second kill.
    if (State == SOLDIER_STATE::DEATH || _CurrentHp <= 0) return;
    if (hasDamageTalents())
        ExecuteAtTakeDamage(*this, hit);
    else
        _CurrentHp = std::max(_CurrentHp - hit.Power, 0);
    const auto& [clientID, teamID, soldierID, pillarID] = hit.Attacker;
    report<SoldierInjure>(hit.Power, hit.IsSoldier, hit.Race, hit.Class, pillarID, _CurrentHp, Design_Data.Hp);
    // A unit that already has a target, or is in any other state, does not turn on its attacker.
    if (!_EnemyTarget && (State == SOLDIER_STATE::MARCHING || State == SOLDIER_STATE::FIND))
        ChangeTarget(clientID, teamID, soldierID);
    if (_CurrentHp == 0) tell(StatisticsKill{{clientID, teamID, soldierID}, pillarID});
}

void ServerSoldier::CheckDeathState() {
    if (State != SOLDIER_STATE::DEATH && _CurrentHp <= 0) SetDeath();
}

void ServerSoldier::SetDeath() {
    // Set first, so that whatever OnDeath and the team call already sees this unit as dead.
    State = SOLDIER_STATE::DEATH;
    OnDeath(nullptr);
    // Cleared without RemoveBuff, so no removal is reported and the buffed values stay as they
    // were.
    BuffedList.clear();
    report<SoldierDeath>();
    _TeamController->OnSoldierDeath();
}

void ServerSoldier::OnDeath(const Action& callback) {
    // SetDeath passes a null callback, so overrides must test it too.
    if (callback) callback();
}

// healHP may be negative. The inner max keeps the upper bound from falling below 0, which
// std::clamp does not allow.
void ServerSoldier::AddHp(int healHP) { _CurrentHp = std::clamp(_CurrentHp + healHP, 0, std::max(Design_Data.Hp, 0)); }

// ---- buffs ----

bool ServerSoldier::IsHaveBuff(BUFF_EFFECT_TYPE buffType) const {
    return std::any_of(BuffedList.begin(), BuffedList.end(), [&](const auto& b) { return b.Buff_Type == buffType; });
}

// One of a kind: a second one neither renews nor adds to the first.
void ServerSoldier::AddBuff(const BuffEffect& bf, SOLDIER_RACE raceShowBuff, SOLDIER_CLASS classShowBuff,
                            int levelShowBuff) {
    if (IsHaveBuff(bf.Buff_Type)) return;
    report<SoldierBuff>(std::nullopt, bf.Buff_Type, raceShowBuff, classShowBuff, levelShowBuff);
    BuffedList.push_back(bf);
    UpdateBuffToStates();
    if (bf.Buff_Type == BUFF_EFFECT_TYPE::DEBUFF_STUNNING && _TimeToAttack >= AttackSpeed) {
        _IsAttackOnce = false;  // a blow under way is broken off
        // Back to the start of the blow, not of the round: with AttackSpeed 1, a timer at 1.3
        // returns to 1, so the wait is not repeated.
        _TimeToAttack = AttackSpeed;
    }
}

void ServerSoldier::RemoveBuff(std::size_t index) {
    // Copied before the erase, which destroys the buff. The index must be valid, and later buffs
    // move down by one, which matters to a caller going through the list.
    const BUFF_EFFECT_TYPE type = BuffedList[index].Buff_Type;
    BuffedList.erase(BuffedList.begin() + static_cast<std::ptrdiff_t>(index));
    report<SoldierRemoveBuff>(type);
    UpdateBuffToStates();
}

void ServerSoldier::UpdateBuffToStates() {
    const auto share = [](int value, float percent) {
        // Rounds down, also below zero: 10 percent of 25 gives 2, but -10 percent gives -3.
        return engine::floorToInt(static_cast<float>(value) * percent / 100);
    };
    // Starts again from the design values each time, so a removed buff leaves nothing behind.
    // Percentages are taken from these too and add up: two of 50 percent turn 100 into 200, not
    // 225.
    Damage = Design_Data.MinDamage;
    DamageArea = Design_Data.Area_Damage;
    Speed = Design_Data.Speed;
    AttackTimeScale = 1;
    for (const BuffEffect& buff : BuffedList) {
        Damage += buff.AttackBonus + share(Design_Data.MinDamage, buff.AttackBonusPercent);
        DamageArea += buff.AttackBonus + share(Design_Data.Area_Damage, buff.AttackBonusPercent);
        Speed += buff.SpeedBonus + Design_Data.Speed * buff.SpeedBonusPercent / 100;
        // Haste changes only this scale, never AttackSpeed: a bonus of 50 percent makes it 1.5.
        AttackTimeScale += buff.AttackSpeedBonus + buff.AttackSpeedBonusPercent / 100;
    }
}
