// Units whose blow reaches more than their target.
#include <cmath>

#include "battle/model/units/Makers.h"
#include "battle/model/units/PlainUnit.h"

namespace {

// Strikes its target and others on the same side of itself: one for the axe, all for the centaur.
class SideStriker final : public PlainUnit {
public:
    SideStriker(SOLDIER_CLASS soldierClass, bool hitsAll) : PlainUnit(soldierClass), hitsAll_(hitsAll) {}

    void Attack(const Action&) override {
        const engine::Vec3 position = GetPosition();
        const auto isOnRight = [&](const IServerBattleObject& enemy) { return enemy.GetPosition().x > position.x; };
        const bool strikesRight = isOnRight(*_EnemyTarget);
        strike(*_EnemyTarget, Damage);
        forEachBesideTarget([&](ServerSoldier& enemy) {
            if (!CheckTargetIntoAreaRange(position, enemy) || isOnRight(enemy) != strikesRight) return true;
            strike(enemy, Damage);
            return hitsAll_;
        });
    }

    // Measured from the unit itself, so its reach counts.
    bool CheckTargetIntoAreaRange(engine::Vec3 droppedPosition, const IServerBattleObject& target) override {
        const engine::Vec3 position = target.GetPosition();
        return distance(position, droppedPosition) <= Design_Data.Area_Attack_Radius + target.GetBoundRange() + Range &&
               std::abs(position.y - GetPosition().y) < (Range + BoundRange) * 0.707106f;
    }

private:
    bool hitsAll_;
};

// Shakes everything within its own reach.
class Beast final : public PlainUnit {
public:
    Beast() : PlainUnit(SOLDIER_CLASS::BEAST) {}

    void Attack(const Action&) override {
        strike(*_EnemyTarget, Damage);
        forEachBesideTarget([&](ServerSoldier& enemy) {
            if (CheckIntoSoldierAttackRange(enemy)) strike(enemy, DamageArea);
        });
    }
};

// Drops a bomb where its target stands. It bursts there later, but hits whatever the balloon then aims at.
class Balloon final : public PlainUnit {
public:
    Balloon() : PlainUnit(SOLDIER_CLASS::BALLOON) {}

    void Attack(const Action&) override {
        after(flightTime(distanceToTarget()), [this, drop = engine::Vec3(_EnemyTarget->GetPosition().xy())] {
            if (!_EnemyTarget) return;
            strike(*_EnemyTarget, Damage);
            forEachAround(drop, [&](ServerSoldier& enemy) { strike(enemy, Damage, false); });
        });
    }
};

}  // namespace

NewUnit makeAxe() { return std::make_unique<SideStriker>(SOLDIER_CLASS::AXE, false); }
NewUnit makeCentaurus() { return std::make_unique<SideStriker>(SOLDIER_CLASS::CENTAURUS, true); }
NewUnit makeBeast() { return std::make_unique<Beast>(); }
NewUnit makeBalloon() { return std::make_unique<Balloon>(); }
