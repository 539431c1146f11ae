// The home tab: lands, books, the player's plate, and the way into a battle.
#include "engine/pictures/Skeleton.h"
#include "menu/home/SearchBattleDialogController.h"
#include "menu/home/StartBattleTabGUI.h"
#include "profile/IAPManagerController.h"
#include "support/Menu.h"

using namespace engine;

namespace {

// Each test gets a Home of its own, so no profile or save state passes from one test to the next.
// A test writes to the profile, opens the menu, presses what the player would press and runs the
// world on so that animations can play. It then reads the scene, the live profile or what was
// saved.
class Home : public testing::Test {
protected:
    Home() { menu.services.add<IAPManagerController>(); }  // the shop is one touch away
    // Looked up afresh at each call, so it also holds after a test opens the menu a second time.
    // The cast to a reference throws if the tab is of another type.
    StartBattleTabGUI& tab() { return dynamic_cast<StartBattleTabGUI&>(*menu.screen().GetTabStartBattleGUI()); }
    // The place counts from 0 over all slots, those of lands the player doesn't own included.
    MapContentSlot& land(int place) { return *tab().MapSlotManager_GC->MapSlots[static_cast<std::size_t>(place)]; }
    float alphaOf(const MapContentSlot& slot) { return slot.object().component<CanvasGroup>()->alpha(); }
    int dots() { return tab().MapSlotManager_GC->Page_GC->object().childCount(); }
    // A negative way drags to the left, towards later lands. The second that follows lets the
    // pages come to rest before anything is checked.
    void turnLandsBy(float way) {
        const Vec2 from = {745, 380};
        player::drag(from, from + Vec2{way, 0});
        menu.world.run(1);
    }

    Menu menu;
    // Both references bind into menu, so they must stay declared after it: members are initialised
    // in the order of their declaration.
    PlayerData& player = menu.player;
    SavedPlayerData& profile = player.PlayerDataFile;
};

}  // namespace

TEST_F(Home, ThePageInFrontIsTheLandOfTheNextBattle) {
    player.UnlockMap = {MINI_MAP::HOLLY, MINI_MAP::SMUG, MINI_MAP::VOLCANO};
    profile.SelectedMiniMap = MINI_MAP::SMUG;
    menu.open();
    EXPECT_EQ(dots(), 3);
    // Slot 1 belongs to a land that is not unlocked here. It is switched off but keeps its place,
    // so SMUG is found in slot 2 and VOLCANO in slot 3, while the dots count only the three
    // unlocked lands.
    EXPECT_FALSE(land(1).object().isActive());
    EXPECT_EQ(land(1).NameUnlockableTxt->text(), "Frozen Island");
    // The neighbours stand half a window away.
    EXPECT_EQ(alphaOf(land(2)), 1);
    EXPECT_NEAR(alphaOf(land(3)), 0.571f, 0.001f);
    EXPECT_NEAR(land(3).MapUnlockableRectTransform->localScale().x, 0.7f, 0.001f);

    const auto& [back, on] = tab().MapSlotManager_GC->FadeImgs;
    player::press(back->object().rectangle()->worldBounds().center());
    menu.world.run(1);
    EXPECT_EQ(menu.saved().SelectedMiniMap, MINI_MAP::HOLLY);
    // HOLLY is the first land, so there is nothing left to go back to.
    EXPECT_FALSE(back->object().isActive());
    // From HOLLY the first press leads to SMUG and the second to VOLCANO; the locked land between
    // them is passed over.
    for (int i = 0; i < 2; ++i) {
        player::press(on->object().rectangle()->worldBounds().center());
        menu.world.run(1);
    }
    EXPECT_EQ(menu.saved().SelectedMiniMap, MINI_MAP::VOLCANO);
    turnLandsBy(-300);  // there is no more
    player::press("PracticeBtn");
    // The battle reads its land from here, so this also shows that the drag past the last page
    // changed nothing.
    EXPECT_EQ(PLAYER_SCENE_DATA::SELECTED_MINI_MAP, MINI_MAP::VOLCANO);
}

TEST_F(Home, ALandThatWasBoughtGetsItsPage) {
    menu.open();
    // A single land needs no dots at all, which is why the second land brings two of them and not
    // one.
    EXPECT_EQ(dots(), 0);
    player.AddNewMap(MINI_MAP::ICE);
    menu.screen().GetTabStartBattleGUI()->RefreshMap();
    menu.world.run(0.1f);
    EXPECT_EQ(dots(), 2);
    // Buying a land adds its page but does not choose it for the next battle.
    EXPECT_EQ(profile.SelectedMiniMap, MINI_MAP::HOLLY);
}

TEST_F(Home, TheCastlesComeAndGoWithTheirLands) {
    menu.open();
    // The same object is kept by reference through the whole test: the castle is switched off and
    // on again, not built anew.
    const SceneObject& castle = land(0).object().find<Skeleton>()->object();
    EXPECT_TRUE(castle.isActive());
    player::press("Shop");
    menu.world.run(1);
    EXPECT_FALSE(castle.isActive());
    player::press("Battle");
    menu.world.run(0.4f);
    EXPECT_TRUE(tab().IsActive && castle.isActive());
}

TEST_F(Home, OneBookIsTickedAtMostAndKept) {
    // Slot 0 holds the single LEVEL_1 book and slot 2 the two LEVEL_3 books; slot 1 stays empty
    // for the touch further down.
    profile.PlayerTrophyTomeBookRemain = {{TROPHY_TOME_BOOK::LEVEL_1, 1}, {TROPHY_TOME_BOOK::LEVEL_3, 2}};
    profile.PrevUseTrophyTomeBook = 4;  // the last one of them is used up
    menu.open();
    // A remembered book that has run out is dropped on opening, and -1 stands for no book. The
    // reset has to reach the save, not just the live profile.
    EXPECT_EQ(menu.saved().PrevUseTrophyTomeBook, -1);
    EXPECT_EQ(player::text("TrophyDisplayInfoTxt"), "Books");
    const CanvasGroup& badge = *tab().TrophyTomeBtn->TrophyNotificationCanvasGroup;
    EXPECT_EQ(badge.alpha(), 1);

    // The first round opens the board and leaves by the shop. The second opens it again and breaks
    // off, so that the board is open for the touches below.
    for (int i = 0; i < 2; ++i) {  // a way through the shop closes the board
        player::press("TrophyTomeBtn");
        menu.world.run(0.5f);
        if (i == 1) break;
        for (TAB_GUI tab : {TAB_GUI::SHOP, TAB_GUI::START_BATTLE}) menu.screen().SelectTab(tab, false);
    }
    auto touch = [&](int slot) {
        player::press(tab().TomeBookDialog->Slots[static_cast<std::size_t>(slot)]->object().position().xy());
    };
    touch(2);
    EXPECT_EQ(menu.saved().PrevUseTrophyTomeBook, 2);
    EXPECT_EQ(player::text("TrophyDisplayInfoTxt"), "+10");
    EXPECT_EQ(badge.alpha(), 0);
    menu.screen().GetTabStartBattleGUI()->RefreshTrophyInformation(true);
    EXPECT_EQ(badge.alpha(), 1);  // of the new books
    touch(1);                     // has none
    // Touching an empty slot neither ticks it nor takes the tick from the book chosen before.
    EXPECT_EQ(profile.PrevUseTrophyTomeBook, 2);
    touch(0);
    EXPECT_EQ(profile.PrevUseTrophyTomeBook, 0);
    // Touching the ticked book again unticks it, and with no book chosen the badge comes back.
    touch(0);
    EXPECT_EQ(profile.PrevUseTrophyTomeBook, -1);
    EXPECT_EQ(badge.alpha(), 1);

    player::press(Vec2{400, 200});  // beside the board
    menu.world.run(0.5f);
    player::press("PracticeBtn");  // which it no longer covers
}

TEST_F(Home, TellsWhenTheNextDailyRewardComes) {
    menu.open();
    // 7507 seconds are 2 * 3600 + 5 * 60 + 7, hence 02:05:07. A moment already past stops at zero
    // and doesn't show a negative time.
    for (auto [left, shown] : {std::pair{TimeSpan::seconds(7507), "02:05:07"},
                               {TimeSpan::seconds(46859), "13:00:59"},
                               {TimeSpan::seconds(-5), "00:00:00"}}) {
        profile.DailyDateDayBeginTimeData = menu.clock.localNow() + left;
        // Called directly, with no time run in between, so the clock still stands where the
        // reward's time was reckoned from and the seconds come out exact.
        tab().UpdateDailyCooldownText();
        EXPECT_EQ(player::text("DailyCooldownTxt"), shown);
    }
}

TEST_F(Home, TheChosenDeckGoesIntoBattle) {
    const CharacterSoldierKind shaman(SOLDIER_RACE::ORC, SOLDIER_CLASS::SHAMAN, SOLDIER_SKIN_TYPE::GOLDEN);
    // A deck stores only race and class. The skin is set apart from it in the player's data, and
    // the two must be brought together by the time the battle's slots are filled.
    player.ChangeDataSoldierSkin(shaman.SoldierRace, shaman.SoldierClass, shaman.SoldierSkinType);
    player.PlayerDecksData.DeckActiveIndex = 1;
    player.PlayerDecksData.Decks[1].RACES[4] = shaman.SoldierRace;
    player.PlayerDecksData.Decks[1].CLASSES[4] = shaman.SoldierClass;
    player.UpdatePlayerDeckData();
    menu.open();
    player::press("PracticeBtn");
    // Index 4 is the place that was written in deck 1, so the order of the deck is kept and the
    // active deck is the one taken.
    const CharacterSoldierKind& card = PLAYER_SCENE_DATA::SLOTS.get()[4];
    EXPECT_EQ(std::pair(card.SoldierClass, card.SoldierSkinType),
              std::pair(shaman.SoldierClass, shaman.SoldierSkinType));
    EXPECT_EQ(menu.achievements.GetAchievement(ACHIEVEMENT::EXPERIENCED_WARLORD).ProcessCount, 1);
}

TEST_F(Home, PracticeWithoutEnoughEnergyPaysNothingAndSaysSo) {
    // Three is just enough for a practice and two is just too little, so the pair holds the limit
    // from both sides.
    for (auto [energy, isWithoutReward] : {std::pair{3, false}, {2, true}}) {
        menu.open();
        profile.RemainStaminaForEnterBattle = energy;
        // The energy changes after the menu is open, so the label has to follow by itself while
        // the world runs.
        menu.world.run(0.6f);
        EXPECT_EQ(menu.world.find("PracticeFreeTxt") != nullptr, isWithoutReward);
        EXPECT_EQ(menu.world.find("StaminaPerPracticeTxt") != nullptr, !isWithoutReward);
        player::press("PracticeBtn");
        EXPECT_EQ(PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD.get(), isWithoutReward);
    }
}

TEST_F(Home, IsBackAfterASearchInTheDialog) {
    menu.open();
    menu.screen().dialogs()->ShowSearchBattleDialog(true);
    menu.world.run(1);
    menu.world.findAll<SearchBattleDialogController>().at(0)->OnBtnCancelTouch();
    menu.world.run(1);
    // Cancelling in the dialog must leave the tab ready for a new search, which this press begins.
    player::press("FightBtn");
    EXPECT_TRUE(tab().IsSearchingBattle());
}

// A search that he doesn't see could not be cancelled; one that he has just begun, he wants.
TEST_F(Home, ASearchBeginsOnlyBeforeHisEyes) {
    menu.open();
    // The place is taken while the button is at rest. The presses below go to this spot, whatever
    // the moving tabs have brought there.
    const Vec2 fight = player::placeOf("FightBtn");
    // The delays try the change of tabs from its first moment on; at none of them may the press
    // begin a search.
    for (float delay : {0.0f, 0.1f, 0.2f, 0.3f, 0.4f}) {
        player::press("Shop");
        menu.world.run(delay);
        player::press(fight);
        menu.world.run(1);
        EXPECT_FALSE(tab().IsSearchingBattle()) << delay;
        // The press may have opened something in the shop, so dialogs are closed and the home tab
        // is chosen again before the next delay.
        menu.screen().dialogs()->HideAllDialog(nullptr, false);
        menu.screen().SelectTab(TAB_GUI::START_BATTLE, false);
        menu.world.run(0.1f);
    }
    for (float delay : {0.0f, 0.1f, 0.2f, 0.3f, 0.4f}) {
        player::press(fight);
        menu.world.run(delay);
        // A second press this soon after the first must not cancel the search that has just begun.
        player::press(fight);
        menu.world.run(1);
        EXPECT_TRUE(tab().IsSearchingBattle()) << delay;
        player::press("CancelBtn");
        menu.world.run(1);
        EXPECT_FALSE(tab().IsSearchingBattle());
    }
}

// Presses fall on whatever lies there by then.
TEST_F(Home, ASearchLeavesNoTraceWhenItIsCancelled) {
    menu.open();
    const Vec2 fight = player::placeOf("FightBtn");
    // One search is begun first only to learn where the cancel button lies.
    player::press("FightBtn");
    menu.world.run(1);
    const Vec2 cancel = player::placeOf("CancelBtn");
    // The seed is fixed, so a failure comes back with the same presses and pauses.
    Random dice(1);
    for (int i = 0; i < 200; ++i) {
        player::press(dice.chance(50) ? fight : cancel);
        menu.world.run(static_cast<float>(dice.below(0, 30)) * kStep);
    }
    menu.world.run(1);
    // After the random presses a search may or may not be running; this brings both cases to the
    // same end.
    if (tab().IsSearchingBattle()) player::press(cancel);
    menu.world.run(1);

    EXPECT_FALSE(tab().IsSearchingBattle());
    EXPECT_EQ(menu.world.sceneName(), "Menu");
    // Opacity, scale and visibility must be back at their resting values, even after animations
    // were broken off halfway.
    EXPECT_EQ(tab().FightBtn->alpha(), 1);
    EXPECT_EQ(tab().MapSlotManager_GC->object().localScale().x, 1);
    EXPECT_FALSE(tab().CancelBtn->isActive());
    player::press("Shop");
    menu.world.run(1);
    EXPECT_TRUE(menu.screen().CheckActiveTab(TAB_GUI::SHOP));
}

TEST_F(Home, ADoubleTapOnASearchBeginsOrEndsIt) {
    menu.open();
    // The second round starts from the search that the first one left running, so their order
    // matters.
    for (bool isSearching : {true, false}) {
        const Vec2 place = player::placeOf(isSearching ? "FightBtn" : "CancelBtn");
        player::press(place);
        menu.world.run(0.38f);
        player::press(place);  // the other button has come there
        menu.world.run(1);
        EXPECT_EQ(tab().IsSearchingBattle(), isSearching);
    }
}

TEST_F(Home, FitsAnyNameOnItsPlateAtOnce) {
    // A wide letter, a narrow one and one that takes more than one byte in UTF-8, so neither a
    // count of letters nor one of bytes would tell how much fits.
    for (const char* letter : {"W", ".", "é"}) {
        profile.PlayerName.clear();
        for (int i = 0; i < 100'000; ++i) profile.PlayerName += letter;
        menu.open();
        EXPECT_LE(tab().PlayerNameTxt->textSize().x, tab().PlayerNameTxt->object().rectangle()->size().x) << letter;
        EXPECT_TRUE(tab().PlayerNameTxt->text().ends_with("…")) << letter;
    }
}
