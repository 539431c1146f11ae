// Teams, buildings, cannon, stamina, upgrades and the end of a battle, seen in what the host model tells.
#include <gtest/gtest.h>

#include "battle/model/StaminaObject.h"
#include "battle/model/UnitWalk.h"
#include "engine/base/Json.h"
#include "support/HostBattle.h"

using engine::Vec3;

namespace {
// Sends a blow straight into the target, signed by unit 0 of team 2 of the given side. That unit
// need not stand in the battle; its address comes back as the "1 2 0" in the expected commands.
void hit(IServerBattleObject& target, int power, const std::string& attacker) {
    target.IBattleObjectInjure({power, true, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::AXE, {attacker, 2, 0}});
}
}  // namespace

// ---- decisions of the players ----

TEST(Host, DeploysATeamAndLetsItMarchOnce) {
    HostBattle battle;
    // told() hands over what was told since its last call and forgets it, so each answer starts
    // where the one before it stopped.
    auto order = [&](const Command& command) {
        battle.host.ExcuteCommand(command);
        return battle.told();
    };
    // The client's own number -7 is echoed, followed by the 2 that the host gives the team. Later
    // orders name the team by this 2.
    EXPECT_EQ(order(SpawnArmy{"1", -7, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, 1, {-1.5f, 0.5f}}),
              "42 1 -7 2 1 2 1 -1.5 0.5 0");
    ServerTeamSoldier& team = *battle.home.TeamSoldiers.back();
    const int size = static_cast<int>(team.Soldiers.size());
    EXPECT_GT(size, 1);
    // The team holds its place until its DeployComplete arrives.
    battle.run(0.5f);
    EXPECT_EQ(team.Position, Vec3(-1.5f, 0.5f));

    order(DeployComplete{{"1", 2}});
    battle.run(0.5f);
    EXPECT_GT(team.Position.x, -1.5f);
    // A word that comes after a death must wake nobody.
    team.Soldiers[0]->SetDeath();
    order(DeployComplete{{"1", 2}});
    EXPECT_EQ(team.Soldiers[0]->State, SOLDIER_STATE::DEATH);

    // Swordmen are not made for elves and there is no side "3". Both orders are dropped without an
    // answer and without a new team.
    const std::size_t teams = battle.home.TeamSoldiers.size();
    EXPECT_EQ(order(SpawnArmy{"1", -8, SOLDIER_RACE::ELF, SOLDIER_CLASS::SWORDMAN}), "");
    EXPECT_EQ(order(SpawnArmy{"3", -8, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN}), "");
    EXPECT_EQ(battle.home.TeamSoldiers.size(), teams);
}

TEST(Host, BeginsWhenBothAreReady) {
    HostBattle battle;
    // One ready player starts nothing. Once the other follows, the names come in the order of the
    // sides, not of arrival, with spaces turned into "|", even the last one of "Gooze ".
    battle.host.ExcuteCommand(Ready{"2", "Gooze "});
    EXPECT_EQ(battle.told(), "");
    battle.host.ExcuteCommand(Ready{"1", "Anna B"});
    EXPECT_EQ(battle.told(), "12 Anna|B Gooze|");
    battle.run(3);
    EXPECT_EQ(battle.home.StaminaManager.GetCurrentStamina(), 5);
    // This sets one side going: its two archer teams and its cannon start to look for targets and
    // its stamina begins to grow. Side "2" has not sent it and stays at 5.
    battle.host.ExcuteCommand(ReadyToFight{"1"});
    EXPECT_EQ(battle.told(), "20 1 0 0; 20 1 1 0; 46 1; 13 1");
    battle.run(2);
    EXPECT_NEAR(battle.home.StaminaManager.GetCurrentStamina(), 5.85f, 0.001f);
    EXPECT_EQ(battle.enemy.StaminaManager.GetCurrentStamina(), 5);
}

TEST(Host, AnUpgradeKeepsTheShareOfHitPoints) {
    HostBattle battle;
    // The upgrade leaves the titan's 12345 hit points as they are, while the human giant beside it
    // is rescaled.
    Ser_Soldier titan = plainUnit();
    titan.Race = SOLDIER_RACE::TITAN;
    titan.JobClass = SOLDIER_CLASS::LEAFAGON;
    titan.Hp = 12345;
    ServerSoldier& giant = *battle.addTeam(battle.home, titan, {}).Soldiers[0];
    ServerSoldier& unit = *battle.home.AddNewArmy(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT, 1, {})->Soldiers[0];
    const int before = unit.Design_Data.Hp;
    unit.SetCurrentHp(before / 2);
    // Half of the castle's 5600, so after the upgrade it must hold half of 7000, which is 3500.
    hit(battle.home.GetMainPillar(), 2800, "2");
    battle.told();

    battle.host.ExcuteCommand(KingdomUpgrade{"1"});
    EXPECT_EQ(battle.told(), "10 1 2");
    EXPECT_EQ(battle.home.GetMainPillar().GetCurrentHp(), 3500);
    EXPECT_EQ(battle.home.GetMainPillar().MaxHp, 7000);
    EXPECT_GT(unit.Design_Data.Hp, before);
    // Both halves are cut to whole numbers, so the result may be off by one.
    EXPECT_NEAR(unit.GetCurrentHP(), unit.Design_Data.Hp / 2, 1);
    EXPECT_EQ(giant.GetCurrentHP(), 12345);

    // Level 2 and three more orders would make 5, but the kingdom stops at 3.
    for (int i = 0; i < 3; ++i) battle.host.ExcuteCommand(KingdomUpgrade{"1"});
    EXPECT_EQ(battle.home.Level, 3);
}

// ---- buildings and the end ----

TEST(Host, TheFallOfACastleEndsTheBattle) {
    HostBattle battle;
    // The wall has 4200, so 5000 leaves it at -800, not at zero. Its two archer teams go down with
    // it, told by the commands 24 and 37. The battle goes on until the castle falls too.
    hit(battle.enemy.GetWallPillar(), 5000, "1");
    EXPECT_EQ(battle.told(),
              "50 1 2 0 5000; 19 2 1 5000 True 1 21 -800 4200; 15 2 1; 24 2 0 0; 37 2 0; 24 2 1 0; 37 2 1");
    hit(battle.enemy.GetWallPillar(), 1, "1");
    EXPECT_EQ(battle.told(), "");
    EXPECT_FALSE(battle.host.IsCompleteBattle);

    hit(battle.enemy.GetMainPillar(), 5600, "1");
    EXPECT_EQ(battle.told({15, 16}), "15 2 0; 16 2 0 1 2");
    EXPECT_TRUE(battle.host.IsCompleteBattle);
    // The ended battle stands still: even with a fresh unit on the field, a second of running
    // tells nothing.
    battle.add(battle.home, plainUnit(), {});
    battle.told();
    battle.run(1);
    EXPECT_EQ(battle.told(), "");
}

// ---- cannon ----

TEST(Cannon, FiresInRoundsAtWhatStandsTogether) {
    HostBattle battle;
    Ser_Soldier crowd = plainUnit();
    // The crowd can neither walk nor reach nor see, so what is told comes from the cannon.
    crowd.Speed = crowd.Range = crowd.RangeFind = 0;
    crowd.Hp = 1000;
    battle.addTeam(battle.enemy, crowd, {-4, 0.6f}, 7).SetFightState(false);
    battle.home.Cannon->SetCannonFind();
    battle.step();
    EXPECT_EQ(battle.told({46, 47}), "46 1; 47 1 2 2 6");

    const float begin = battle.seconds;
    std::string times;
    for (int ball = 0; ball < 2; ++ball) {
        std::string told;
        // Asking empties the list, so the text has to be kept by the same check that finds it.
        ASSERT_TRUE(battle.runUntil([&] { return !(told = battle.told({25})).empty(); }));
        // Commands are parted by ";", so there is one more of them than separators. A ball hurts
        // five of the seven units.
        EXPECT_EQ(std::count(told.begin(), told.end(), ';') + 1, 5);
        EXPECT_TRUE(told.starts_with("25 2 2 0 70 False 0 0 0 ")) << told;
        times += engine::join(engine::roundToInt((battle.seconds - begin) * 10), " ");
    }
    EXPECT_EQ(times, "15 40 ");  // 1.1 s to the first shot, 0.4 s of flight, a round of 2.5 s
}

// ---- teams ----

TEST(Team, ReachesAsFarAsItIsWide) {
    HostBattle battle;
    Ser_Soldier unit = plainUnit();
    unit.BoundRange = 0.15f;
    Ser_TeamController record{.ClientID = "1", .Soldiers = {unit, unit, unit}};
    for (float x : {0.0f, 0.3f}) {
        // The three units share one offset. RangeFind grows by it, to 3.3 for 0.3, while Range is
        // 1.35 with all of them at 0 and 0.65 at 0.3.
        for (Ser_Soldier& soldier : record.Soldiers) soldier.PositionX = x;
        const ServerTeamSoldier& team = *battle.home.AddNewArmy(record);
        EXPECT_FLOAT_EQ(team.Range, x == 0 ? 1.35f : 0.65f);
        EXPECT_FLOAT_EQ(team.RangeFind, x + 3);
    }
}

TEST(Team, MarchesToTheNearestEnemyAndSplitsUp) {
    HostBattle battle;
    ServerTeamSoldier& team = battle.addTeam(battle.home, plainUnit(), {-1, 0.5f}, 2);
    battle.add(battle.enemy, {[] {
                   Ser_Soldier statue = plainUnit();
                   statue.Speed = statue.RangeFind = 0;
                   return statue;
               }()},
               {1.5f, 0.5f});
    battle.told();
    team.SetMarchingState();
    ASSERT_TRUE(battle.runUntil([&] { return team.State == TEAM_STATE::FIGHTING; }));
    // The team names its goal once, the place and address of unit 0 of enemy team 2, and then
    // splits up. Command 20 is asked for as well and must not show up.
    EXPECT_EQ(battle.told({20, 38, 40}), "40 1 2 1.5 0.5 2 2 0 -1; 38 1 2");
    // From -1 it has walked 1.1 and stops about 1.4 short of the enemy at 1.5.
    EXPECT_NEAR(team.Position.x, 0.1f, 0.03f);
}

TEST(Team, KindsThatNeverMarchLookForEnemiesAtOnce) {
    HostBattle battle;
    Ser_Soldier unit = plainUnit();
    unit.Race = SOLDIER_RACE::ELF;
    unit.JobClass = SOLDIER_CLASS::TREANT;
    ServerTeamSoldier& team = battle.addTeam(battle.home, unit, {}, 2);
    team.SetMarchingState();
    EXPECT_EQ(battle.told(), "20 1 2 0; 20 1 2 1");
}

// ---- stamina and upgrades ----

TEST(Stamina, GrowsToItsMaximumAndIsSpentWhole) {
    StaminaObject stamina("1", {.StaminaRegenerate = 2, .StaminaOneRound = 1, .MaxStamina = 10});
    // Time before StartRunning does not count. Afterwards a round of 1 takes 2 seconds, so half a
    // second brings 0.25.
    stamina.UpdateStamina(1);
    EXPECT_EQ(stamina.GetCurrentStamina(), 5);
    stamina.StartRunning();
    stamina.UpdateStamina(0.5f);
    EXPECT_EQ(stamina.GetCurrentStamina(), 5.25f);
    // A price above what is there is refused and takes nothing, so the 5 after it can still be
    // paid out of 5.25.
    EXPECT_FALSE(stamina.SpendStamina(6));
    EXPECT_TRUE(stamina.SpendStamina(5));
    EXPECT_EQ(stamina.GetCurrentStamina(), 0.25f);
    // 100 seconds would bring 50; the maximum cuts it to 10.
    stamina.UpdateStamina(100);
    EXPECT_EQ(stamina.GetCurrentStamina(), 10);
    stamina.RefreshStamina(4, 0);
    EXPECT_FLOAT_EQ(stamina.GetCurrentStamina(), 4.15f);
}

TEST(Upgrade, AWaitThatIsOverCountsForTheNext) {
    UpgradeObject upgrade("1", {.TimeToNextUpgrade = 10, .CostToNextUpgrade = 5});
    upgrade.StartRunning();
    // 9 would pay the price of 5, but the wait of 10 seconds has not begun to pass.
    EXPECT_FALSE(upgrade.ReadyToUpgrade(9));
    upgrade.UpdateUpgradeObject(15);
    EXPECT_TRUE(upgrade.ReadyToUpgrade(5));
    EXPECT_FALSE(upgrade.ReadyToUpgrade(4.9f));
    // 15 seconds have passed of a wait of 10. The 5 left over come off the next wait: 30 - 5 = 25.
    upgrade.AssignValues({.TimeToNextUpgrade = 30, .CostToNextUpgrade = 8});
    EXPECT_EQ(upgrade.CooldownUpgrade, 25);
}

TEST(Kingdom, TellsOnceWhenTheNextLevelIsAllowed) {
    HostBattle battle;
    battle.home.UpgradeManager.StartRunning();
    battle.run(61);
    EXPECT_EQ(battle.told(), "11 1 True");
    // The upgrade starts a new wait, so the permission is taken back within the next second.
    battle.host.ExcuteCommand(KingdomUpgrade{"1"});
    battle.run(1);
    EXPECT_EQ(battle.told(), "10 1 2; 11 1 False");
}

// ---- snapshot ----

TEST(Snapshot, LeavesThePlacesOfTheDeadEmpty) {
    HostBattle battle;
    // Places are sent in whole hundredths: -545.6 is cut to -545, and 40000 is held at 32767, the
    // most that 16 bits with a sign can carry.
    ServerTeamSoldier& team = battle.addTeam(battle.home, plainUnit(), {-5.456f, 400}, 2);
    // A team with nobody left alive becomes null as a whole. In the team above, the dead unit 0
    // leaves a null, so unit 1 keeps its place in the list.
    battle.add(battle.home, plainUnit(), {}).SetDeath();
    team.Soldiers[0]->SetDeath();
    const std::string text = engine::json::toText(battle.host.GetHostNetworkData().Kingdoms[0].TeamSoldiers);
    EXPECT_TRUE(text.ends_with(
        R"(,{"TeamID":2,"State":0,"DeployingTime":0,"PositionX":-545,"PositionY":32767,"PositionZ":0,"soldiers":[null,)"
        R"({"SoldierID":1,"State":1,"CurrentHP":100,"PositionX":-545,"PositionY":32767,"PositionZ":0,)"
        R"("DirectionX":0,"DirectionY":0,"DirectionZ":0,"FrameToAttack":100,"EnemyTargetClientID":"",)"
        R"("EnemyTargetPillarID":-1,"EnemyTargetTeamID":-1,"EnemyTargetSoldierID":-1}]},null])"))
        << text;
}
