// Every screen of the menu and the battle's on the phones and tablets that people have: all can be read and reached.
#include "engine/controls/ScrollView.h"
#include "services/PopUpDialogController.h"
#include "support/Road.h"
#include "tools/film/Veteran.h"
#include "tools/tour/Eyes.h"
#include "tools/tour/MenuDialogs.h"

namespace {

struct Phone {
    const char* name;
    float width, height;  // points
    Insets insets;        // what notch, corners and home bar take
};
// The name is appended to the test's name, where gtest takes only letters, digits and underscores
// and no two alike.
constexpr Phone kPhones[] = {
    {"usual", 844, 390, {47, 0, 47, 14}},        {"large", 932, 430, {59, 0, 59, 14}},     {"small", 667, 375, {}},
    {"long", 915, 412, {32, 0, 0, 0}},           {"with_bars", 844, 340, {47, 0, 47, 21}},  // those of its browser
    {"long_with_bars", 915, 331, {32, 0, 0, 0}}, {"tablet", 1180, 820, {0, 0, 0, 13}},     {"widest", 2560, 720, {}}};

class Looks : public Road, public testing::WithParamInterface<Phone> {
protected:
    // The constructor runs before the body of the test, so size and insets are set before begin()
    // is called.
    Looks() { screen() = Screen::of(GetParam().width, GetParam().height, GetParam().insets); }
    // Joins everything that Eyes finds at this moment into one failure headed by where. EXPECT
    // lets the test go on, so one run tells of all screens.
    void expectFine(std::string_view where) {
        std::string told;
        for (const std::string& fault : Eyes(world).faults()) told += "\n  " + fault;
        EXPECT_TRUE(told.empty()) << where << told;
    }
};

}  // namespace

TEST_P(Looks, OfTheMenu) {
    begin();
    makeVeteran(*PlayerData::Instance);
    world.loadScene(std::string(SCENE_NAME::MENU));
    world.run(1);
    for (const char* tab : {"Tournament", "Channel", "Shop", "Cards", "Battle"}) {
        player::press(tab);
        world.run(1);
        expectFine(tab);
        for (const char* name : {"ShopScrollRect", "EquippedScrollview"}) {
            const SceneObject* list = world.find(name);
            // Looks at 0.8, 0.6, 0.4, 0.2 and about 0. The bound is -0.1 because repeated
            // subtraction in float need not end at exactly 0. A tab without this list skips the
            // loop.
            for (float rest = 0.8f; list && rest > -0.1f; rest -= 0.2f) {
                list->component<ScrollView>()->setNormalizedPosition({0, rest});
                world.run(0.1f);
                expectFine(join(tab, " at ", rest));
            }
        }
    }
    IDialogs& dialogs = *IMenuScene::Instance->screen()->dialogs();
    for (const CharacterSoldierKind& kind : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        dialogs.ShowCharacterDetailInfoDialog({kind}, true);
        world.run(2);  // until its buttons take touches
        expectFine(join("unit ", kind.SoldierClass));
        player::press("TalentBtn");
        world.run(1);
        expectFine(join("talents of ", kind.SoldierClass));
        dialogs.HideAllDialog(nullptr, false);
    }
    // Collects the dialogs seen active after each entry. The loop at the end fails for each value
    // of the enumeration that no entry has opened, so a new dialog needs an entry too.
    std::set<DIALOG_MENU_GUI> shown;
    for (const auto& [name, show] : MenuDialogs::all()) {
        show(dialogs);
        world.run(1.5f);
        expectFine(name);
        for (int id = 0; id < enumCount<DIALOG_MENU_GUI>; ++id)
            if (dialogs.CheckIDialogActive(DIALOG_MENU_GUI{id})) shown.insert(DIALOG_MENU_GUI{id});
        // Closed before the next one opens, so that each is looked at, and counted in shown, by
        // itself.
        MenuDialogs::hide(dialogs);
    }
    for (int id = 0; id < enumCount<DIALOG_MENU_GUI>; ++id)
        EXPECT_TRUE(shown.contains(DIALOG_MENU_GUI{id})) << enumName(DIALOG_MENU_GUI{id}) << " is not in MenuDialogs.h";
    // Comes last, as nothing here closes it again.
    PopUpDialogController::Open("A player with a long name has disconnected from the game. You have won!", nullptr);
    world.run(1);
    expectFine("message");
}

TEST_P(Looks, OfABattle) {
    begin(SCENE_NAME::GAMEPLAY);
    world.run(2);
    expectFine("both names");
    ASSERT_TRUE(comes([&] { return battle().Pace.BattleTimeManager.Running; }));
    world.run(3);
    expectFine("fight");
    destroyTheirWall();
    destroyTheirCastle();
    ASSERT_TRUE(comes([&] { return world.find("StatisticsBtn") && isOpen(SCENE_NAME::GAMEPLAY); }));
    // The button is there already, but what moves in at the end has twelve seconds to come to rest
    // before the look.
    world.run(12);
    expectFine("end");
    player::press("StatisticsBtn");
    world.run(1);
    expectFine("statistics");
}

INSTANTIATE_TEST_SUITE_P(Phones, Looks, testing::ValuesIn(kPhones), [](const auto& info) { return info.param.name; });
