// The smaller dialogs of the menu.
#include "engine/scene/Browser.h"
#include "engine/scene/Screen.h"
#include "menu/cards/CardTabGUIController.h"
#include "menu/cards/CharacterDetailDialogController.h"
#include "menu/dialogs/ConfirmBuyFullStaminaDialogController.h"
#include "menu/dialogs/DailyRewardDialogController.h"
#include "menu/dialogs/LevelUpDialogController.h"
#include "menu/dialogs/ProfileDialogController.h"
#include "menu/dialogs/RatingDialogController.h"
#include "menu/dialogs/SettingDialogController.h"
#include "menu/dialogs/UltimateThankYouDialogController.h"
#include "menu/shell/DailyCountdownManager.h"
#include "menu/shell/MenuGUIController.h"
#include "names/AnnouncerText.h"
#include "profile/IAPManagerController.h"
#include "services/AudioController.h"
#include "services/ChangingSettings.h"
#include "services/ResourceManager.h"
#include "support/Menu.h"

using namespace engine;

namespace {

// The menu with the shop service added before open() is called. Two visits that are given the same
// folder share the saved data, so the second one finds what the first has left.
struct Visit : Menu {
    explicit Visit(files::Path folder = {}) : Menu(std::move(folder)) { services.add<IAPManagerController>(); }
    // Works only after open(): before that no controller is found and at(0) throws.
    MenuGUIController& screenController() { return *world.findAll<MenuGUIController>().at(0); }
    bool isOpen(DIALOG_MENU_GUI id) { return screen().dialogs()->CheckIDialogActive(id); }
};

}  // namespace

TEST(MenuScene, UsesAllDialogs) {
    Visit menu;
    menu.open();
    for (int i = 0; i < enumCount<DIALOG_MENU_GUI>; ++i) {
        // Walks through the whole enum, so a dialog added there is asked for here without a change
        // to the test.
        const auto id = static_cast<DIALOG_MENU_GUI>(i);
        EXPECT_TRUE(menu.screenController().DialogPnl->GetDialogByID(id))
            << enumName(id) << " has no <use …/> in assets/Scenes/Menu.xml";
    }
}

TEST(Escape, ClosesWhatIsOpenAndNothingElse) {
    Visit menu;
    menu.player.PlayerDataFile.Money = 1000;
    menu.open();
    IDialogs& dialogs = *menu.screen().dialogs();
    // The wait lets the dialog finish its way out before anybody asks whether it is still active.
    const auto escape = [&] {
        menu.world.system<Input>().press(Key::BACK);
        menu.world.run(1.5f);
    };
    // The first four are opened by the buttons a player would touch, the others by direct calls.
    const std::function<void()> openings[] = {
        [] { player::press("SettingBtn"); },
        [] { player::press("ActivityLogBtn"); },
        [] { player::press("AchievementBtn"); },
        [] { player::press("AvatarInfoBtn"); },
        [&] { dialogs.ShowBuyFullStaminaDialog({}, true); },
        [&] { dialogs.ShowRatingGameDialog(true); },
        [&] { dialogs.ShowUltimateThankYouDialog(true); },
        [&] { dialogs.ShowConfirmBuyShopItemDialog({}, true); },
        [&] { dialogs.ShowCharacterDetailInfoDialog({}, true); },
    };
    for (std::size_t i = 0; i < std::size(openings); ++i) {
        openings[i]();
        menu.world.run(1.5f);
        // Stops the test if nothing has opened, since the key would then act on something else and
        // the later rounds would mean little.
        ASSERT_TRUE(dialogs.IsDialogActive()) << i;
        escape();
        EXPECT_FALSE(dialogs.IsDialogActive()) << i;
    }
    player::press("TrophyTomeBtn");
    menu.world.run(1);
    const SceneObject& board = *player::find("BoardBookParent");
    // The board is judged by its place on the screen and not by IsDialogActive(), because it is
    // moved in and out of sight.
    EXPECT_TRUE(engine::screen().visible().contains(board.position().xy()));
    escape();
    EXPECT_FALSE(engine::screen().visible().contains(board.position().xy()));
    // With the board gone nothing is left to go back from, and one more press has to leave the
    // player on the battle tab.
    EXPECT_EQ(Input::wayBack(menu.world), nullptr);
    escape();
    EXPECT_TRUE(menu.screen().CheckActiveTab(TAB_GUI::START_BATTLE));
    dialogs.ShowUnlockTreasureItemDialog({.Items = {UnlockTreasureItemsDescrition()}}, true);
    // Gives the chest time to open, because the key is tested on one that is already open.
    menu.world.run(5);
    escape();
    EXPECT_FALSE(dialogs.IsDialogActive()) << "an open chest";
    dialogs.ShowLevelUp({2, false, {{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER}}}, true);
    menu.world.run(1.5f);
    escape();
    EXPECT_TRUE(dialogs.IsDialogActive()) << "a reward that has to be chosen stays";
    // None of the presses may have bought anything, though the dialogs for a refill and for a shop
    // item were open.
    EXPECT_EQ(menu.player.PlayerDataFile.Money, 1000);
}

TEST(Closing, TakesEachDialogOutOfSight) {
    Visit menu;
    menu.open();
    for (const IDialogGUIPanel* dialog : menu.screenController().DialogPnl->Dialogs)
        for (int i = 0; i < dialog->object().childCount(); ++i) {
            const SceneObject& part = *dialog->object().child(i);
            // Parts without an image or with a fully transparent one cannot be seen and may stay
            // where they are.
            if (const auto plate = part.component<Image>(); !plate || plate->color().a == 0) continue;
            const float top = part.localPosition().y + part.rectangle()->area().max.y;
            // Adds the way down to the top of the part and compares it with the lower edge of the
            // screen. With 1000 units in sight that edge lies at -500, so a part reaching up to
            // 300 has to go down by at least 800.
            EXPECT_LE(SlideMotion::below(dialog->object()) + top, -screen().visible().size().y / 2)
                << enumName(dialog->DialogID) << " is still seen: " << part.name();
        }
}

TEST(Opening, ADoubleTapOpensADialogThatStays) {
    Visit menu;
    menu.open();
    const Vec2 button = player::placeOf("SettingBtn");
    player::press(button);
    // Long enough for the backdrop to be in the way, but too early for it to close the dialog. The
    // third touch, a second later, does close it.
    menu.world.run(0.35f);
    player::press(button);  // the backdrop lies over it by now
    menu.world.run(1);
    EXPECT_TRUE(menu.isOpen(DIALOG_MENU_GUI::SETTING_DIALOG));
    player::press(button);
    menu.world.run(1);
    EXPECT_FALSE(menu.screen().dialogs()->IsDialogActive());
}

TEST(QuickTaps, LeaveAloneWhatComesUnderTheFinger) {
    auto showUnit = [](SOLDIER_RACE race, SOLDIER_CLASS unit) {
        return [=](IDialogs& dialogs) { dialogs.ShowCharacterDetailInfoDialog({{race, unit}}, true); };
    };
    // One way through the menu: show prepares it, button is touched three times, and then has to
    // be within reach when all is over.
    struct Case {
        const char *button, *then;  // `then` can be touched afterwards
        std::function<void(IDialogs&)> show;
    };
    for (const auto& [button, then, show] : {
             Case{"FightBtn", "CancelBtn",
                  [](IDialogs&) { PlayerData::Instance->PlayerDataFile.RemainStaminaForEnterBattle = 25; }},
             {"TrophyTomeBtn", "BookBtn", [](IDialogs&) {}},
             {"TalentBtn", "TalentSelectBtns", showUnit(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN)},
             {"DetailInfoBtn", "SummonDetailPnl", showUnit(SOLDIER_RACE::ELF, SOLDIER_CLASS::TREANT)},
             {"CloseBtn", "FightBtn", [](IDialogs& dialogs) { dialogs.ShowActivityLog(true); }},
         }) {
        SCOPED_TRACE(button);
        Visit menu;
        menu.player.PlayerDataFile.RemainStaminaForEnterBattle = 1;  // so that more is for sale
        menu.open();
        show(*menu.screen().dialogs());
        menu.world.run(2);
        // Taken once, because the later touches have to land where the button was, even if
        // something else lies there by then.
        const Vec2 place = player::placeOf(button);
        player::press(place);
        for (const Vec2 miss : {Vec2{20, 12}, {-14, 8}}) {  // no thumb meets the same spot twice
            menu.world.run(0.4f);
            player::press(place + miss);
        }
        menu.world.run(1);
        // The call is the check, and its result is not needed. It looks for the part that the
        // first touch has brought, which the two further touches must not have closed or set off.
        player::placeOf(then);
    }
}

TEST(RefillDialog, FillsTheEnergyOrLeadsToTheShop) {
    // One gem too few and exactly enough: 22 of the 25 energy are missing, and the dialog asks 22
    // gems for them.
    for (int gems : {21, 22}) {
        Visit menu;
        SavedPlayerData& profile = menu.player.PlayerDataFile;
        profile.RemainStaminaForEnterBattle = 3;  // of 25
        // Counts the energy as given just now, so that none is due from the time before and the
        // price stays at 22.
        profile.LastestTimeGiveStamina = menu.clock.utcNow();
        profile.Money = gems;
        menu.open();
        player::press("FullStaminaBtn");
        menu.world.run(1);
        ASSERT_TRUE(menu.isOpen(DIALOG_MENU_GUI::CONFIRM_BUY_FULL_STAMINA_DIALOG));
        EXPECT_EQ(menu.world.findAll<ConfirmBuyFullStaminaDialogController>().at(0)->PriceTxt->text(), "22");
        player::press("BuyBtn");
        menu.world.run(1);
        const bool isEnough = gems == 22;
        // With 22 gems the purse is emptied and the energy full. With 21 nothing is taken or
        // given, and the shop opens instead.
        EXPECT_EQ(profile.Money, isEnough ? 0 : 21);
        EXPECT_EQ(profile.RemainStaminaForEnterBattle, isEnough ? 25 : 3);
        EXPECT_EQ(menu.screen().CheckActiveTab(TAB_GUI::SHOP), !isEnough);
        EXPECT_FALSE(menu.screen().dialogs()->IsDialogActive());
    }
}

TEST(RatingDialog, AsksOnlyWhereThereIsAStore) {
    for (const char* store : {"", "https://example.org/brakmoor"}) {
        Visit menu;
        // The number of wins at which the question is due is reached in both rounds, so only the
        // address of the store makes the difference.
        menu.player.PlayerDataFile.TotalWin = GAME_SETTING::TOTAL_BATTLE_TO_RATING_GAME;
        GAME_SETTING::PLAY_STORE_URL = store;
        menu.open();
        menu.world.run(1);
        EXPECT_EQ(menu.isOpen(DIALOG_MENU_GUI::RATING_DIALOG), *store != 0);
    }
}

TEST(RatingDialog, LeadsToTheStoreWithFiveStarsAlone) {
    for (int stars : {4, 5}) {
        Visit menu;
        int pages = 0;
        // Counts the pages in place of opening them.
        menu.world.part<Browser>().opener = [&](const std::string&) { ++pages; };
        GAME_SETTING::PLAY_STORE_URL = "https://example.org/brakmoor";
        menu.open();
        menu.screen().dialogs()->ShowRatingGameDialog(true);
        menu.world.run(1);
        auto& dialog = *menu.world.findAll<RatingDialogController>().at(0);
        // The stars are numbered from 1 and their list from 0, so four stars are at index 3.
        player::press(dialog.Stars[static_cast<std::size_t>(stars - 1)]->object().position().xy());
        player::press("YesBtn");
        menu.world.run(3);
        // Five stars open exactly one page and four open none. Both count as rated, so the player
        // is not asked again.
        EXPECT_EQ(pages, stars == 5);
        EXPECT_TRUE(menu.saved().IsRatedGame);
        EXPECT_FALSE(menu.screen().dialogs()->IsDialogActive());
    }
}

TEST(DailyReward, IsGivenOnceADay) {
    Visit menu;
    SavedPlayerData& profile = menu.player.PlayerDataFile;
    // Set before open(), because the dialog comes up by itself when the menu starts with a gift
    // waiting.
    menu.hasGift = true;
    menu.open();
    menu.world.run(1);
    ASSERT_TRUE(menu.isOpen(DIALOG_MENU_GUI::DAILY_REWARD_DIALOG));  // by itself
    IMenuScene::Instance->StartDailyCountdown();                     // a second opening waits behind it
    player::press("ClaimBtn");
    // The second touch follows without a step in between and aims at the middle of the button. It
    // must neither give the gift again nor close the dialog.
    player::press(player::find("ClaimBtn")->rectangle()->worldBounds().center());
    // Read back from the disk before the world moves on: the gift is saved with the touch, while
    // the purse in the menu still tells 0.
    const SavedPlayerData onDisk = GameDataHelper::LoadPlayerData().value();  // before all the rest is shown
    EXPECT_EQ(onDisk.Money, 5);
    EXPECT_EQ(onDisk.DailyCurrentDay, 2);
    const TextControl& gems = *menu.screenController().TopGUIPanel_GC->purse(CURRENCY::GEM).NumberTxt;
    EXPECT_EQ(gems.text(), "0");  // they still fly there
    menu.world.run(2);
    EXPECT_EQ(gems.text(), "5");
    ASSERT_TRUE(menu.isOpen(DIALOG_MENU_GUI::DAILY_REWARD_DIALOG));  // whoever touched twice did not close it
    // The next gift comes at midnight. From two in the afternoon that is ten hours, less the few
    // seconds already played, which makes 9 hours and 59 minutes.
    EXPECT_EQ(player::text("NextRewardTimeTxt"), "09HR 59M");        // it is two o'clock
    player::press(menu.world.findAll<DailyRewardDialogController>().at(0)->BackBtn->object().position().xy());
    menu.world.run(2);
    EXPECT_FALSE(menu.screen().dialogs()->IsDialogActive());

    profile.DailyCurrentDay = 7;
    // The menu stays open over the change of the day and has to notice it without a new start.
    menu.clock.advance(TimeSpan::hours(24));
    menu.world.run(2);
    ASSERT_TRUE(menu.isOpen(DIALOG_MENU_GUI::DAILY_REWARD_DIALOG));
    player::press("ClaimBtn");
    EXPECT_EQ(profile.Coin, 100);
    EXPECT_EQ(profile.TalentStone, 75);
    EXPECT_EQ(profile.PlayerTrophyTomeBookRemain.at(0).ID, TROPHY_TOME_BOOK::LEVEL_1);
    EXPECT_EQ(profile.PlayerTrophyTomeBookRemain.at(0).number, 5);
    // Five gems from the first day and five more from this one.
    EXPECT_EQ(profile.Money, 10);

    // The last day keeps its mark until the calendar is opened again.
    profile.DailyCurrentDay = 28;
    // Two in the afternoon and 35 hours make one in the morning, two dates later. The day is thus
    // new by the local calendar, which is the one that counts.
    menu.clock.advance(TimeSpan::hours(24 + 11));  // one o'clock here, still yesterday elsewhere
    menu.world.run(2);
    const DailyRewardDialogSlot& last = *menu.world.findAll<DailyRewardDialogSlot>().back();
    player::press(last.object().position().xy());
    // The 10 gems from before and 25 for the last day. Here the slot itself was touched and not
    // the claim button.
    EXPECT_EQ(profile.Money, 35);
    EXPECT_FALSE(DailyCountdownManager::CheckNewDailyBonusAvaible());
    EXPECT_EQ(last.BackgroundImg->color().a, 1);
}

TEST(DailyReward, WaitsForNobodyWhoLooksAtTheCalendarAtMidnight) {
    Visit menu;
    menu.open();
    menu.screen().dialogs()->ShowDailyRewardDialog({}, true);
    menu.world.run(1);
    // The calendar was opened with nothing to claim, and the new day begins while it is still on
    // the screen.
    menu.clock.advance(TimeSpan::hours(24));
    player::press("BackBtn");  // it comes back at once, to be claimed
    menu.world.run(1);
    player::press("ClaimBtn");
    menu.world.run(1);
    // Now that the gift is taken, the same button closes the calendar for good. The 5 gems show
    // that it was given once.
    player::press("BackBtn");
    menu.world.run(1);
    EXPECT_EQ(menu.player.PlayerDataFile.Money, 5);
    EXPECT_FALSE(menu.screen().dialogs()->IsDialogActive());
}

TEST(Settings, AreKeptAndShownAsTheyAre) {
    Visit menu;
    menu.services.add<AudioController>();
    // The profile stores silence and the toggles show sound, so a true here has to appear as a
    // toggle that is off.
    menu.player.PlayerDataFile.IsMusicMute = true;
    menu.open();
    menu.screen().dialogs()->ShowSettingDialog(true);
    menu.world.run(1);
    auto& dialog = *menu.world.findAll<SettingDialogController>().at(0);
    EXPECT_TRUE(dialog.SoundToggle->isOn());
    EXPECT_FALSE(dialog.MusicToggle->isOn());
    player::press("SoundToggle");
    player::press("MusicToggle");
    // Looks at the saved data and at the running player, because a change has to reach both at
    // once.
    EXPECT_TRUE(menu.saved().IsSoundMute && menu.player.isSoundMute());
    EXPECT_FALSE(menu.saved().IsMusicMute || menu.player.isMusicMute());
    // The volume follows the toggle without a step of the world, and goes to 0 when the music is
    // switched off again.
    EXPECT_EQ(AudioController::Instance->MusicSource->volume, AudioController::MUSIC_VOLUME);
    player::press("MusicToggle");
    EXPECT_TRUE(menu.saved().IsMusicMute);
    EXPECT_EQ(AudioController::Instance->MusicSource->volume, 0);
    EXPECT_EQ(menu.world.find("FanPageBtn"), nullptr);  // nobody has given an address
    menu.screen().HideDialog(true);
}

TEST(UnitDialog, IsLeftAfterWhatIsOpenInIt) {
    Visit menu;
    menu.open();
    for (auto [kind, button] :
         {std::pair{CharacterSoldierKind{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN}, "TalentBtn"},
          {{SOLDIER_RACE::ELF, SOLDIER_CLASS::TREANT}, "DetailInfoBtn"}}) {
        menu.screen().dialogs()->ShowCharacterDetailInfoDialog({kind}, true);
        menu.world.run(2);
        player::press(button);
        menu.world.run(1);
        // The first press closes the talents or the details and leaves the dialog open. The second
        // closes the dialog. Both have to report that they found something to close.
        for (bool isOpen : {true, false}) {
            EXPECT_TRUE(menu.world.system<Input>().pressBack(menu.world));
            menu.world.run(1);
            EXPECT_EQ(menu.isOpen(DIALOG_MENU_GUI::DETAIL_INFO_DIALOG), isOpen) << button;
        }
    }
}

TEST(Skins, AreSeenOnTheCardsAtOnce) {
    Visit menu;
    const CharacterSoldierKind swordsman(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN);
    // The skin has to be owned, since choosing one that is not owned only shows it in the dialog.
    menu.player.PlayerDataFile.UnlockGoldenSkinTypes = {swordsman};
    menu.open();
    menu.screen().dialogs()->ShowCharacterDetailInfoDialog({swordsman}, true);
    menu.world.run(2);
    player::press(
        menu.world.findAll<CharacterDetailDialogController>().at(0)->SkinBtnImages[1]->object().position().xy());
    // No time passes after the touch, so the card behind the dialog must have changed with it.
    EXPECT_EQ(menu.world.findAll<CardTabGUIController>().at(0)->EquippmentSlots[0]->Kind.SoldierSkinType,
              SOLDIER_SKIN_TYPE::GOLDEN);
}

TEST(Rotation, LeadsToTheCards) {
    Visit menu;
    menu.open();
    menu.screen().dialogs()->ShowRotationUnitDialog(
        {{{SOLDIER_RACE::UNDEAD, SOLDIER_CLASS::DRAGON}, {SOLDIER_RACE::ELF, SOLDIER_CLASS::TREANT}}}, true);
    menu.world.run(1);
    // The name belongs to the dragon, the first of the two units.
    EXPECT_EQ(player::text("RotationUnitTexts"), "Dark Wings");
    player::press("OkBtn");
    menu.world.run(1);
    EXPECT_TRUE(menu.screen().CheckActiveTab(TAB_GUI::CARDS));
}

TEST(LevelUp, BringsTheChosenUnitOnce) {
    // Lives outside the loop, so that both visits read and write the same data, although each menu
    // is destroyed at the end of its round.
    files::TemporaryFolder folder;
    const CharacterSoldierKind offer[] = {{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER},
                                          {SOLDIER_RACE::ELF, SOLDIER_CLASS::DRUID},
                                          {SOLDIER_RACE::ORC, SOLDIER_CLASS::RIDER}};
    // He turns the game off while he chooses, and finds the same offer again.
    for (bool isChosen : {false, true}) {
        Visit menu(folder.path());
        if (!isChosen) {
            // The offer and the new level are saved before the menu opens, as if a battle had just
            // ended. The second round sets nothing and depends on what was saved here.
            menu.player.setOnBonusCharacter(offer);
            menu.player.PlayerDataFile.Level = 2;
            menu.player.PlayerDataFile.LevelXP = 30;
            menu.player.SavePlayerData();
        }
        // The old level fills up first, and never empties again.
        int last = 0;
        menu.open();
        for (int i = 0; i < 200; ++i, menu.world.step()) {
            // Refreshes in each frame, because a refresh must not jump ahead to the saved level 2
            // with 30 points while the bar is still filling up.
            menu.screen().RefreshTopGUI();
            ASSERT_EQ(menu.screenController().TopGUIPanel_GC->LevelTxt->text(), "1");
            const int xp = std::stoi(player::text("LevelXPTxt"));
            EXPECT_GE(xp, last);
            last = xp;
        }
        // The old level has to be full, and the display waits there until the unit is accepted.
        EXPECT_EQ(last, 100);
        ASSERT_TRUE(menu.isOpen(DIALOG_MENU_GUI::LEVEL_UP_DIALOG));
        player::press("TapToOpenBtn");
        menu.world.run(3);
        player::press("SummonBtn");  // none is chosen yet
        const auto cards = menu.world.findAll<LevelUpBonusCardSlot>();
        ASSERT_EQ(cards.size(), 3u);
        player::press(cards[0]->object().position().xy());
        // The later touch replaces the earlier choice, so the druid at index 1 is the unit that
        // comes.
        player::press(cards[1]->object().position().xy());
        player::press("SummonBtn");
        menu.world.run(3);
        // Summoning only shows the unit. It is still five here, and the sixth is added when
        // OkieBtn is touched.
        const std::size_t units = menu.player.UnlockSoldierKinds.size();
        EXPECT_EQ(units, 5u);
        // The first round ends before the unit is accepted, so the offer has to survive until the
        // second.
        if (!isChosen) continue;
        player::press("OkieBtn");
        EXPECT_EQ(menu.player.UnlockSoldierKinds.size(), 6u);
        EXPECT_TRUE(menu.player.UnlockSoldierKinds.back().isSameUnit(offer[1]));
        // The offer is cleared from the saved data together with the gift, otherwise the next
        // start would bring it again.
        EXPECT_FALSE(menu.saved().IsHaveBonusCharacters);
        EXPECT_TRUE(menu.saved().BonusSoldierClasses.empty());
        menu.world.run(4);
        EXPECT_FALSE(menu.screen().dialogs()->IsDialogActive());
        // Only now does the display move on to the saved level 2 with its 30 points.
        EXPECT_EQ(player::text("LevelTxt") + " " + player::text("LevelXPTxt"), "2 30");
    }
}

TEST(LevelUp, ShowsItsCardsFromTheirFallToTheChoice) {
    Visit menu;
    menu.open();
    IDialogs& dialogs = *menu.screen().dialogs();
    // Counts the cards that overlap the visible part of the world, even if only an edge is inside.
    auto seen = [&] {
        return std::ranges::count_if(menu.world.findAll<LevelUpBonusCardSlot>(), [](const auto* card) {
            return screen().visible().overlaps(card->object().rectangle()->worldBounds());
        });
    };
    auto most = [&] {  // while the dialog comes or goes
        // Has the type that count_if returns for a vector, as std::max needs both values to be of
        // one type.
        std::ptrdiff_t cards = 0;
        for (int i = 0; i < 25; ++i, menu.world.step()) cards = std::max(cards, seen());
        return cards;
    };
    dialogs.ShowLevelUp(
        {2, false, {{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER}, {SOLDIER_RACE::ELF, SOLDIER_CLASS::DRUID}}}, true);
    // The cards wait out of sight while the dialog comes in, and fall only after the touch on
    // TapToOpenBtn.
    EXPECT_EQ(most(), 0);
    player::press("TapToOpenBtn");
    menu.world.run(3);
    EXPECT_EQ(seen(), 2);
    player::press(menu.world.findAll<LevelUpBonusCardSlot>().at(0)->object().position().xy());
    player::press("SummonBtn");
    menu.world.run(3);
    dialogs.HideDialog(nullptr, true);
    // The unchosen card is gone by now, and it must not appear again for a single frame while the
    // dialog leaves.
    EXPECT_EQ(most(), 1);
}

TEST(Profile, ShowsTheRecordAndTakesTheWordsForAVictory) {
    Visit menu;
    SavedPlayerData& profile = menu.player.PlayerDataFile;
    profile.TotalWin = 1;
    profile.TotalLose = 2;
    profile.WinnerAnnouncer = ANNOUNCER_TEXT::ANNOUNCER_TEXT_2;
    // Makes this unit the favourite that the first slot of the dialog has to show.
    menu.player.UsageUnits[3].NumberUsage = 7;
    menu.open();
    menu.screen().dialogs()->ShowProfileDialog(true);
    menu.world.run(1);
    auto& dialog = *menu.world.findAll<ProfileDialogController>().at(0);
    // One victory in three battles is 33.3 percent, told without the fraction.
    EXPECT_EQ(player::text("WinRateTxt"), "33%");
    const PlayerUsageUnit& favourite = menu.player.UsageUnits[3];
    EXPECT_EQ(dialog.MostUsedEquipmentSlots[0]->sprite,
              ResourceManager::GetSlotSprite(favourite.SoldierRace, favourite.SoldierClass, false, false,
                                             SOLDIER_SKIN_TYPE::NORMAL));
    // The pages count from 0, so the second text is on page 1. Scrolling there on opening must not
    // change the choice, and the button then leads to the third.
    EXPECT_EQ(dialog.AnnounerScrollview->currentPage(), 1);
    EXPECT_EQ(profile.WinnerAnnouncer, ANNOUNCER_TEXT::ANNOUNCER_TEXT_2);
    player::press("AnnouncerRightBtn");
    menu.world.run(1);
    EXPECT_EQ(menu.saved().WinnerAnnouncer, ANNOUNCER_TEXT::ANNOUNCER_TEXT_3);

    // A land bought between two visits has its picture in the next one.
    EXPECT_EQ(dialog.HorizontalScrollSnap_GC->pageCount(), 1);
    menu.screen().HideDialog(false);
    // Bought while the dialog is closed: it is the same object as before, so it has to build its
    // pages anew when it is shown.
    menu.player.AddNewMap(MINI_MAP::VOLCANO);
    menu.screen().dialogs()->ShowProfileDialog(true);
    menu.world.run(1);
    EXPECT_EQ(dialog.HorizontalScrollSnap_GC->pageCount(), 2);
    EXPECT_TRUE(player::find("GuestTxt"));  // nobody is there who would know him on another device
    player::press("VipBtn");
    menu.world.run(1);
    EXPECT_TRUE(menu.isOpen(DIALOG_MENU_GUI::DAILY_REWARD_DIALOG));
}

TEST(ThankYou, GivesTheSkinForTheWordAlone) {
    Visit menu;
    menu.open();
    menu.screen().dialogs()->ShowUltimateThankYouDialog(true);
    menu.world.run(1);
    auto& input = *menu.world.findAll<UltimateThankYouDialogController>().at(0)->InputTxt;
    // Does what a player does with the field: the word is set, and leaving the field hands it in.
    // The colour of the text then gives the answer, red for a refusal and white for a match.
    auto enter = [&](const char* word) {
        input.setText(word);
        input.activate();
        input.deactivate();
        menu.world.run(1);
    };
    // A space in front or one wrong character is enough for a refusal, while small letters are
    // accepted further down.
    for (const char* word : {"", " QZ4815", "QZ4816"}) {
        enter(word);
        EXPECT_EQ(input.color(), (Color{1, 0, 0, 1})) << word;
    }
    EXPECT_FALSE(menu.saved().IsClaimedUltimateThankYouReward);
    GAME_SETTING::ULTIMATE_THANK_YOU_CODE = "";  // an installation without an event
    enter("");
    EXPECT_FALSE(menu.saved().IsClaimedUltimateThankYouReward);
    // The word is a global setting, so it has to be put back before the valid attempts.
    GAME_SETTING::ULTIMATE_THANK_YOU_CODE = "QZ4815";
    enter("qz4815");
    EXPECT_EQ(input.color(), (Color{1, 1, 1, 1}));
    // The same word once more must not add the skin a second time.
    enter("qz4815");
    EXPECT_EQ(menu.saved().UnlockUltimateSkinTypes.size(), 1u);
    // A touch on the reward closes the whole dialog, and the field is left empty for the next
    // visit.
    player::press("RewardDialog");
    menu.world.run(1);
    EXPECT_FALSE(menu.screen().dialogs()->IsDialogActive());
    EXPECT_EQ(input.text(), "");
}
