// Druid and shaman put a spell on whom they hit, and spread it: after every round they look for an enemy without it.
// Only units that bear the spell already are hurt.
#include "battle/model/units/Makers.h"
#include "battle/model/units/PlainUnit.h"
#include "design/DesignHelper.h"

namespace {

// Remembers one spell and supplies what both casters share. Bearers of the spell are second choice
// as targets, and the target is given up after each round, so the next search can turn to an enemy
// still without it.
class SpellCaster : public PlainUnit {
public:
    SpellCaster(SOLDIER_CLASS soldierClass, BUFF_EFFECT_TYPE spell) : PlainUnit(soldierClass), spell_(spell) {}

    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController, int layerTeam) override {
        PlainUnit::Initialize(soldierData, teamController, layerTeam);
        // Comes after the base call, so that nothing the base writes to Design_Data can replace
        // the kingdom's range; the same holds in Upgrade.
        lookBack();
    }
    void Upgrade(const Ser_Soldier& upgradeData) override {
        PlainUnit::Upgrade(upgradeData);
        lookBack();
    }
    bool isSecondChoice(const ServerSoldier& enemy) const override { return enemy.IsHaveBuff(spell_); }
    void DoneAttackRound() override {
        PlainUnit::DoneAttackRound();
        OnLoseEnemyTarget();
    }

protected:
    // The first hit on a unit deals 0 and leaves the spell; a later one deals Damage while the
    // spell lasts. A building is no ServerSoldier, so the cast yields null and it takes Damage at
    // once. The strike must precede giveDebuff, or the first hit would already hurt.
    void cast(IServerBattleObject& victim, float duration, float attackBonusPercent = 0) {
        const auto* unit = dynamic_cast<const ServerSoldier*>(&victim);
        strike(victim, unit && !unit->IsHaveBuff(spell_) ? 0 : Damage);
        BuffEffect debuff;
        debuff.Buff_Type = spell_;
        debuff.AttackBonusPercent = attackBonusPercent;
        giveDebuff(*this, victim, debuff, duration);
    }

private:
    // They search behind them as far as the kingdom's parameters say, not their own table.
    void lookBack() { Design_Data.RangeBack = DesignHelper::GetDesignOverall(1).RangeFindTroopBack; }

    BUFF_EFFECT_TYPE spell_;
};

class Druid final : public SpellCaster {
public:
    Druid() : SpellCaster(SOLDIER_CLASS::DRUID, BUFF_EFFECT_TYPE::DEBUFF_STUNNING) {}

    void Attack(const Action&) override {
        // The target is the one at the throw; if the druid has another or none by the landing,
        // nothing happens.
        after(flightTime(distanceToTarget()), [this, target = _EnemyTarget] {
            if (isStillTarget(target)) cast(*target, Design_Data.StunTime);
        });
    }
};

class Shaman final : public SpellCaster {
public:
    Shaman() : SpellCaster(SOLDIER_CLASS::SHAMAN, BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN) {}

    void Attack(const Action&) override {
        after(flightTime(distanceToTarget()),
              [this, target = _EnemyTarget, drop = engine::Vec3(_EnemyTarget->GetPosition().xy())] {
                  const auto weaken = [this](IServerBattleObject& victim) {
                      cast(victim, Design_Data.Duration, Design_Data.Attack_Buff);
                  };
                  if (isStillTarget(target)) {
                      weaken(*target);
                      if (!target->isUnit()) OnLoseEnemyTarget();
                  }
                  // Uses the place where the target stood at the throw, so the spell still spreads
                  // there when the target has moved, is lost or was let go just above.
                  forEachAround(drop, weaken);
              });
    }
};

}  // namespace

NewUnit makeDruid() { return std::make_unique<Druid>(); }
NewUnit makeShaman() { return std::make_unique<Shaman>(); }
