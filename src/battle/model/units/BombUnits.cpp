// The bomb ship and the bats: their blasts slow everyone whom they hurt.
#include <algorithm>

#include "battle/model/units/Makers.h"
#include "battle/model/units/PlainUnit.h"

namespace {

// Hurts the victim and slows it for a while.
class Bomber : public PlainUnit {
protected:
    using PlainUnit::PlainUnit;
    void blast(IServerBattleObject& victim, int power) {
        strike(victim, power);
        BuffEffect slow;
        slow.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_SLOW;
        slow.AttackSpeedBonusPercent = Design_Data.Attack_Speed_Buff;
        slow.SpeedBonusPercent = Design_Data.Speed_Buff;
        giveDebuff(*this, victim, slow, Design_Data.Duration);
    }
};

// Where it falls, its bats go on.
class BombShip final : public Bomber {
public:
    BombShip() : Bomber(SOLDIER_CLASS::BOMB_SHIP) {}

    void Attack(const Action&) override {
        const engine::Vec3 drop = _EnemyTarget->GetPosition();
        blast(*_EnemyTarget, Damage);
        forEachAround(drop, [&](ServerSoldier& enemy) { blast(enemy, DamageArea); });
    }

    void OnDeath(const Action& callback) override {
        PlainUnit::OnDeath(callback);
        kingdom().GetHost().UseSpawnCommand(ClientID, Race, SOLDIER_CLASS::BOMB_SHIP_MINION, Design_Data.Level,
                                            GetPosition());
    }
};

// Flies at an enemy and blows itself up; when it is shot down it does so where it is. A flock spreads over its enemies.
class Bat final : public Bomber {
public:
    explicit Bat(SOLDIER_CLASS soldierClass) : Bomber(soldierClass) {}

    IServerBattleObject* GetNearestEnemyTarget() override {
        choice_ = nullptr;
        IServerBattleObject* enemy = PlainUnit::GetNearestEnemyTarget();
        if (!enemy || !enemy->isUnit()) return enemy;
        ServerSoldier* other = findNeighborOf(*enemy);
        choice_ = other ? other : enemy;
        return other ? other : enemy;
    }

    // Once it has come so far, it always goes off and dies, whatever became of its target.
    void UpdateSoldierAttack(float updateTime) override {
        _TimeToAttack += AttackTimeScale * updateTime;
        if (_TimeToAttack < AttackSpeed + Design_Data.AttackDealDamageFrameIndex) return;
        if (!_IsAttackOnce) {
            _IsAttackOnce = true;
            _IsInSuicideState = true;
            Suicide();
        } else if (_TimeToAttack >= AttackSpeed + Design_Data.AttackFrames) {
            SetDeath();
        }
    }

    void CheckDeathState() override {
        if (State == SOLDIER_STATE::DEATH || _IsInSuicideState || _CurrentHp > 0) return;
        _IsInSuicideState = true;
        BuffedList.clear();
        report<SoldierSkill>(GetPosition().xy());
        State = SOLDIER_STATE::ATTACK;
        _TimeToAttack = AttackSpeed;
        _IsAttackOnce = false;
    }

    void Injure(const Hit& hit) override {
        if (!_IsInSuicideState) PlainUnit::Injure(hit);
    }

    // The ship's bats can be called back from their end.
    void StartFindEnemy(bool isSendToClient) override {
        if (!_IsInSuicideState || JobClass == SOLDIER_CLASS::BOMB_SHIP_MINION)
            PlainUnit::StartFindEnemy(isSendToClient);
    }

private:
    bool isNear(const engine::Vec3& a, const engine::Vec3& b) const { return distance(a, b) <= Design_Data.RangeFind; }

    // The first enemy around that one which is not slowed yet and which no other bat of the flock has chosen; null when
    // there is none, or no flock.
    ServerSoldier* findNeighborOf(const IServerBattleObject& enemy) {
        std::vector<const IServerBattleObject*> taken;
        walkUnits(kingdom(), {.Side = UnitSide::OWN, .Deploying = true}, [&](ServerSoldier& unit) {
            if (unit.JobClass == JobClass && &unit != this && isNear(unit.GetPosition(), GetPosition()))
                taken.push_back(static_cast<const Bat&>(unit).choice_);
        });
        if (taken.empty()) return nullptr;
        ServerSoldier* found = nullptr;
        walkUnits(kingdom(), {}, [&](ServerSoldier& unit) {
            if (!unit.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_SLOW) && isNear(unit.GetPosition(), enemy.GetPosition()) &&
                !std::ranges::count(taken, &unit))
                found = &unit;
            return !found;
        });
        return found;
    }

    void Suicide() {
        const IServerBattleObject* target = isStillTarget(_EnemyTarget) ? _EnemyTarget : nullptr;
        if (target) blast(*_EnemyTarget, Damage);
        walkUnits(kingdom(), {}, [&](ServerSoldier& enemy) {
            if (&enemy != target && CheckTargetIntoAreaRange(GetPosition(), enemy)) blast(enemy, Damage);
        });
    }

    const IServerBattleObject* choice_ = nullptr;  // the enemy unit it flies at, for the others of its flock
    bool _IsInSuicideState = false;                // until it is gone; nothing hurts it any more
};

}  // namespace

NewUnit makeBombShip() { return std::make_unique<BombShip>(); }
NewUnit makeBombBat() { return std::make_unique<Bat>(SOLDIER_CLASS::BOMB_BAT); }
NewUnit makeBombShipMinion() { return std::make_unique<Bat>(SOLDIER_CLASS::BOMB_SHIP_MINION); }
