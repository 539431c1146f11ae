// Several fingers on the menu: players hold a phone with their thumbs on the glass.
#include "engine/controls/ScrollView.h"
#include "engine/controls/Toggle.h"
#include "menu/cards/CardTabGUIController.h"
#include "support/Menu.h"

using namespace engine;

namespace {

constexpr int kThumb = 7;  // the other finger is 0

class Thumbs : public testing::Test {
protected:
    Thumbs() {
        menu.open();
        menu.world.run(1);
    }
    void rest(Vec2 place, float seconds) {
        input.press(kThumb, place);
        menu.world.run(seconds);
    }
    void open(TAB_GUI tab) {
        menu.screen().SelectTab(tab, false);
        menu.world.run(0.5f);
    }
    bool isSearching() { return menu.screen().GetTabStartBattleGUI()->IsSearchingBattle(); }

    Menu menu;
    Input& input = menu.world.system<Input>();
};

}  // namespace

TEST_F(Thumbs, OneThatRestsKeepsNoOtherFingerFromItsButton) {
    const Vec2 meadow{1300, 30}, lands{700, 420}, settings = player::placeOf("SettingBtn");
    for (auto [place, seconds] :
         {std::pair{meadow, 0.0f}, {lands, 0.0f}, {meadow, 3.0f}, {lands, 3.0f}, {settings, 1.0f}}) {
        rest(place, seconds);
        player::press("Shop");
        menu.world.run(1);
        EXPECT_TRUE(menu.screen().CheckActiveTab(TAB_GUI::SHOP)) << place.x << " after " << seconds;
        input.release(kThumb, place);
        menu.world.run(1);
        EXPECT_FALSE(menu.screen().dialogs()->IsDialogActive()) << "the thumb only went away";
        open(TAB_GUI::START_BATTLE);
    }
}

TEST_F(Thumbs, OneBesideADialogLeavesItOpen) {
    player::press("SettingBtn");
    menu.world.run(1);
    const bool isOn = player::find("SoundToggle")->component<Toggle>()->isOn();
    rest({1300, 30}, 1);
    player::press("SoundToggle");
    input.release(kThumb, {1300, 30});
    menu.world.run(1);
    EXPECT_NE(player::find("SoundToggle")->component<Toggle>()->isOn(), isOn);
    EXPECT_TRUE(menu.screen().dialogs()->IsDialogActive());
}

TEST_F(Thumbs, AListIsDraggedBesideThemAndLeftWithOneOnIt) {
    open(TAB_GUI::SHOP);
    auto& list = *menu.world.findAll<ScrollView>().at(0);
    const Vec2 middle = list.object().rectangle()->worldBounds().center();
    const auto scroll = [&] {
        const Vec2 before = list.contentPosition();
        player::drag(middle, middle + Vec2{-150, 150});
        menu.world.run(1);
        return distance(list.contentPosition(), before) > 100;
    };
    rest({1300, 740}, 1);
    EXPECT_TRUE(scroll());
    input.release(kThumb, {1300, 740});
    menu.world.step();

    rest(middle, 0.1f);  // a thumb is never quite still
    input.move(kThumb, middle + Vec2{-14, 14});
    menu.world.run(1);
    EXPECT_TRUE(scroll());
    player::press("Battle");
    menu.world.run(1);
    EXPECT_TRUE(menu.screen().CheckActiveTab(TAB_GUI::START_BATTLE));
}

TEST_F(Thumbs, WhatAFingerDoesNoOtherOneTakesAway) {
    const Vec2 fight = player::placeOf("FightBtn");
    input.press(kThumb, fight);
    menu.world.step();
    player::press("Shop");
    input.release(kThumb, fight);
    menu.world.run(1);
    EXPECT_TRUE(isSearching());
    player::press("CancelBtn");
    menu.world.run(1);

    open(TAB_GUI::CARDS);
    const ICardsTab& cards = *menu.screen().GetTabCardEquipment();
    const auto& card = *CardTabGUIController::Instance->EquippmentSlots[0];
    const Vec2 place = card.object().position().xy();
    rest(place, 0.1f);
    input.move(kThumb, place + Vec2{0, 80});
    menu.world.run(2);
    ASSERT_TRUE(cards.IsDraggingCard());
    player::press("Battle");
    menu.world.run(1);
    EXPECT_TRUE(cards.IsDraggingCard()) << "he thinks about where to put it";
}
