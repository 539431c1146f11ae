// What the player has after a battle: in his profile's file, in his history, and once.
#include <gtest/gtest.h>

#include "battle/client/IBattleScreen.h"
#include "battle/client/ShownBattle.h"
#include "design/GameDataHelper.h"

namespace {

struct ScreenSpy : IBattleScreen {
    void InitializeGUIEndBattle(bool isWin, int numberStar, const BattleBonus& bonus) override {
        told += engine::join(isWin ? "won " : "lost ", numberStar, " stars ", bonus.Trophy, '+', bonus.TrophyExtra);
        last = bonus;
    }
    void PlayEndBattleAnim() override { told += ", shown"; }
    std::string told;
    BattleBonus last;
};

class BattleEnd : public testing::Test {
protected:
    void loseAll(const std::string& loser) {
        for (int building : {1, 0}) shown.tell(COMMAND_ID::CLIENT_SET_PILLAR_DESTROYED, {loser, building});
        shown.tell(COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED, {loser, 0, "winner", 2});
    }
    SavedPlayerData onDisk() const { return GameDataHelper::LoadPlayerData().value(); }

    ScreenSpy screen;
    ShownBattle shown{&screen};
    const SavedPlayerData before = onDisk();
};

TEST_F(BattleEnd, AWinPaysOnceAndGoesIntoTheHistory) {
    PLAYER_SCENE_DATA::TROPHY_TOME_BOOK_BONUS = 5;
    loseAll("10");
    loseAll(shown.battle.GetClientID());  // to what was already in the air
    shown.world.run(4);

    EXPECT_EQ(screen.told, "won 2 stars 25+5, shown");
    const SavedPlayerData after = onDisk();
    EXPECT_EQ(after.TrophyEXP, before.TrophyEXP + 30);
    EXPECT_EQ(after.Coin, before.Coin + screen.last.Money);
    EXPECT_EQ(after.LevelXP, before.LevelXP + 50);
    EXPECT_EQ(PLAYER_SCENE_DATA::TROPHY_TOME_BOOK_BONUS, 0);

    auto history = GameDataHelper::LoadDataBattleResults();
    ASSERT_EQ(history.size(), 1u);
    EXPECT_EQ(history[0].result->HomeClientScores, 2);
    EXPECT_EQ(GameDataHelper::LoadDataStatisticById(history[0].number)->PlayerScore, 2);
}

TEST_F(BattleEnd, ABattleWithoutEnergyBringsNoCurrencies) {
    PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD = true;
    loseAll("10");
    EXPECT_EQ(onDisk().Coin, before.Coin);
    EXPECT_EQ(onDisk().TrophyEXP, before.TrophyEXP + 25);
    EXPECT_FALSE(PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD);
}

TEST_F(BattleEnd, AReplayPaysAndSavesNothing) {
    GAME_SETTING::GAME_MODE = GAME_MODE::REPLAY;
    loseAll(shown.battle.GetClientID());
    shown.world.run(4);
    EXPECT_EQ(screen.told, "lost 0 stars -25+0, shown");
    EXPECT_EQ(onDisk().TrophyEXP, before.TrophyEXP);
    EXPECT_TRUE(GameDataHelper::LoadDataBattleResults().empty());
}

}  // namespace
