// How a single unit of the host model chooses its target, strikes, dies, is pushed and carries buffs.
#include <gtest/gtest.h>

#include "battle/model/FieldGeometry.h"
#include "battle/model/ZaviVaviraGameUtil.h"
#include "design/DesignHelper.h"
#include "names/UnitClass.h"
#include "support/HostBattle.h"

using engine::Vec3;

namespace {

// The plain unit with both target types. In the table below it is the one attacker that can pick a
// flyer, since a plain unit passes flyers over.
Ser_Soldier shooter() {
    Ser_Soldier unit = plainUnit();
    unit.JobClass = SOLDIER_CLASS::GUNNER;
    unit.Target_Types = {SOLDIER_TYPE::GROUND, SOLDIER_TYPE::AIR};
    return unit;
}
Ser_Soldier flyer() {
    Ser_Soldier unit = plainUnit();
    unit.SoldierType = SOLDIER_TYPE::AIR;
    return unit;
}
// Without speed, range, sight or damage it stays where it was put and hurts nobody, so the
// distances and health in a test change through the other unit alone. Its health is still that of
// a plain unit.
Ser_Soldier statue() {
    Ser_Soldier unit = plainUnit();
    unit.Speed = unit.Range = unit.RangeFind = 0;
    unit.MinDamage = 0;
    return unit;
}

}  // namespace

TEST(Unit, ChoosesItsTarget) {
    struct Enemy {
        Ser_Soldier unit;
        float x;
    };
    struct {
        const char* what;
        Ser_Soldier unit;
        float x;
        std::vector<Enemy> enemies;
        const char* target;  // team and building of the other side; its first deployed team is 2
    } cases[] = {
        {"the nearer of two, the first of equals",
         plainUnit(),
         0,
         {{statue(), 1.5f}, {statue(), 1}, {statue(), 1}},
         "3 -1"},
        {"ahead as far as it sees", plainUnit(), -1, {{statue(), 2.1f}}, "2 -1"},
        {"nobody farther ahead, so the nearest building", plainUnit(), -1, {{statue(), 2.3f}}, "-1 1"},
        {"behind only within its back range", plainUnit(), 0, {{statue(), -0.95f}, {statue(), 1.5f}}, "3 -1"},
        {"what stands close behind", plainUnit(), 0, {{statue(), -0.85f}, {statue(), 1.5f}}, "2 -1"},
        {"a shooter takes what flies", shooter(), 0, {{statue(), 0.5f}, {flyer(), 2}, {statue(), 0.4f}}, "3 -1"},
        {"a fighter can't reach what flies", plainUnit(), 0, {{flyer(), 0.5f}, {statue(), 1}}, "3 -1"},
        {"the wall in the way comes first", plainUnit(), 2, {{statue(), 3.5f}}, "-1 1"},
        {"an enemy before the wall comes before it", plainUnit(), 2, {{statue(), 2.8f}}, "2 -1"},
    };
    for (const auto& c : cases) {
        // A new battle for each case starts the numbering of teams again. The unit under test
        // takes team 1, so the first enemy in the list is 2 and the second is 3.
        HostBattle battle;
        ServerSoldier& unit = battle.add(battle.home, c.unit, {c.x, 0.5f});
        // The enemies are put straight into the fight, and no step runs before the question is
        // asked, so the distances are exactly those of the table. Sight from x -1 reaches an enemy
        // at 2.1, which is 3.1 away, but not one at 2.3.
        for (const Enemy& enemy : c.enemies)
            battle.addTeam(battle.enemy, enemy.unit, {enemy.x, 0.5f}).SetFightState(false);
        const IServerBattleObject* target = unit.GetNearestEnemyTarget();
        ASSERT_TRUE(target) << c.what;
        // Both numbers go into one text because a target is either a unit or a building: a unit
        // gives -1 as its building, a building gives -1 as its team.
        EXPECT_EQ(engine::join(target->GetIBattleObjectTeamId(), " ", target->GetIBattleObjectPillarId()), c.target)
            << c.what;
    }
}

TEST(Unit, ClosesInOnWhatItChases) {
    HostBattle battle;
    ServerSoldier& unit = battle.add(battle.home, plainUnit(), {0, 0.5f});
    ServerSoldier& enemy = battle.add(battle.enemy, statue(), {2, 0.5f});
    // The run stops at the first step in which the unit attacks, so the clock read below is the
    // moment of arrival. It has to close a gap of 2 to 0.4 or less, thus about 1.6 of way in about
    // 1.6 s.
    ASSERT_TRUE(battle.runUntil([&] { return unit.State == SOLDIER_STATE::ATTACK; }));
    EXPECT_NEAR(battle.seconds, 1.6f, 0.12f);
    EXPECT_LE(distance(unit.GetPosition(), enemy.GetPosition()), 0.4f);
}

TEST(Unit, TakesTheRoadThroughTheGate) {
    HostBattle battle;
    Ser_Soldier runner = plainUnit();
    runner.Speed = 3;
    ServerSoldier& unit = battle.add(battle.home, runner, {-4, 2});
    bool isThroughFence = false;
    ASSERT_TRUE(battle.runUntil([&] {
        // The condition is asked again while the battle runs, so the flag gathers each position on
        // the way. A look at the final position alone would miss a unit that had cut through the
        // fence earlier. The check stands before the return so that the last position counts too.
        isThroughFence |= FieldGeometry::get().CheckSoldierIntersectWithFence(unit.GetPosition(), 0);
        return unit.State == SOLDIER_STATE::ATTACK;
    }));
    EXPECT_FALSE(isThroughFence);
    EXPECT_EQ(unit.GetEnemyTarget(), &battle.enemy.GetWallPillar());
}

// Such as a huntress, whom nothing keeps out of it.
TEST(Unit, FightsWhoStandsInTheLineOfTheFence) {
    HostBattle battle;
    ServerSoldier& unit = battle.add(battle.home, plainUnit(), {-2.85f, 0.5f});
    ServerSoldier& enemy = battle.add(battle.enemy, statue(), {-2.85f, 1.4f});
    // Both stand at the same x, 0.9 apart along the fence. The limit of 3 turns a unit that gets
    // stuck there into a failure instead of a long wait.
    ASSERT_TRUE(battle.runUntil([&] { return unit.State == SOLDIER_STATE::ATTACK; }, 3));
    EXPECT_EQ(unit.GetEnemyTarget(), &enemy);
}

// Its team as a whole would tread in the gate.
TEST(Unit, GetsRoundTheFenceToWhoStandsBesideTheGate) {
    HostBattle battle;
    // A wall in the way is chosen before a unit behind it, so it is struck with 50,000 before
    // anybody sets out. Otherwise the attacker could end at the wall and not at the enemy.
    battle.home.GetWallPillar().IBattleObjectInjure({.Power = 50'000});
    const ServerSoldier& enemy = battle.add(battle.home, statue(), {-3.07f, -1.2f});
    Ser_Soldier attacker = plainUnit();
    // The way round can take the attacker past the enemy. With a back range of 1.5 it may still
    // choose him when he is behind it.
    attacker.RangeBack = 1.5f;
    ServerTeamSoldier& team = battle.addTeam(battle.enemy, attacker, {-2.4f, 0.5f}, 2);
    team.Range = 0.55f, team.BoundRange = 0.4f;  // of four who stand beside each other
    team.SetMarchingState();
    const ServerSoldier& unit = *team.Soldiers[0];
    ASSERT_TRUE(battle.runUntil([&] { return unit.State == SOLDIER_STATE::ATTACK; }, 5));
    EXPECT_EQ(unit.GetEnemyTarget(), &enemy);
}

TEST(Unit, ReachesWhoStandsCloseBesideAFence) {
    HostBattle battle;
    battle.enemy.GetWallPillar().IBattleObjectInjure({.Power = 50'000});
    Ser_Soldier attacker = plainUnit();
    // With so short a range the unit has to come almost into contact, so it can't strike from a
    // comfortable distance to the fence.
    attacker.Range = 0.05f;
    const ServerSoldier& unit = battle.add(battle.home, attacker, {2.9f, 0.9f});
    const ServerSoldier& enemy = battle.add(battle.enemy, statue(), {3.07f, 1.4f});
    ASSERT_TRUE(battle.runUntil([&] { return unit.State == SOLDIER_STATE::ATTACK; }, 3));
    EXPECT_EQ(unit.GetEnemyTarget(), &enemy);
}

TEST(Unit, StaysDeadWhenItsTeamBeginsToFight) {
    HostBattle battle;
    ServerTeamSoldier& team = battle.addTeam(battle.home, plainUnit(), {0, 0.5f}, 2);
    const ServerSoldier &dead = *team.Soldiers[0], &alive = *team.Soldiers[1];
    team.SetMarchingState();
    // The dead unit stays in the team's list, so the change of state that follows meets it again.
    // It must pass over the dead, or they would begin to look for targets like the living one.
    team.Soldiers[0]->SetDeath();
    team.SetFightState(false);
    EXPECT_EQ(dead.State, SOLDIER_STATE::DEATH);
    EXPECT_EQ(alive.State, SOLDIER_STATE::FIND);
}

// A unit that is ready strikes 0.3 s after it has begun and rests 1 s after its round of 0.6 s.
TEST(Unit, StrikesInRoundsUntilItsTargetIsDead) {
    HostBattle battle;
    Ser_Soldier victim = statue();
    victim.Hp = 20;
    // The victim has nobody it could turn on, so what is told below comes from the attacker's
    // rounds and from the victim's losses.
    victim.Target_Types = {};
    battle.add(battle.home, plainUnit(), {0, 0.5f});
    battle.add(battle.enemy, victim, {0.3f, 0.5f});
    battle.step();
    // The clock is read after the step in which the attack was told, so the times in the diary
    // count from the start of the first round.
    const float begin = battle.seconds;
    EXPECT_EQ(battle.told({21}), "21 1 2 0 2 -1 2 0 0 0.5");

    std::string diary;
    battle.runUntil([&] {
        // Asking takes away what was told so far, so each entry holds just the news since the last
        // look. The entry is written before the end is tested, so the step that ends the fight is
        // in the diary too.
        const std::string told = battle.told({20, 24, 25, 31, 36, 37, 49});
        if (!told.empty()) diary += engine::join(engine::roundToInt((battle.seconds - begin) * 100), ": ", told, "\n");
        return told.starts_with("31");
    });
    // The first blow falls due at 0.3 s and the round ends at 0.6 s. After 1 s of rest the next
    // blow falls due at about 1.9 s, and the steps make each a little later. Two blows of 10 take
    // the 20 health to 10 and then to 0. The round is finished at 224 even though its target died
    // at 194.
    EXPECT_EQ(diary,
              "32: 25 2 2 0 10 True 1 2 -1 10 20\n"
              "62: 36 1 2 0\n"
              "194: 25 2 2 0 10 True 1 2 -1 0 20; 49 1 2 0 -1; 24 2 2 0; 37 2 2\n"
              "224: 31 1 2 0; 20 1 2 0\n");
}

TEST(Unit, GoesAfterATargetThatLeft) {
    HostBattle battle;
    battle.add(battle.home, plainUnit(), {0, 0.5f});
    ServerSoldier& enemy = battle.add(battle.enemy, statue(), {0.3f, 0.5f});
    battle.run(0.4f);
    // The enemy is moved by hand after the blow at about 0.3 s but before the round ends at about
    // 0.6 s. The next 0.3 s cover that end, and the unit must then go on with the chase, not with
    // another round.
    enemy.LocalPosition.x = 2;
    battle.told();
    battle.run(0.3f);
    EXPECT_TRUE(battle.told({20, 31, 36}).starts_with("36 1 2 0; 20 1 2 0"));
}

TEST(Unit, TurnsOnAnAttackerInRange) {
    HostBattle battle;
    ServerTeamSoldier& team = battle.addTeam(battle.home, plainUnit(), {0, 0.5f});
    ServerSoldier& unit = *team.Soldiers[0];
    ServerSoldier& near = battle.add(battle.enemy, statue(), {-0.3f, 0.5f});
    ServerSoldier& far = battle.add(battle.enemy, statue(), {1, 0.5f});
    ServerSoldier& above = battle.add(battle.enemy, flyer(), {0.2f, 0.5f});
    team.SetMarchingState();
    // One attacker is out of range and the other is near but flies, so neither is a target. They
    // must strike before the near one does: once a target is set, the check for none would say
    // nothing.
    for (ServerSoldier* enemy : {&far, &above}) unit.Injure(enemy->blow(1));
    EXPECT_EQ(unit.GetEnemyTarget(), nullptr);
    unit.Injure(near.blow(1));
    EXPECT_EQ(unit.GetEnemyTarget(), &near);
}

TEST(Unit, CarriesOneBuffOfAKind) {
    HostBattle battle;
    Ser_Soldier strong = plainUnit();
    strong.MinDamage = 45;
    ServerSoldier& unit = battle.add(battle.home, strong, {0, 0.5f});
    battle.add(battle.enemy, statue(), {0.3f, 0.5f});
    // The first blow would land at about 0.3 s, so the stun at 0.2 s breaks it off.
    battle.run(0.2f);  // in the middle of its first blow

    BuffEffect weak{.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN, .Duration = 5, .AttackBonusPercent = -30};
    BuffEffect stun{.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_STUNNING, .Duration = 1};
    battle.told();
    unit.AddBuff(weak, SOLDIER_RACE::ORC, SOLDIER_CLASS::SHAMAN, 1);
    unit.AddBuff(stun, SOLDIER_RACE::ELF, SOLDIER_CLASS::DRUID, 2);
    EXPECT_EQ(battle.told(), "28 1 2 0 2 3 19 1; 28 1 2 0 1 2 13 2");
    // 45 less 30 percent is 31.5, and the damage becomes the whole number 31.
    EXPECT_EQ(unit.Damage, 31);

    battle.run(0.5f);
    // The stun began 0.5 s ago and lasts 1 s. At 0.98 s it still holds, and at 1.04 s its end is
    // told. Had this second one renewed it, the end would come only at about 1.5 s. The weaker
    // attack lasts 5 s and is therefore still in force for the blow below, which takes 100 to 69.
    unit.AddBuff(stun, SOLDIER_RACE::ELF, SOLDIER_CLASS::DRUID, 2);  // neither renews it nor adds to it
    battle.run(0.48f);
    EXPECT_EQ(battle.told({21, 25, 28, 29}), "");
    battle.run(0.06f);
    EXPECT_EQ(battle.told({25, 29}), "29 1 2 0 1");
    battle.run(0.3f);  // the blow that was broken off begins anew
    EXPECT_EQ(battle.told({25}), "25 2 2 0 31 True 1 2 -1 69 100");
}

// ---- pushes ----

namespace {
// How far a unit that strikes the enemy wall is moved by somebody who runs into it.
float pushAtWall(SOLDIER_CLASS runnerClass) {
    HostBattle battle;
    ServerSoldier& unit = battle.add(battle.home, plainUnit(), {2, 0.5f});
    // This must be an EXPECT, since a fatal assertion needs a function that returns void.
    EXPECT_TRUE(battle.runUntil([&] { return unit.State == SOLDIER_STATE::ATTACK; }));
    const Vec3 before = unit.GetPosition();
    Ser_Soldier runner = plainUnit();
    runner.JobClass = runnerClass;
    runner.Speed = 2;
    ServerTeamSoldier& team = battle.addTeam(battle.enemy, runner, before + Vec3(0.4f, 0));
    team.Range = 0;  // does not stop before it has run into the unit
    team.SetMarchingState();
    battle.run(0.4f);
    return before.x - unit.GetPosition().x;
}
}  // namespace

TEST(Unit, IsOnlyMovedByGiantsWhileItHitsABuilding) {
    EXPECT_EQ(pushAtWall(SOLDIER_CLASS::SWORDMAN), 0);
    EXPECT_GT(pushAtWall(SOLDIER_CLASS::GIANT), 0.01f);
}

TEST(Unit, APushEndsSoonAndNeverLeadsIntoTheEnemyWall) {
    HostBattle battle;
    Ser_Soldier still = plainUnit();
    still.Target_Types = {};
    ServerTeamSoldier& team = battle.addTeam(battle.home, still, {2.2f, 0.5f});
    ServerSoldier& unit = *team.Soldiers[0];  // waits to be deployed, so that nothing else moves it
    battle.told();

    // A push of 1 per second for 0.2 s moves the unit from 2.2 to about 2.
    unit.AddImpulsePhysicForce({-1, 0});
    battle.run(1);
    EXPECT_NEAR(unit.GetPosition().x, 2, 0.01f);  // 0.2 s, a little slower with every step
    const std::string told = battle.told();
    // The texts are separated by semicolons, so one more than their number is the number of
    // commands. Ten in a run of a whole second shows that nothing more is told once the push is
    // over.
    EXPECT_EQ(std::count(told.begin(), told.end(), ';') + 1, 10);

    // This push alone would carry the unit about 1 farther, from 2 to 3. Its front edge must still
    // stay short of 2.4, where the wall is.
    unit.AddImpulsePhysicForce({5, 0});
    battle.run(1);
    EXPECT_LT(unit.GetPosition().x + unit.BoundRange, 2.4f);
}

// ---- formation ----

TEST(Formation, IsMirroredForTheOtherSide) {
    engine::Random dice;
    auto text = [&](SOLDIER_CLASS soldierClass, int size, bool isMirrored) {
        std::string all;
        for (auto p : ZaviVaviraGameUtil::GetArrangePositionForTeam(soldierClass, size, isMirrored, dice))
            all += engine::join("(", p.x, " ", p.y, ")");
        return all;
    };
    // Mirroring turns the sign of x and leaves y and the order of places alone, so a unit keeps
    // its number in the team on either side.
    EXPECT_EQ(text(SOLDIER_CLASS::AXE, 3, false), "(0.15 -0.15)(-0.15 0)(-0.15 -0.3)");
    EXPECT_EQ(text(SOLDIER_CLASS::AXE, 3, true), "(-0.15 -0.15)(0.15 0)(0.15 -0.3)");
    EXPECT_EQ(text(SOLDIER_CLASS::TREANT_MINION, 2, true), "(-0.25 -0.3)(0.25 -0.3)");
    // More places than units are allowed, but with fewer some unit would have none.
    for (auto [soldierClass, size] : {std::pair(SOLDIER_CLASS::SKELETON, 3), {SOLDIER_CLASS::SKELETON, 12}})
        EXPECT_GE(ZaviVaviraGameUtil::GetArrangePositionForTeam(soldierClass, size, false, dice).size(), size);
}

// Model and views each ask for themselves, with dice of their own.
TEST(Formation, LeavesNoTeamToChance) {
    // The seeds differ on purpose. A place that was drawn by chance would come out differently for
    // the two, and the model would fight where the views do not show it.
    engine::Random modelDice(1), viewDice(2);
    for (int i = 1; i < engine::enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i));
        if (unit.Class == SOLDIER_CLASS::NONE) continue;
        for (int level : {1, 2, 3})
            for (int branch : {0, 1}) {
                // The size of a team can depend on level and branch, so each combination is asked
                // for its own size before the two formations are compared.
                const int size =
                    DesignHelper::GetDesignSoldierData(unit.Race, unit.Class, level, 0, branch, branch).Size;
                EXPECT_EQ(ZaviVaviraGameUtil::GetArrangePositionForTeam(unit.Class, size, false, modelDice),
                          ZaviVaviraGameUtil::GetArrangePositionForTeam(unit.Class, size, false, viewDice))
                    << size << " of " << engine::enumName(unit.Class);
            }
    }
}
