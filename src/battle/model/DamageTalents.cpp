/*
 * Passes a hit through the talents of a unit as a chain: each talent gets the damage left by the
 * one before and returns its own figure. On the dealing side the result goes to the target as an
 * injury; on the taking side it comes off the unit's own hit points, and a death explosion may
 * follow. Dice, reports and the other kingdoms are reached through the unit's team, kingdom and
 * host.
 */
#include "battle/model/DamageTalents.h"

#include "battle/model/BuffEffect.h"
#include "battle/model/ServerSoldier.h"
#include "battle/model/UnitWalk.h"
#include "battle/model/units/PlainUnit.h"
#include "design/Talent.h"
#include "names/UnitClass.h"

namespace {

IModelSurroundings& surroundings(const ServerSoldier& unit) {
    return unit.GetTeamSoldier().GetKingdom().GetHost().surroundings();
}

// Talents that roll keep their chance in value(0) and their amounts from value(1) on; those that
// do not roll start their amounts at value(0).
bool isLucky(const Talent& talent, const DealDamage& hit) {
    return surroundings(hit.attacker).dice().chance(talent.value(0));
}

void reportActive(const Talent& talent, const DealDamage& hit) {
    surroundings(hit.attacker)
        .report(TalentSkillActive{TALENT_SKILL_ACTIVE_PLACE_ID::ATTACK, talent.GetTalentID(), hit.attacker.unitRef(),
                                  hit.target.ref()});
}

void reportActive(const Talent& talent, const ServerSoldier& unit) {
    surroundings(unit).report(
        TalentSkillActive{TALENT_SKILL_ACTIVE_PLACE_ID::TAKE_DAMAGE, talent.GetTalentID(), unit.unitRef(), {""}});
}

void reportHp(const ServerSoldier& unit) { surroundings(unit).report(RefreshHp{unit.unitRef(), unit.GetCurrentHP()}); }

// The percentage is in whole points: 15 percent of 200 gives 30.
int share(int whole, float percent) { return engine::roundToInt(static_cast<float>(whole) * (percent * 0.01f)); }

// A bonus counts from the unit's own damage; what earlier talents made of the hit is replaced.
int raisedDamage(const DealDamage& hit, float percent, float amount) {
    // With Damage 100, percent 20 and amount 5 this gives 125, whatever hit.damage held; a
    // fraction in the amount is dropped.
    int damage = hit.attacker.Damage;
    return damage + share(damage, percent) + static_cast<int>(amount);
}

// The talent is reported only when the unit would outlive the reduced hit: power 50 with 15
// blocked leaves 35, so a unit with 35 hit points gets no report and one with 36 does.
int block(const Talent& talent, const ServerSoldier& unit, const Hit& hit, int blocked) {
    int damage = hit.Power - blocked;
    if (unit.GetCurrentHP() > damage) reportActive(talent, unit);
    return damage;
}

// ---- one function a talent ----

int dealAdditionalDamage(const Talent& talent, const DealDamage& hit) {
    if (!isLucky(talent, hit)) return hit.damage;
    reportActive(talent, hit);
    return raisedDamage(hit, talent.value(1), talent.value(2));
}

int restoreHealth(const Talent& talent, const DealDamage& hit) {
    if (!isLucky(talent, hit)) return hit.damage;
    ServerSoldier& unit = hit.attacker;
    // The share is taken from the design's hit points, not from what the unit has left. The health
    // report comes after this, so that it carries the new figure.
    unit.AddHp(share(unit.Design_Data.Hp, talent.value(1)) + static_cast<int>(talent.value(2)));
    reportActive(talent, hit);
    reportHp(unit);
    return hit.damage;
}

int slowTarget(const Talent& talent, const DealDamage& hit) {
    if (!isLucky(talent, hit)) return hit.damage;
    BuffEffect slow;
    slow.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_SLOW;
    // Attack speed and walking speed drop by the same percentage; value(1) goes to giveDebuff
    // beside the record, not in it.
    slow.AttackSpeedBonusPercent = slow.SpeedBonusPercent = -70;
    giveDebuff(hit.attacker, hit.target, slow, talent.value(1));
    reportActive(talent, hit);
    return hit.damage;
}

int stunTarget(const Talent& talent, const DealDamage& hit) {
    if (!isLucky(talent, hit)) return hit.damage;
    BuffEffect stun;
    stun.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_STUNNING;
    giveDebuff(hit.attacker, hit.target, stun, talent.value(1));
    reportActive(talent, hit);
    return hit.damage;
}

int addDamageOnPillar(const Talent& talent, const DealDamage& hit) {
    // Units pass through unchanged. There is no roll here, so the percentage sits in value(0) and
    // the flat amount in value(1).
    if (hit.target.isUnit()) return hit.damage;
    reportActive(talent, hit);
    return raisedDamage(hit, talent.value(0), talent.value(1));
}

int sacrificeHealth(const Talent& talent, const DealDamage& hit) {
    int price = static_cast<int>(talent.value(1));
    // The last hit point is never paid.
    if (!isLucky(talent, hit) || hit.attacker.GetCurrentHP() <= price) return hit.damage;
    // With a price of 20, a unit at 20 hit points keeps them and deals the plain hit, while one at
    // 21 pays and is left with 1.
    hit.attacker.AddHp(-price);
    reportActive(talent, hit);
    reportHp(hit.attacker);
    // This bonus is added to the hit as it stands, so unlike raisedDamage it keeps what earlier
    // talents made of it.
    return hit.damage + static_cast<int>(talent.value(2));
}

int blockRangeDamage(const Talent& talent, const ServerSoldier& unit, const Hit& hit) {
    // A building's shot counts as ranged whatever class the hit names, hence the test of the
    // pillar number first.
    if (hit.Attacker.PillarID < 0 && !isRangerClass(hit.Class)) return hit.Power;
    // The blocked part is rounded down here but to the nearest in blockMeleeDamage: 40 percent of
    // 19 is 7.6, so 12 gets through here and 11 there.
    return block(talent, unit, hit, engine::floorToInt(static_cast<float>(hit.Power) * (talent.value(0) * 0.01f)));
}

int blockMeleeDamage(const Talent& talent, const ServerSoldier& unit, const Hit& hit) {
    if (!isMeleeClass(hit.Class)) return hit.Power;
    return block(talent, unit, hit, share(hit.Power, talent.value(0)));
}

void explode(const Talent& talent, ServerSoldier& unit) {
    const int damage = static_cast<int>(talent.value(0));
    auto isNear = [&](const IServerBattleObject& victim) {
        // The reach is measured to the victim's edge: its own bound range is added to the talent's
        // radius, so large buildings are caught from further away.
        return distance(victim.GetPosition(), unit.GetPosition()) <= victim.GetBoundRange() + talent.value(1);
    };
    const ServerKingdom& own = unit.GetTeamSoldier().GetKingdom();
    walkUnits(own, {}, [&](ServerSoldier& victim) {
        if (isNear(victim)) victim.Injure(unit.blow(damage, false));
    });
    for (auto& kingdom : own.GetHost().ServerKingdoms) {
        // Buildings of the exploding unit's own kingdom are spared.
        if (kingdom.get() == &own) continue;
        for (auto& pillar : kingdom->Pillars)
            if (!pillar->IBattleObjectIsDead() && isNear(*pillar)) pillar->IBattleObjectInjure(unit.blow(damage));
    }
    reportActive(talent, unit);
}

int changeTakenDamage(const Talent& talent, const ServerSoldier& unit, const Hit& hit) {
    switch (talent.GetTalentID()) {
        case TALENT_ID::BLOCK_RANGE_DAMAGE: return blockRangeDamage(talent, unit, hit);
        case TALENT_ID::BLOCK_MELEE_DAMAGE: return blockMeleeDamage(talent, unit, hit);
        default: return hit.Power;
    }
}

}  // namespace

int changeDealtDamage(const Talent& talent, const DealDamage& hit) {
    switch (talent.GetTalentID()) {
        case TALENT_ID::CHANCE_DEAL_ADDITIONAL_DAMAGE: return dealAdditionalDamage(talent, hit);
        case TALENT_ID::CHANCE_RESTORE_HP_PER_HIT: return restoreHealth(talent, hit);
        case TALENT_ID::CHANCE_SLOW: return slowTarget(talent, hit);
        case TALENT_ID::CHANCE_STUN: return stunTarget(talent, hit);
        case TALENT_ID::BONUS_DAMAGE_ON_PILLAR: return addDamageOnPillar(talent, hit);
        case TALENT_ID::SACRIFICE_HEALTH_TO_DAMAGE: return sacrificeHealth(talent, hit);
        default: return hit.damage;
    }
}

void ExecuteAtDealDamage(DealDamage hit) {
    const Ser_Soldier& design = hit.attacker.Design_Data;
    // Writing back into hit.damage is what links the chain. Healing, slowing and stunning happen
    // during this pass, before the injury lands and even if the final damage is zero.
    design.TalentExecution.forEach(design.Level,
                                   [&](const Talent& talent) { hit.damage = changeDealtDamage(talent, hit); });
    if (hit.damage > 0) hit.target.IBattleObjectInjure(hit.attacker.blow(hit.damage));
}

void ExecuteAtTakeDamage(ServerSoldier& unit, Hit hit) {
    const auto forEachTalent = [&unit](auto run) {
        unit.Design_Data.TalentExecution.forEach(unit.Design_Data.Level, run);
    };
    forEachTalent([&](const Talent& talent) { hit.Power = changeTakenDamage(talent, unit, hit); });
    // A hit that was blocked completely ends here, without touching hit points or setting off an
    // explosion.
    if (hit.Power <= 0) return;
    unit.AddHp(-hit.Power);
    // A unit without hit points takes no further injury, so explosions cannot set each other off for ever.
    if (unit.GetCurrentHP() > 0) return;
    // This second pass must follow the loss of hit points, since only then is it known that the
    // unit has none left.
    forEachTalent([&](const Talent& talent) {
        if (talent.GetTalentID() == TALENT_ID::DEATH_EXPLOSION) explode(talent, unit);
    });
}
