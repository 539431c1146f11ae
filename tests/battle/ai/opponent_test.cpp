// How the computer plays whole battles.
#include <gtest/gtest.h>

#include "battle/ai/BotBattle.h"
#include "battle/ai/RivurazeAI_Tut.h"
#include "battle/ai/SimpleAIs.h"
#include "battle/model/FieldGeometry.h"
#include "battle/session/PlayerOrders.h"
#include "services/ChangingSettings.h"

namespace {

class WholeBattle : public testing::TestWithParam<int> {};

TEST_P(WholeBattle, BeatsAPlayerWhoOnlyWatchesButTakesItsTime) {
    BotBattle run(static_cast<std::uint64_t>(GetParam()), GAME_MODE::OFFLINE, GetParam());
    ASSERT_TRUE(run.untilFight());
    EXPECT_FLOAT_EQ(run.bot().StaminaManager.GetCurrentStamina(), 5);
    EXPECT_FLOAT_EQ(run.battle->Sides.enemy()->StaminaManager.GetCurrentStamina(), 5);

    const auto seconds = [&] { return run.battle->Pace.BattleTimeManager.BattleTime; };
    float last = -100, shortestPause = 100;
    int teams = run.bot().TeamCount;
    while (!run.battle->IsCompleteBattle && seconds() < 400) {
        run.world.step();
        EXPECT_NE(run.ai->state(), AI_STATE::RUSH_ATTACK);
        EXPECT_TRUE(run.ai->state() != AI_STATE::BEGINNING || seconds() < 10.1f);
        if (run.bot().TeamCount == teams) continue;
        teams = run.bot().TeamCount;
        const ServerTeamSoldier& team = *run.bot().TeamSoldiers.back();
        if (!run.battle->Sides.enemy()->card(team.TeamRace, team.TeamClass)) continue;  // a titan, or minions
        shortestPause = std::min(shortestPause, seconds() - last);
        last = seconds();
    }
    EXPECT_GE(shortestPause, 5.15f);
    EXPECT_TRUE(run.battle->IsCompleteBattle);
    EXPECT_FALSE(run.battle->Sides.home()->HasCastle);
    EXPECT_EQ(engine::log::failureCount(), 0);
}
INSTANTIATE_TEST_SUITE_P(PlayerLevels, WholeBattle, testing::Values(1, 6, 15));

template <class AI>
class AnyAI : public testing::Test {};
using AIs = testing::Types<RivurazeAI, RivurazeAI_P1, RivurazeAI_P2, RivurazeAI_P3, RivurazeAI_P4, BrakmoorAILevel_4>;
TYPED_TEST_SUITE(AnyAI, AIs);

TYPED_TEST(AnyAI, BeatsAPlayerWhoOnlyWatches) {
    BotBattle<TypeParam> run(3, GAME_MODE::OFFLINE, 8);
    EXPECT_TRUE(run.until([&] { return run.battle->IsCompleteBattle; }, 600));
    EXPECT_FALSE(run.battle->Sides.home()->HasCastle);
    EXPECT_EQ(engine::log::failureCount(), 0);
}

TEST(OpponentActions, ArePaidTwiceAsFarAsTheStaminaGoes) {
    const CharacterSoldierKind axe{SOLDIER_RACE::ORC, SOLDIER_CLASS::AXE};
    struct {
        float before, after;  // in cards
        bool isDone;
    } const cases[] = {{2.5f, 0.5f, true}, {1.5f, 0.5f, true}, {0.5f, 0.5f, false}};
    BotBattle run;
    ASSERT_TRUE(run.untilFight());
    const auto cost = static_cast<float>(run.manager->GetSoldierDesign(axe, 1).Cost);
    for (const auto& c : cases) {
        run.bot().StaminaManager.SetCurrentStamina(c.before * cost);
        const int teams = run.bot().TeamCount;
        EXPECT_EQ(run.manager->DeployArmy(axe, {1, 0.4f}), c.isDone);
        EXPECT_FLOAT_EQ(run.bot().StaminaManager.GetCurrentStamina(), c.after * cost);
        EXPECT_EQ(run.bot().TeamCount, teams + c.isDone);
    }
}

TEST(OpponentActions, SaveForAnUpgradeThatIsNear) {
    BotBattle run;
    ASSERT_TRUE(run.untilFight());
    run.bot().UpgradeManager.SetCooldownUpgrade(1);
    const int archers = run.bot().TeamCount;
    EXPECT_TRUE(run.until([&] { return run.bot().Level == 2; }, 20));
    EXPECT_LE(run.bot().TeamCount, archers + 2);
    EXPECT_TRUE(run.until([&] { return run.bot().TeamCount > archers + 2; }, 20));
}

// Neither side is ahead and no upgrade is due: it must not go on saving for one.
TEST(OpponentActions, GoOnAfterAnUpgradeBetweenEqualSides) {
    BotBattle run;
    ASSERT_TRUE(run.untilFight());
    run.ai->setState(AI_STATE::WAIT_UPGRADE);
    run.bot().StaminaManager.SetCurrentStamina(8);
    run.player().StaminaManager.SetCurrentStamina(8);
    EXPECT_TRUE(run.until([&] { return run.bot().TeamCount > 2; }, 1));
}

struct Listener : RivurazeAI {
    void OnPlayerDeplayUnit(const CharacterSoldierKind& kind) override { heard = kind.SoldierClass; }
    SOLDIER_CLASS heard = SOLDIER_CLASS::NONE;
};

TEST(Opponent, HearsWhatThePlayerDeploys) {
    BotBattle<Listener> run;
    ASSERT_TRUE(run.untilFight());
    EXPECT_FALSE(deployArmy(*run.battle, SOLDIER_RACE::ELF, SOLDIER_CLASS::ANGEL, {-1, 0.5f}));  // no card of his
    EXPECT_EQ(run.ai->heard, SOLDIER_CLASS::NONE);
    EXPECT_TRUE(deployArmy(*run.battle, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, {-1, 0.5f}));
    EXPECT_EQ(run.ai->heard, SOLDIER_CLASS::SWORDMAN);
}

TEST(Opponent, IsAboutAsFarAsThePlayer) {
    for (int trophies : {0, 1000}) {
        BotBattle run;
        PlayerData::Instance->PlayerDataFile.TrophyEXP = trophies;
        ASSERT_TRUE(run.untilFight());
        const auto& range = GAME_SETTING::BOT_TROPHIES_RANGE.get();
        EXPECT_GE(run.battle->Sides.enemy()->TrophyScore, std::max(trophies + range.least, 0));
        EXPECT_LE(run.battle->Sides.enemy()->TrophyScore, trophies + range.most);
    }
}

class Lessons : public IBattleTutorial {
public:
    bool IsPauseUnitFightAfterDeploy() const override { return false; }
    bool IsPauseUnitUpdateForWaitingForUpgrade() const override { return false; }
    bool IsPauseUnitMarchingAfterDeploy() const override { return false; }
    bool IsInTutDeploySwordman() const override { return false; }
    bool IsInCompleteStep() const override { return isComplete; }
    void ShowNextTutStep() override {}
    void onTeamLanded() override {}
    bool isComplete = false;
};

TEST(TutorialOpponent, DeploysOnceWhenAskedAndOnItsOwnAfterTheLessons) {
    Lessons lessons;
    BotBattle<RivurazeAI_Tut> run(1, GAME_MODE::TUTORIAL);
    run.battle->Tutorial_GC = &lessons;
    EXPECT_EQ(run.world.find("FFAI"), &run.ai->object());  // where the tutorial looks for it
    ASSERT_TRUE(run.untilFight());
    const auto lastPlace = [&] { return run.bot().TeamSoldiers.back()->Position.xy(); };
    const int archers = run.bot().TeamCount;
    const auto& places = FieldGeometry::get().TutorialBot;

    run.ai->SpawnTutorialUnit();
    ASSERT_EQ(run.bot().TeamCount, archers + 1);
    EXPECT_EQ(run.bot().TeamSoldiers.back()->TeamClass, SOLDIER_CLASS::SWORDMAN);
    EXPECT_EQ(lastPlace(), places[0]);
    run.play(20);
    EXPECT_EQ(run.bot().TeamCount, archers + 1);

    lessons.isComplete = true;
    ASSERT_TRUE(run.until([&] { return run.bot().TeamCount == archers + 2; }, 12.1f));
    EXPECT_EQ(lastPlace(), places[1]);
    run.play(7.9f);
    EXPECT_EQ(run.bot().TeamCount, archers + 2);
    EXPECT_TRUE(run.until([&] { return run.bot().TeamCount == archers + 3; }, 4.2f));
}

}  // namespace
