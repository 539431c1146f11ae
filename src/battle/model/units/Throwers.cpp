// Units whose projectile hurts when it lands, with the damage that its thrower deals by then.
#include "battle/model/units/Makers.h"
#include "battle/model/units/PlainUnit.h"

namespace {

class Horde final : public PlainUnit {
public:
    Horde() : PlainUnit(SOLDIER_CLASS::HORDE) {}

    void Attack(const Action&) override {
        after(flightTime(distanceToTarget()), [this, target = _EnemyTarget] {
            if (isStillTarget(target)) strike(*target, Damage);
        });
    }
};

class Priest final : public PlainUnit {
public:
    Priest() : PlainUnit(SOLDIER_CLASS::PRIEST) {}

    void Attack(const Action&) override {
        after(flightTime(distanceToTarget()),
              [this, target = _EnemyTarget, drop = engine::Vec3(_EnemyTarget->GetPosition().xy())] {
                  if (isStillTarget(target)) strikeWithTalents(*target, Damage);
                  forEachAround(drop, [&](ServerSoldier& enemy) { strikeWithTalents(enemy, Damage); });
                  if (!target->isUnit()) OnLoseEnemyTarget();
              });
    }
};

// Its breath follows the dragon's eyes; the flames around it stay where they were meant to go.
class Dragon final : public PlainUnit {
public:
    Dragon() : PlainUnit(SOLDIER_CLASS::DRAGON) {}

    void Attack(const Action&) override {
        DoneAttackRound();  // the view breathes out on this command
        after(flightTime(distanceToTarget()), [this, drop = engine::Vec3(_EnemyTarget->GetPosition().xy())] {
            if (isStillTarget(_EnemyTarget)) strike(*_EnemyTarget, Damage);
            forEachAround(drop, [&](ServerSoldier& enemy) { strike(enemy, DamageArea); });
            if (_EnemyTarget && !_EnemyTarget->isUnit()) OnLoseEnemyTarget();
        });
    }
};

}  // namespace

NewUnit makeHorde() { return std::make_unique<Horde>(); }
NewUnit makePriest() { return std::make_unique<Priest>(); }
NewUnit makeDragon() { return std::make_unique<Dragon>(); }
