// When things happen that the battle waits for.
#include <gtest/gtest.h>

#include "battle/model/HostServerGameManager.h"
#include "battle/session/PlayerOrders.h"
#include "battle/session/TitanSpawnController.h"
#include "profile/PlayerData.h"
#include "tools/battle/BattleRun.h"

namespace {

// Both players only watch.
BattleOptions quietBattle() {
    BattleOptions options;
    // With a deck for the opponent two players meet; without one it would be a battle against the
    // computer.
    options.opponent = options.deck;
    options.map = MINI_MAP::VOLCANO;
    // A side without moves would play by a simple rule, so each gets one move, at 9999, long after
    // these tests are done.
    options.script = {{9999, Side::HOME, {}, {}}, {9999, Side::AWAY, {}, {}}};
    return options;
}

// Steps until the condition holds. It is asked before the first step, so nothing moves if it holds
// already; false means that the run ended first.
template <class Condition>
bool stepUntil(HeadlessBattle& run, Condition condition) {
    while (!condition())
        if (!run.step()) return false;
    return true;
}

TEST(BattlePace, ATeamFightsOnceItsCountdownIsOverAndItHasLanded) {
    HeadlessBattle run(quietBattle());
    GameManagerController& battle = run.battle();
    ASSERT_TRUE(stepUntil(run, [&] { return battle.Pace.BattleTimeManager.Running; }));
    EXPECT_NEAR(run.world().time(), 4.6, 0.1);  // the versus screen

    ASSERT_TRUE(deployArmy(battle, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, {-2, 0.5f}));
    EXPECT_FALSE(deployArmy(battle, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::LANCER, {-2, 0.5f}));  // not in his deck
    const std::string& home = battle.GetClientID();
    ASSERT_TRUE(stepUntil(run, [&] { return battle.Pace.dropIn(home, 2); }));
    double begin = run.world().time();
    const ServerTeamSoldier& team = *battle.host()->GetKingdom(home)->GetTeamSoldierFromKingdom(2);
    ASSERT_TRUE(stepUntil(run, [&] { return team.State != TEAM_STATE::DEPLOY; }));
    EXPECT_FALSE(battle.Pace.dropIn(home, 2));
    double countdown = battle.Sides.home()->design(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN).Deploy_Time;
    // What the start took beyond the countdown. With a countdown of 3 and 3.9 seconds gone by, 0.9
    // is left, which lies within 0.8 and 1.16.
    double taken = run.world().time() - begin - countdown;
    EXPECT_GE(taken, 0.5 + 0.3);               // clock, landing
    EXPECT_LE(taken, 0.5 + 0.3 + 0.2 + 0.16);  // with the slowest unit and the way to the model
}

TEST(BattlePace, TitansComeInPairsThatGrowStronger) {
    struct Titan {
        std::string clientID;
        SOLDIER_CLASS soldierClass;
        int level;
        float time;
        // Lets whole lists of titans be compared in one check, order included.
        bool operator==(const Titan&) const = default;
    };
    std::vector<Titan> titans;
    // The callback needs the run's clock, but it is handed over while the run is still being made.
    // The pointer is set right after that, and no team may be deployed earlier.
    HeadlessBattle* running = nullptr;
    HeadlessBattle run(quietBattle(), [&](double, std::uint32_t, const Command& command) {
        if (const auto* team = command.as<TeamStartDeploy>())
            titans.push_back({team->ClientID, team->Class, team->Level, std::round(running->seconds())});
    });
    running = &run;
    const TitanSpawnController& timer = *run.battle().TitanSpawner_GC;
    // Neither player deploys anything in a quiet battle, so the first four teams are two pairs of
    // titans.
    ASSERT_TRUE(stepUntil(run, [&] { return titans.size() == 4; }));
    // The recorded times are rounded to whole seconds, so the sums here match only if the timer's
    // settings are whole numbers too.
    float first = timer.TitanBeginTime, next = first + timer.ContinuousTimeSpawn;
    const std::string& home = run.battle().GetClientID();
    const SOLDIER_CLASS lava = SOLDIER_CLASS::MAGMAGON;
    EXPECT_EQ(titans,
              (std::vector<Titan>{
                  {home, lava, 0, first}, {"10", lava, 0, first}, {home, lava, 1, next}, {"10", lava, 1, next}}));
    // After the second pair the titans have grown by one step.
    EXPECT_EQ(timer.GetStackPower(), timer.TitanUpgradePercent);
}

TEST(BattleEnd, AbandoningCostsTrophiesOnceAndNothingAfterTheEnd) {
    for (bool isOver : {false, true}) {
        BattleOptions options = quietBattle();
        options.isPaid = true;
        HeadlessBattle run(options);
        ASSERT_TRUE(stepUntil(run, [&] { return run.battle().Pace.isFightOn(); }));
        run.step();
        SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
        profile.TrophyEXP = 100;
        profile.Design_Data.TrophyBonusPerBattle = 20;
        run.battle().IsCompleteBattle = isOver;
        // Pauses the world, lets its clock run on and resumes, as when the player leaves the game
        // and comes back.
        auto leaveFor = [&](double seconds) {
            run.world().setPaused(true);
            run.world().clock().advance(engine::TimeSpan::seconds(seconds));
            run.world().setPaused(false);
        };
        // Two absences of 5.9 make 11.8 together and still cost nothing: each one is measured by
        // itself.
        for (int i = 0; i < 2; ++i) leaveFor(5.9);
        EXPECT_EQ(profile.TrophyEXP, 100);
        // Six seconds are enough to count as abandoning: 100 - 20 = 80. The second time must not
        // take it down to 60, and a finished battle leaves it at 100.
        leaveFor(6);
        leaveFor(6);
        EXPECT_EQ(profile.TrophyEXP, isOver ? 100 : 80);
    }
}

}  // namespace
