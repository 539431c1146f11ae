// What talents do to the hits of a unit.
#include <gtest/gtest.h>

#include "battle/model/DamageTalents.h"
#include "design/DesignHelper.h"
#include "design/Talent.h"
#include "support/HostBattle.h"

using engine::enumName;
using enum TALENT_ID;
using Values = std::vector<std::string_view>;

TEST(Talents, ChangeTheHitsOfAUnit) {
    // Side, team and unit of the attacker, then side, team, unit and building of the target. -1
    // fills what does not apply: a unit has no building number, a castle no team or unit.
    const char* unit = "1 2 0 2 2 0 -1";  // the attacker and whom it hits
    const char* castle = "1 2 0 2 -1 -1 0";
    struct {
        TALENT_ID id;
        Values values;
        bool atCastle;
        int damage;        // of a hit of 30, by a unit that strikes for 40 and has 50 of 100 hit points
        std::string told;  // before or after the talent's own command
        std::string then;
    } cases[] = {
        {CHANCE_DEAL_ADDITIONAL_DAMAGE, {"100", "25", "5"}, false, 55, "", ""},
        {CHANCE_RESTORE_HP_PER_HIT, {"100", "10", "5"}, false, 30, "", "; 52 1 2 0 65"},
        {CHANCE_SLOW, {"100", "2"}, false, 30, "28 2 2 0 3 1 2 1; ", ""},
        {CHANCE_STUN, {"100", "2"}, false, 30, "28 2 2 0 1 1 2 1; ", ""},
        {CHANCE_STUN, {"100", "2"}, true, 30, "", ""},
        {BONUS_DAMAGE_ON_PILLAR, {"50", "1"}, true, 61, "", ""},
        {SACRIFICE_HEALTH_TO_DAMAGE, {"100", "10", "20"}, false, 50, "", "; 52 1 2 0 40"},
    };
    // Two of the expected results can be reckoned from the unit's own strike of 40: 40 x 1.25 + 5
    // = 55 and 40 x 1.5 + 1 = 61.
    Ser_Soldier design = plainUnit();
    design.MinDamage = 40;
    for (const auto& c : cases) {
        // Each case gets a new battle, so that no stun, slowness or lost hit point carries over.
        HostBattle battle;
        ServerSoldier& attacker = battle.add(battle.home, design, {0, 0.5f});
        ServerSoldier& enemy = battle.add(battle.enemy, design, {1, 0.5f});
        // At 50 of 100 both directions show: healing ends at 50 + 10 + 5 = 65, the sacrifice at 50
        // - 10 = 40.
        attacker.SetCurrentHp(50);
        battle.told();
        // A building and a unit share only a base type, so one side needs the cast for the two to
        // meet in one expression.
        IServerBattleObject& target =
            c.atCastle ? static_cast<IServerBattleObject&>(battle.enemy.GetMainPillar()) : enemy;
        EXPECT_EQ(changeDealtDamage(Talent(c.id, c.values), {30, attacker, target}), c.damage) << enumName(c.id);
        EXPECT_EQ(battle.told(), engine::join(c.told, "51 ATTACK ", c.id, " ", c.atCastle ? castle : unit, c.then));
    }

    HostBattle battle;
    ServerSoldier& attacker = battle.add(battle.home, design, {0, 0.5f});
    ServerSoldier& enemy = battle.add(battle.enemy, design, {1, 0.5f});
    battle.told();
    // Three talents that do not apply: the hit stays at 30 and not even command 51 is told. The
    // last one would cost all 100 hit points the attacker has.
    const DealDamage hit{30, attacker, enemy};
    EXPECT_EQ(changeDealtDamage(Talent(CHANCE_STUN, Values{"0", "2"}), hit), 30) << "no luck";
    EXPECT_EQ(changeDealtDamage(Talent(BONUS_DAMAGE_ON_PILLAR, Values{"50", "1"}), hit), 30) << "no building";
    EXPECT_EQ(changeDealtDamage(Talent(SACRIFICE_HEALTH_TO_DAMAGE, Values{"100", "100", "9"}), hit), 30) << "too dear";
    EXPECT_EQ(battle.told(), "");
}

// A level-3 cavalry blocks 30 % of what comes from afar.
TEST(Talents, BlockHitsFromTheLevelOnThatHasThem) {
    // A hit counts as coming from afar by the class of the attacker or by a building number other
    // than -1. 15 less 30 % is 10.5, and the unit loses 11; at level 2 it loses all 15.
    struct {
        int level;
        SOLDIER_CLASS attacker;
        int pillarID, lost;
    } cases[] = {
        {3, SOLDIER_CLASS::GUNNER, -1, 11},
        {3, SOLDIER_CLASS::NONE, 1, 11},  // an archer on the wall
        {3, SOLDIER_CLASS::SWORDMAN, -1, 15},
        {2, SOLDIER_CLASS::GUNNER, -1, 15},
    };
    for (const auto& c : cases) {
        HostBattle battle;
        ServerSoldier& unit = battle.add(
            battle.home, DesignHelper::GetDesignSoldierData(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::CAVALRY, c.level), {});
        const int hp = unit.GetCurrentHP();
        unit.Injure({.Power = 15, .Class = c.attacker, .Attacker = {.PillarID = c.pillarID}});
        EXPECT_EQ(hp - unit.GetCurrentHP(), c.lost) << c.level << enumName(c.attacker) << c.pillarID;
    }
}

// Two balloons that would tear each other apart go off once each.
TEST(Talents, ExplodeOnceAfterTheLastHitPoint) {
    HostBattle battle;
    Ser_Soldier design = DesignHelper::GetDesignSoldierData(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::BALLOON, 3, 0, 0, 1);
    ServerSoldier& balloon = battle.add(battle.home, design, {0, 0.5f});
    ServerSoldier& enemy = battle.add(battle.enemy, design, {0.3f, 0.5f});
    ServerSoldier& far = battle.add(battle.enemy, design, {1, 0.5f});
    balloon.SetCurrentHp(20);
    enemy.SetCurrentHp(100);
    battle.told();
    // A hit that leaves the unit alive does not set it off.
    enemy.Injure({.Power = 0});
    EXPECT_EQ(battle.told({51}), "");
    balloon.Injure({.Power = 50});
    // The balloon's blast kills the enemy, whose own blast is told first because it happens before
    // the balloon's is finished. That second blast finds the balloon already dead and does not set
    // it off again.
    EXPECT_EQ(battle.told({51}),
              "51 TAKE_DAMAGE DEATH_EXPLOSION 2 2 0  -1 -1 -1; "
              "51 TAKE_DAMAGE DEATH_EXPLOSION 1 2 0  -1 -1 -1");
    EXPECT_EQ(far.GetCurrentHP(), design.Hp);

    const ServerPillar &own = battle.home.GetWallPillar(), &their = battle.enemy.GetWallPillar();
    // One balloon dies at the enemy's wall and one at its own: only the enemy's wall is hurt.
    battle.add(battle.home, design, their.Position).Injure({.Power = 1'000'000});
    battle.add(battle.home, design, own.Position).Injure({.Power = 1'000'000});
    EXPECT_LT(their.GetCurrentHp(), their.MaxHp);
    EXPECT_EQ(own.GetCurrentHp(), own.MaxHp);
}
