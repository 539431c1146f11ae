// What the player has after a battle: in his profile's file, in his history, and once.
#include <gtest/gtest.h>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/IBattleScreen.h"
#include "battle/client/ShownBattle.h"
#include "profile/GameDataHelper.h"
#include "services/AudioController.h"

namespace {

// Writes down what the end of the battle asks of the screen. The text is only added to, so a
// result told twice, or an animation played before the result, shows up when the whole string is
// compared.
struct ScreenSpy : IBattleScreen {
    void InitializeGUIEndBattle(bool isWin, int numberStar, const BattleBonus& bonus) override {
        told += engine::join(isWin ? "won " : "lost ", numberStar, " stars ", bonus.Trophy, '+', bonus.TrophyExtra);
        last = bonus;
    }
    void PlayEndBattleAnim() override { told += ", shown"; }
    void PlayGettingStarEffect(bool, bool) override { ++starsOnTheirWay; }
    void ShowWarningTitanAppearance() override { isWarning = true; }
    void StopWarningTitanAppearance(bool) override { isWarning = false; }
    std::string told;
    BattleBonus last;
    int starsOnTheirWay = 0;
    bool isWarning = false;  // of titans
};

class BattleEnd : public testing::Test {
protected:
    // Building 1 is reported twice, yet a win is expected to send just two stars on their way. The
    // loser ends with 0 stars and the winner with 2.
    void loseAll(const std::string& loser) {
        for (int building : {1, 1, 7, 0}) shown.tell(PillarDestroyed{{loser, building}});
        shown.tell(BattleOver{loser, 0, "winner", 2});
    }
    // Flushes first, so that the file holds what the profile has in memory.
    SavedPlayerData onDisk() const {
        PlayerData::Instance->flush();
        return GameDataHelper::LoadPlayerData().value();
    }

    // The order counts: shown takes the address of screen, and before reads the profile that shown
    // has loaded.
    ScreenSpy screen;
    ShownBattle shown{&screen};
    const SavedPlayerData before = onDisk();
};

TEST_F(BattleEnd, AWinPaysOnceAndGoesIntoTheHistory) {
    // Comes on top of the 25 trophies of the win: 25 + 5 = 30 in the profile, and the bonus is
    // used up afterwards.
    PLAYER_SCENE_DATA::TROPHY_TOME_BOOK_BONUS = 5;
    loseAll("10");
    loseAll(shown.battle.GetClientID());  // to what was already in the air
    shown.world.run(4);

    EXPECT_EQ(screen.told, "won 2 stars 25+5, shown");
    EXPECT_EQ(screen.starsOnTheirWay, 2);
    const SavedPlayerData after = onDisk();
    EXPECT_EQ(after.TrophyEXP, before.TrophyEXP + 30);
    EXPECT_EQ(after.Coin, before.Coin + screen.last.Money);
    EXPECT_EQ(after.LevelXP, before.LevelXP + 50);
    EXPECT_EQ(PLAYER_SCENE_DATA::TROPHY_TOME_BOOK_BONUS, 0);

    // One entry, though BattleOver came twice; the own side keeps its 2 stars and the other stays
    // at 0. The entry's number leads to the statistics of the same battle.
    auto history = GameDataHelper::LoadDataBattleResults();
    ASSERT_EQ(history.size(), 1u);
    EXPECT_EQ(history[0].result->HomeClientScores, 2);
    EXPECT_EQ(history[0].result->ClientScores, 0) << "what falls afterwards counts for nobody";
    EXPECT_EQ(history[0].result->HomeName, "Player " + shown.battle.GetClientID());
    EXPECT_EQ(history[0].result->ClientName, "Player 10");
    EXPECT_EQ(history[0].result->ClientAnnounce, "I am 10");
    EXPECT_EQ(GameDataHelper::LoadDataStatisticById(history[0].number)->PlayerScore, 2);
}

// The host had the card, or a ship has just burst.
TEST_F(BattleEnd, NobodyDropsInAfterIt) {
    ClientKingdom& home = *shown.views().HomeKingdom();
    // Counted before the end, so neither the end itself nor the late team may change the size of
    // the army.
    const std::size_t before = home.Army.size();
    loseAll("10");
    shown.tell(TeamStartDeploy{home.ClientID(), 0, 7, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT, 1, {-1, 0}});
    EXPECT_EQ(home.Army.size(), before);
}

TEST_F(BattleEnd, LetsTheWinnersCheerAndNothingHangInTheAir) {
    auto add = [&](ClientKingdom& side) -> ClientTeamSoldier& {
        return side.AddNewTeam(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, 1, {0, 0});
    };
    ClientKingdom &home = *shown.views().HomeKingdom(), &enemy = *shown.views().EnemyKingdom();
    const ClientTeamSoldier &winners = add(home), &losers = add(enemy);
    ClientTeamSoldier& late = add(enemy);
    shown.battle.Pace.BattleTimeManager.BattleTime = 148;
    shown.world.step();
    EXPECT_TRUE(screen.isWarning);
    // Set after the last frame, so the team is still being deployed when the end comes; it is then
    // expected far above the field.
    late.State = TEAM_STATE::DEPLOY;
    loseAll("10");
    EXPECT_TRUE(winners.Soldiers[0]->CheckIsPlayingAnimation("anim_victory"));
    EXPECT_FALSE(losers.Soldiers[0]->CheckIsPlayingAnimation("anim_victory"));
    EXPECT_GT(late.object().position().y, 500);
    EXPECT_FALSE(screen.isWarning);
}

TEST_F(BattleEnd, KeepsWhatEachKindHasDone) {
    const std::string& home = shown.battle.GetClientID();
    const CharacterSoldierKind& card = shown.battle.Sides.home()->Deck[1];
    const int cost = shown.battle.Sides.home()->design(card.SoldierRace, card.SoldierClass, 1).Cost;
    // Two teams of the same card are added up under one kind: 2 deployed, twice the cost, one kill
    // from team 8 and 30 damage from team 7.
    for (int team : {7, 8})
        shown.tell(TeamStartDeploy{home, -1, team, card.SoldierRace, card.SoldierClass, 1, {-1, 0}});
    shown.tell(TeamStartDeploy{home, -1111, 9, SOLDIER_RACE::TITAN, SOLDIER_CLASS::LEAFAGON, 0, {-1, 0}});
    shown.tell(StatisticsKill{{home, 8, 0}, -1});
    // Neither this kill by the titan nor the next one by a building may show up in an entry: of
    // three kills sent, one is counted.
    shown.tell(StatisticsKill{{home, 9, 0}, -1});
    shown.tell(StatisticsKill{{home, -1, -1}, 0});  // by a building
    shown.tell(StatisticsDamage{{home, 7, 0}, 30});
    loseAll("10");
    shown.world.run(1);

    const auto kept = GameDataHelper::LoadDataStatisticById(GameDataHelper::LoadDataBattleResults().at(0).number);
    ASSERT_EQ(kept->PlayerUnitStatistics.size(), 6u);  // the archers on the wall are the last
    for (const UnitStatisticsInformation& unit : kept->PlayerUnitStatistics) {
        const bool isCard = unit.Kind.SoldierClass == card.SoldierClass;
        EXPECT_EQ(unit.DeployedNumber, isCard ? 2 : 0);
        EXPECT_EQ(unit.TotalEnergy, isCard ? 2.0f * static_cast<float>(cost) : 0);
        EXPECT_EQ(unit.KillEnemyNumber, isCard ? 1 : 0);
        EXPECT_EQ(unit.DMGBuilding, isCard ? 30 : 0);
    }
}

TEST_F(BattleEnd, PaysAlsoWhenTheHistoryCannotBeWritten) {
    // A plain file where the directory should be keeps the history from being written; the pay and
    // the end on the screen must still come, and the error is logged once.
    engine::files::write(GameDataHelper::GetNewBattleHistoryDirectoryPath().path, "in the way");
    loseAll("10");
    shown.world.run(4);
    EXPECT_EQ(onDisk().TrophyEXP, before.TrophyEXP + 25);
    EXPECT_EQ(shown.log.count("<>===## SAVE BATTLE RESULT ERROR: "), 1);
    EXPECT_EQ(screen.told, "won 2 stars 25+0, shown");
}

TEST_F(BattleEnd, ABattleWithoutEnergyBringsNoCurrencies) {
    PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD = true;
    // No frame runs before the file is read, so the pay has to be settled while BattleOver is
    // handled. The coins stay as they were, the 25 trophies still come, and the flag is cleared.
    loseAll("10");
    EXPECT_EQ(onDisk().Coin, before.Coin);
    EXPECT_EQ(onDisk().TrophyEXP, before.TrophyEXP + 25);
    EXPECT_FALSE(PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD);
}

TEST_F(BattleEnd, NoFireIsHeardAfterABattleThatWasLeft) {
    AudioController& audio = shown.world.create("Audio").add<AudioController>();
    audio.PlayCastleBreakFireLoopSound(2);
    audio.PlayInGameLevelMusic(3);
    // The controller is still read afterwards, so it has to outlive the scene.
    shown.world.loadScene("Menu");
    shown.world.run(1.2f);
    EXPECT_FALSE(audio.FireLoopAudioSource);
    EXPECT_EQ(audio.AudioInGameLevel + audio.FireLoopLevel, 0) << "the next battle begins with them";
}

TEST_F(BattleEnd, NoWallCracklesThatIsHitAfterIt) {
    const AudioController& audio = shown.world.create("Audio").add<AudioController>();
    const auto burn = [&] {
        shown.tell(PillarInjure{{shown.battle.GetClientID(), 1}, 1, true, SOLDIER_RACE::ORC, SOLDIER_CLASS::AXE, 1, 9});
    };
    // Shows first that this hit does start the fire; without that, the silence after the same hit
    // at the end would prove nothing.
    burn();
    EXPECT_GT(audio.FireLoopLevel, 0);
    loseAll("10");
    burn();
    EXPECT_EQ(audio.FireLoopLevel, 0);
}

TEST_F(BattleEnd, AReplayPaysAndSavesNothing) {
    // Changed after both sides have joined, but before the end. The screen still shows the result,
    // with a bonus of 0+0.
    shown.battle.Sides.Kind = BattleKind(GAME_MODE::REPLAY);
    loseAll(shown.battle.GetClientID());
    shown.world.run(4);
    EXPECT_EQ(screen.told, "lost 0 stars 0+0, shown");
    EXPECT_EQ(onDisk().TrophyEXP, before.TrophyEXP);
    EXPECT_TRUE(GameDataHelper::LoadDataBattleResults().empty());
}

}  // namespace
