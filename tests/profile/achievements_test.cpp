#include <gtest/gtest.h>

#include <limits>

#include <map>

#include "engine/base/Log.h"
#include "profile/Device.h"
#include "services/ChangingSettings.h"

using SOLDIER_RACE::ELF, SOLDIER_RACE::HUMAN, SOLDIER_RACE::ORC, SOLDIER_RACE::UNDEAD;
using enum SOLDIER_CLASS;
using enum ACHIEVEMENT;

namespace {

struct Achievements : testing::Test {
    engine::log::Capture log;
    Device device;
    AchievementManagerController& achievements = device.achievements;

    // What one event moved: every achievement with its new progress.
    using Moved = std::map<ACHIEVEMENT, int>;
    template <class Event>
    Moved movedBy(Event event) {
        std::vector<AchievementData> before = achievements.PlayerAchievements();
        event();
        Moved moved;
        for (std::size_t i = 0; i < before.size(); ++i)
            if (int now = achievements.PlayerAchievements()[i].CurrentProcessCount;
                now != before[i].CurrentProcessCount)
                moved[static_cast<ACHIEVEMENT>(i)] = now;
        return moved;
    }
    Moved kill(CharacterSoldierKind killer, CharacterSoldierKind victim, bool isWall = false) {
        return movedBy([&] { achievements.ReportUnitKillEnemy(killer, victim, isWall, false); });
    }
};

const std::vector<CharacterSoldierKind> kMixed = {
    {ORC, AXE}, {ORC, BEAST}, {ORC, SPEARMAN}, {HUMAN, CAVALRY}, {HUMAN, GUNNER}};

}  // namespace

TEST_F(Achievements, CountAVictoryByWhoWonIt) {
    std::vector<UnitStatisticsInformation> units(3);
    units[0].Kind = {ORC, AXE};
    units[1].Kind = {ELF, GROVE};
    units[1].KillEnemyNumber = units[2].KillEnemyNumber = 4;
    units[1].DMGBuilding = 2.9f;
    units[2].Kind = {ORC, SPEARMAN};
    Moved expected = {{HEAD_HUNTER, 1},    {KEEP_DISTANCE, 1},     {UNSTOPPABLE, 1},    {GOOD_MORE_NICE, 1},
                      {THE_ALLIANCE_I, 1}, {SKILL_IS_NOT_LUCK, 1}, {FREEDOM_OF_BUSH, 2}};
    EXPECT_EQ(movedBy([&] { achievements.ReportCompleteBattle(1, 2, true, false, kMixed, units); }), expected);
    EXPECT_EQ(movedBy([&] { achievements.ReportCompleteBattle(1, 2, false, true, kMixed, units); }),
              (Moved{{UNSTOPPABLE, 0}}));
}

TEST_F(Achievements, CountTheFirstVictoryOfEachDay) {
    auto firstWins = [&] {
        achievements.ReportCompleteBattle(1, 1, true, true, kMixed, {});
        return achievements.GetAchievement(GOOD_MORE_NICE).ProcessCount;
    };
    EXPECT_EQ(firstWins(), 1);
    device.clock.advance(engine::TimeSpan::hours(11));
    EXPECT_EQ(firstWins(), 1);
    device.clock.advance(engine::TimeSpan::hours(2));  // past midnight
    EXPECT_EQ(firstWins(), 2);
    device.clock.advance(engine::TimeSpan::hours(7 * 24));  // the same weekday
    EXPECT_EQ(firstWins(), 3);
}

TEST_F(Achievements, CountKillsByKillerAndVictim) {
    EXPECT_EQ(kill({HUMAN, CAVALRY}, {HUMAN, GIANT}), (Moved{{GIANT_SLAYER, 1}}));
    EXPECT_EQ(kill({HUMAN, CAVALRY}, {HUMAN, LANCER}), (Moved{{WINGED_HUSSAR, 1}}));
    EXPECT_EQ(kill({UNDEAD, SKELETON}, {HUMAN, GIANT}), (Moved{{GIANT_SLAYER, 2}, {SURROUND_ENEMY, 1}}));
    EXPECT_EQ(kill({ELF, HUNTRESS}, {ORC, AXE}), (Moved{{BULLSEYES, 1}}));
    EXPECT_EQ(kill({ELF, ANGEL}, {}, true), (Moved{{BREAK_THROUGH_THE_WALL, 1}, {THE_LAST_GUARDIANS, 1}}));
    EXPECT_EQ(movedBy([&] {
                  achievements.ReportUnitAttackSuccessful({ORC, RIDER}, false, true, 30, 1);
              }),
              (Moved{{GHOST_RIDER, 30}}));
    for (int damage : {-1000, std::numeric_limits<int>::max()})
        achievements.ReportUnitAttackSuccessful({ORC, RIDER}, false, true, damage, 1);
    const Achievement rider = achievements.GetAchievement(GHOST_RIDER);
    EXPECT_EQ(rider.ProcessCount, rider.MaxRequireProcess) << "a large sum wipes nothing";
    EXPECT_EQ(movedBy([&] { achievements.ReportUnitShowSkill({UNDEAD, NECROMANCER}); }).count(NECRONOMICON), 1u);
    EXPECT_EQ(movedBy([&] {
                  achievements.ReportUnitAttackSuccessful({ORC, SHAMAN}, false, false, 0, 1);
              }).count(IMMUNE),
              1u);
}

TEST_F(Achievements, CountWhatIsOwned) {
    EXPECT_EQ(movedBy([&] {
                  device.player.UnlockCharacterCard({ORC, SHAMAN});
              }),
              (Moved{{GREAT_LORD, 1}, {FOR_THE_HORDE, 2}}));
}

TEST_F(Achievements, StopAtTheirGoalAndPayOnce) {
    for (int i = 0; i < 100; ++i) achievements.ReportCompleteBattle(1, 1, true, true, kMixed, {});
    Achievement hunter = achievements.GetAchievement(HEAD_HUNTER);
    EXPECT_EQ(hunter.ProcessCount, hunter.MaxRequireProcess);
    int waiting = achievements.GetTotalCanGetRewardAchievement();

    achievements.ClaimBonusAchievement(HEAD_HUNTER);
    achievements.UpdateAchievement(HEAD_HUNTER);
    EXPECT_EQ(device.saved().Money, hunter.GemeReward);
    EXPECT_EQ(achievements.GetTotalCanGetRewardAchievement(), waiting - 1);
    Achievement next = achievements.GetAchievement(HEAD_HUNTER);
    EXPECT_EQ(next.StarLevel, 1);
    EXPECT_EQ(next.ProcessCount, 0);
    EXPECT_GT(next.MaxRequireProcess, hunter.MaxRequireProcess);

    int gems = device.player.PlayerDataFile.Money;
    for (int star = 0; star < 3; ++star) achievements.UpdateAchievement(THE_WEALTHY);
    Achievement wealthy = achievements.GetAchievement(THE_WEALTHY);
    EXPECT_TRUE(wealthy.GotReward);
    EXPECT_EQ(wealthy.ProcessCount, gems);  // what one owns is not forgotten
    EXPECT_EQ(achievements.GetTotalCanGetRewardAchievement(), waiting - 1);
}

TEST_F(Achievements, RestInTutorialsAndReplays) {
    for (GAME_MODE mode : {GAME_MODE::TUTORIAL, GAME_MODE::REPLAY}) {
        GAME_SETTING::GAME_MODE = mode;
        EXPECT_TRUE(movedBy([&] {
                        achievements.ReportEnterBattle();
                        achievements.ReportCompleteBattle(1, 2, true, true, kMixed, {});
                        achievements.ReportUnitShowSkill({ELF, TREANT});
                        device.player.AddGems(5);
                    }).empty());
    }
}
