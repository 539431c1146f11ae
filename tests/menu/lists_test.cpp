// Achievements and past battles.
#include "menu/cards/AchievementDialogController.h"
#include "menu/cards/ActivityLogController.h"
#include "menu/dialogs/UnlockTreasureItemDialog.h"
#include "menu/shell/TreasureBonusManager.h"
#include "names/VornUtil.h"
#include "profile/IAPManagerController.h"
#include "services/ChangingSettings.h"
#include "support/Menu.h"

using namespace engine;

TEST(Achievements, PayEachStarOnce) {
    Menu menu;
    menu.services.add<IAPManagerController>();
    // Each achievement gets its own progress, but HEAD_HUNTER is the one followed below.
    for (auto [id, progress] : {std::pair{ACHIEVEMENT::EXPERIENCED_WARLORD, 1},
                                {ACHIEVEMENT::CHARGE, 2},
                                {ACHIEVEMENT::DECISIVE_VICTORY, 15},
                                {ACHIEVEMENT::HEAD_HUNTER, 1'000'000}})
        menu.achievements.ReportAchievement(id, progress);
    // Read before the claim, because afterwards the achievement stands at its next star.
    const int first = menu.achievements.GetAchievement(ACHIEVEMENT::HEAD_HUNTER).GemeReward;
    menu.open();
    menu.screen().dialogs()->ShowAchievementDialog(true);
    menu.world.run(1);
    auto rows = menu.world.findAll<AchievementGUISlotController>();
    EXPECT_EQ(rows.size(), static_cast<std::size_t>(enumCount<ACHIEVEMENT>));
    auto top = *std::ranges::find(rows, ACHIEVEMENT::HEAD_HUNTER, &AchievementGUISlotController::ID);
    // The lines and rows share one parent. Index 0 is a line, so the first row has index 1 and
    // every row an odd one.
    EXPECT_EQ(top->object().siblingIndex(), 1);                                   // what can be claimed comes first
    for (const auto* row : rows) EXPECT_EQ(row->object().siblingIndex() % 2, 1);  // a line between every two
    const Vec2 button = top->ClaimRewardBtn->object().position().xy();
    player::press(button);
    player::press(button);  // it is closed to touches while it pays
    menu.world.findAll<AchievementDialogController>().at(0)->OnBtnCloseBtnTouch();
    player::press(Vec2{5, 5});  // nor does the backdrop close it
    // The gems are booked at once, before the animation has run, and just once for the two
    // presses.
    EXPECT_EQ(menu.player.PlayerDataFile.Money, first);
    menu.world.run(4);
    // Neither the close button nor the backdrop took effect while the reward was being paid, not
    // even afterwards.
    EXPECT_TRUE(menu.screen().dialogs()->IsDialogActive());
    EXPECT_EQ(menu.achievements.GetAchievement(ACHIEVEMENT::HEAD_HUNTER).StarLevel, 1);
    EXPECT_FALSE(top->ClaimRewardBtn->isInteractable);

    // The third star is a treasure.
    menu.achievements.UpdateAchievement(ACHIEVEMENT::HEAD_HUNTER);
    menu.achievements.ReportAchievement(ACHIEVEMENT::HEAD_HUNTER, 1'000'000);
    // The progress changed behind the row's back; it must be drawn again before its button can be
    // pressed.
    top->RefreshGUI();
    const int gems = menu.player.PlayerDataFile.Money;
    player::press(button);
    EXPECT_TRUE(menu.screen().dialogs()->CheckIDialogActive(DIALOG_MENU_GUI::UNLOCK_TREASURE_ITEM_DIALOG));
    // A treasure is paid in kind, so the gems stay as they were.
    EXPECT_EQ(menu.player.PlayerDataFile.Money, gems);
    // Chance decides between a golden skin and a book. The sum of both holds either way, as the
    // profile began with neither.
    EXPECT_EQ(menu.player.PlayerDataFile.UnlockGoldenSkinTypes.size() +
                  menu.player.PlayerDataFile.PlayerTrophyTomeBookRemain.size(),
              1u);
}

TEST(Treasure, IsDrawnByThresholds) {
    // The numbers add up to 100 but are not summed for the draw: the roll is compared with each
    // one itself. 25 is within 35 but not within 24 and gives level 1; 13 is within the first
    // three and gives level 3. 10 is within four of them and gives 4, and 9, within all five,
    // gives no more than that.
    const int chances[] = {35, 24, 20, 12, 9};
    for (auto [roll, level] : {std::pair(100, 0), {36, 0}, {35, 1}, {25, 1}, {24, 2}, {13, 3}, {10, 4}, {9, 4}})
        EXPECT_EQ(TreasureBonusManager::GetItemInArrayBasedOnPercentage(chances, roll), level) << roll;
}

TEST(BattleLog, ShowsTheNewestFirstAndLeadsToTheReplay) {
    Menu menu;
    // Battle 2 is saved first and won 2 to 0; Battle 1 follows and is lost 1 to 2. The newest is
    // therefore the lost one, and its name doesn't follow the order of saving.
    for (int scores : {2, 1}) {
        SavedBattleResultData result;
        StatisticsInformation statistics;
        result.HomeName = join("Battle ", scores);
        result.HomeClientScores = scores;
        result.ClientScores = scores == 2 ? 0 : 2;
        GameDataHelper::SaveBattleData(LongSave(SavedBattleData()), result, statistics);
        usleep(20'000);  // their order is that of their files
    }
    const DateTime lastBattle = GameDataHelper::LoadDataBattleResults().at(0).time;
    // The menu's clock is set from the time in the saved battle, so the age shown doesn't depend
    // on when the test runs.
    menu.clock.set(lastBattle.endOfDay() + TimeSpan::hours(12));  // noon, so that no new day begins meanwhile
    menu.open();
    menu.screen().dialogs()->ShowActivityLog(true);
    menu.world.run(1);
    const auto slots = menu.world.findAll<BattleContentLogSlot>();
    ASSERT_EQ(slots.size(), 2u);
    EXPECT_EQ(slots[0]->PlayerNameTxt->text(), "Battle 1");
    EXPECT_FALSE(menu.world.find("NoBattleTxt"));
    EXPECT_TRUE(slots[0]->TitleResultLoseTxt->isActive());
    EXPECT_TRUE(slots[1]->TitleResultWinTxt->isActive());
    // The enemy scored twice in the lost battle, so his first mark has its plain colour there; in
    // the won one he scored nothing.
    EXPECT_EQ(slots[0]->EnemyScoreImg_1->color(), Color());
    EXPECT_NE(slots[1]->EnemyScoreImg_1->color(), Color()) << "he has brought nothing down";
    const std::string age = slots[0]->DateTimeTxt->text();
    menu.clock.advance(TimeSpan::hours(2));
    // Nothing is opened or refreshed by hand: the row has to renew its age while the menu runs.
    menu.world.run(1.1f);
    EXPECT_NE(slots[0]->DateTimeTxt->text(), age) << "the menu may stay open for long";
    player::press("WatchBtn");
    EXPECT_EQ(GAME_SETTING::GAME_MODE, GAME_MODE::REPLAY);
    // The press reaches the top row, whose battle was the second to be saved.
    EXPECT_EQ(PLAYER_SCENE_DATA::REPLAY_BATTLE_ID, 2);
}

TEST(BattleLog, SaysWhenThereIsNoBattleYet) {
    Menu menu;
    menu.open();
    menu.screen().dialogs()->ShowActivityLog(true);
    menu.world.run(1);
    // The counterpart of the test above, where this text must not be found beside the rows.
    EXPECT_FALSE(player::text("NoBattleTxt").empty());
}

TEST(BattleLog, StandsWhereItWasLeftForAReplay) {
    Menu menu;
    // Several battles are needed so that the list has room to scroll and half of its way means
    // something.
    for (int i = 0; i < 5; ++i) {
        SavedBattleResultData result;
        StatisticsInformation statistics;
        GameDataHelper::SaveBattleData(LongSave(SavedBattleData()), result, statistics);
    }
    // These three values are the state in which a replay hands the player back to the menu. They
    // must be set before it opens.
    GAME_SETTING::GAME_MODE = GAME_MODE::REPLAY;
    PLAYER_SCENE_DATA::SHOW_BATTLE_LOG_IN_MENU = true;
    PLAYER_SCENE_DATA::BATTLE_LOG_SCROLLVIEW_OFFSET = 0.5f;
    menu.open();
    // An assertion that ends the test, since without the dialog there would be no log to look at
    // below.
    ASSERT_TRUE(menu.screen().dialogs()->CheckIDialogActive(DIALOG_MENU_GUI::ACTIVITY_LOG_DIALOG));
    const auto logs = menu.world.findAll<ActivityLogController>();
    EXPECT_NEAR(logs.at(0)->BattleLogScrollView->normalizedPosition().x, 0.5f, 0.01f);
    EXPECT_EQ(logs.at(0)->BattleLogScrollView->contentPosition().y, 0) << "only its way along has changed";
    EXPECT_FALSE(PLAYER_SCENE_DATA::SHOW_BATTLE_LOG_IN_MENU) << "it would open at every visit";
    EXPECT_EQ(GAME_SETTING::GAME_MODE, GAME_MODE::OFFLINE);
}

TEST(BattleLog, TellsHowLongAgo) {
    const DateTime now = DateTime::of(2024, 5, 14, 12);
    // Exactly 60 seconds still count as seconds, with the full minute taken off, which leaves 0;
    // minutes begin at 61. An hour, by contrast, begins at exactly 3600. Seven days and three
    // hours are still counted out, while eight days give the date, month first: 14 May less 8 days
    // is 5/6/2024.
    for (auto [seconds, expected] : {std::pair(45, "45 seconds ago"),
                                     {-29, "0 seconds ago"},  // the clock was set back meanwhile
                                     {60, "0 seconds ago"},
                                     {61, "1 mins ago"},
                                     {3600, "1 h ago"},
                                     {25 * 3600, "1 day 1 hour ago"},
                                     {(7 * 24 + 3) * 3600, "7 day 3 hour ago"},
                                     {8 * 24 * 3600, "5/6/2024"}})
        EXPECT_EQ(VornUtil::GetDatetimeString(now, now - TimeSpan::seconds(seconds)), expected);
}
