// The menu's first lesson, as a new player goes through it.
#include "engine/controls/Image.h"
#include "engine/scene/Screen.h"
#include "menu/cards/EquippmentSlotGUI.h"
#include "services/ChangingSettings.h"
#include "support/Menu.h"

using namespace engine;

TEST(FirstLesson, LeadsFromACardToTheOwnName) {
    Menu menu;
    // Without this the menu would open as for a player who has already had the lesson.
    menu.isTaught = false;
    menu.player.PlayerDataFile.IsPassedGamePlayTutorial = true;
    menu.open();
    ILesson& lesson = *menu.screen().lesson();
    // Holds the card, its info button and the deck slot that the lesson points at, so the test
    // needs no names for them.
    const ICardsTab::Lesson shown = menu.screen().GetTabCardEquipment()->lesson();
    auto press = [](const SceneObject* control) { player::press(control->rectangle()->worldBounds().center()); };
    const Image& hand = *menu.world.find("TutHand")->component<Image>();

    const EquippmentSlotGUI& card = *shown.Card->component<EquippmentSlotGUI>();
    EXPECT_TRUE(lesson.IsInStep(1));
    EXPECT_TRUE(card.NewLabelImg->object().isActiveSelf());
    EXPECT_TRUE(menu.screen().CheckActiveTab(TAB_GUI::CARDS));
    menu.world.run(4);
    EXPECT_EQ(hand.color().a, 1);
    EXPECT_LT((hand.object().position() - shown.CardInfoBtn->position()).length(), 20);
    // The hand has to find the button again after the layout has changed, not stay where it first
    // pointed.
    screen() = Screen::of(kScreenWidth, 1000);  // he makes the window higher
    menu.world.run(4);
    EXPECT_LT((hand.object().position() - shown.CardInfoBtn->position()).length(), 20);
    player::press("Battle");  // not yet
    EXPECT_TRUE(menu.screen().CheckActiveTab(TAB_GUI::CARDS));
    press(shown.CardInfoBtn);
    EXPECT_TRUE(lesson.IsInStep(2));

    menu.world.run(1);
    menu.screen().dialogs()->HideAllDialog(nullptr, false);
    // Closing the dialog may already have ended step 2. Completing it without asking would then
    // skip step 3, the drag of the card.
    if (lesson.IsInStep(2)) lesson.CompleteTutStep();
    lesson.DisplayTutorial();
    menu.world.run(2);
    // Dropping the card on the deck slot completes step 3.
    player::drag(shown.Card->rectangle()->worldBounds().center(), shown.DeckSlot->rectangle()->worldBounds().center());
    menu.world.run(1.5f);
    EXPECT_TRUE(lesson.IsInStep(4));

    // The same press was refused in step 1; now it is what the lesson waits for.
    player::press("Battle");
    menu.world.run(2);
    EXPECT_TRUE(lesson.IsInStep(5));
    EXPECT_TRUE(menu.screen().CheckActiveTab(TAB_GUI::START_BATTLE));
    EXPECT_EQ(hand.color().a, 1);
    player::press("PracticeBtn");
    // The press on practice alone doesn't leave the menu, so the last step is completed by hand
    // below.
    EXPECT_EQ(menu.world.sceneName(), "Menu");
    lesson.CompleteTutStep();
    EXPECT_TRUE(menu.saved().IsPassedMenuTutorial);
    EXPECT_EQ(GAME_SETTING::GAME_MODE.get(), GAME_MODE::OFFLINE);
    // The menu has let go of its lesson, so the reference taken above must not be used from here
    // on.
    EXPECT_EQ(menu.screen().lesson(), nullptr);
    menu.screen().SelectTab(TAB_GUI::CARDS, false);
    // The label that marked the card as new in step 1 is gone once the lesson is over.
    EXPECT_FALSE(card.NewLabelImg->object().isActiveSelf());
}
