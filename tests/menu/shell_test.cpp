// Tabs, dialogs and the bar on top.
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/CoversScreen.h"
#include "engine/scene/Screen.h"
#include "menu/shell/DialogController.h"
#include "menu/shell/MenuGUIController.h"
#include "names/Cards.h"
#include "profile/IAPManagerController.h"
#include "services/AudioController.h"
#include "support/Menu.h"

using namespace engine;

namespace {

struct FakeDialog : IDialogGUIPanel, ITakes<UnitDetailArguments> {
    std::string told;
    void AssignData(const UnitDetailArguments&) override { told += "data "; }
    void PrepareShowDialog() override { told += "prepare "; }
    void ShowDialog(Action callback, bool) override {
        told += "show ";
        callback();
    }
    void HideDialog(Action callback, bool) override {
        told += "hide ";
        callback();
    }
};

class Dialogs : public testing::Test {
protected:
    Dialogs() {
        layer.BackgroundPnl = &area("Backdrop").add<Image>();
        layer.ShadePnl = &area("Shade").add<Image>();
        layer.DeActivePnl = &area("Blocker").add<Image>();
        layer.Dialogs = {&dialog(DIALOG_MENU_GUI::DETAIL_INFO_DIALOG), &dialog(DIALOG_MENU_GUI::SETTING_DIALOG)};
        layer.Initialize();
    }
    SceneObject& area(std::string name) {
        SceneObject& object = world.create(std::move(name), &root);
        Rectangle::of(object).setSize({400, 200});
        return object;
    }
    FakeDialog& dialog(DIALOG_MENU_GUI id) {
        SceneObject& object = area(text(id));
        object.add<CanvasGroup>();
        auto& added = object.add<FakeDialog>();
        added.DialogID = id;
        return added;
    }
    FakeDialog& get(int index) { return static_cast<FakeDialog&>(*layer.Dialogs[static_cast<std::size_t>(index)]); }
    std::string order() {
        std::string names;
        for (int i = 0; i < root.childCount(); ++i) names += root.child(i)->name() + " ";
        return names;
    }

    World world;
    World::Use use{world};
    SceneObject& root = (world.create("Layer").add<Rectangle>(), *world.find("Layer"));
    DialogQueueManagerController& queue = root.add<DialogQueueManagerController>();
    DialogController& layer = root.add<DialogController>();
};

}  // namespace

TEST_F(Dialogs, StandOnEachOtherWithTheBackdropBelowTheFrontOne) {
    FakeDialog &unit = get(0), &settings = get(1);
    layer.ShowCharacterDetailInfoDialog({}, true);
    EXPECT_EQ(unit.told, "data prepare ");
    EXPECT_TRUE(layer.DeActivePnl->catchesTouches);
    world.run(0.4f);
    EXPECT_EQ(unit.told, "data prepare show ");
    EXPECT_FALSE(layer.DeActivePnl->catchesTouches);

    layer.ShowSettingDialog(true);
    world.run(0.4f);
    EXPECT_EQ(order(), "Shade DETAIL_INFO_DIALOG Backdrop SETTING_DIALOG Blocker ");
    layer.HideDialog(nullptr, true);
    world.run(0.2f);
    EXPECT_EQ(settings.CanvasGroupComponent->alpha(), 1) << "its plates would show each other";
    world.run(0.2f);
    EXPECT_EQ(order(), "Shade SETTING_DIALOG Backdrop DETAIL_INFO_DIALOG Blocker ");
    EXPECT_TRUE(layer.CheckIDialogActive(DIALOG_MENU_GUI::DETAIL_INFO_DIALOG));
    EXPECT_FALSE(settings.IsActive);

    layer.ShowSettingDialog(false);
    int ended = 0;
    layer.HideAllDialog([&] { ++ended; }, true);
    EXPECT_FALSE(unit.IsActive);
    world.run(0.4f);
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(!layer.IsDialogActive() && !settings.IsActive);
    EXPECT_GT(root.localPosition().y, 5000);
    layer.HideAllDialog([&] { ++ended; }, true);
    EXPECT_EQ(ended, 1);
}

TEST_F(Dialogs, LeaveTheMenuAsDarkWhileASecondOneComesAndGoes) {
    layer.ShowCharacterDetailInfoDialog({}, false);
    auto light = [&] {
        const float shade = layer.ShadePnl->object().isActive() ? layer.ShadePnl->color().a : 0;
        return (1 - layer.BackgroundPnl->color().a) * (1 - shade);
    };
    const float rest = light();
    EXPECT_LT(rest, 0.5f);
    for (bool isOpening : {true, false}) {
        isOpening ? layer.ShowSettingDialog(true) : layer.HideDialog(nullptr, true);
        for (int i = 0; i < 20; ++i, world.step()) EXPECT_NEAR(light(), rest, 0.01f);
        EXPECT_EQ(order().find("Backdrop") < order().find("SETTING"), isOpening) << "what leaves stays light";
    }
}

TEST_F(Dialogs, AnOpeningLetsTheLeavingOneCallBack) {
    bool isClosed = false;
    layer.ShowSettingDialog(false);
    layer.HideDialog([&] { isClosed = true; }, true);
    world.run(0.1f);
    layer.ShowCharacterDetailInfoDialog({}, true);
    EXPECT_TRUE(isClosed);
    EXPECT_FALSE(get(1).IsActive);
    world.run(0.4f);
    EXPECT_EQ(root.localPosition().y, 0);
    EXPECT_EQ(get(0).object().localPosition().y, 0);
}

TEST_F(Dialogs, OneThatIsCoveredOnItsWayInStandsInItsPlace) {
    layer.ShowCharacterDetailInfoDialog({}, true);
    world.run(0.2f);
    layer.ShowSettingDialog(true);
    EXPECT_EQ(get(0).told, "data prepare show ");
    EXPECT_EQ(get(0).object().localPosition().y, 0);
}

TEST_F(Dialogs, OpenByThemselvesOneAfterTheOther) {
    layer.AddToQueue(DIALOG_MENU_GUI::SETTING_DIALOG, [&] { layer.ShowSettingDialog(true); });
    layer.AddToQueue(DIALOG_MENU_GUI::RATING_DIALOG, [&] { layer.ShowRatingGameDialog(true); });  // is not there
    layer.AddToQueue(DIALOG_MENU_GUI::DETAIL_INFO_DIALOG, [&] { layer.ShowCharacterDetailInfoDialog({}, true); });
    world.run(1);
    EXPECT_EQ(layer.DialogActives.size(), 1u);
    layer.HideDialog(nullptr, true);
    world.run(1);
    EXPECT_TRUE(layer.CheckIDialogActive(DIALOG_MENU_GUI::DETAIL_INFO_DIALOG));
}

TEST(MenuTabs, OfTwoQuickPressesOnlyTheLastOpens) {
    Menu menu;
    menu.open();
    const auto& gui = static_cast<MenuGUIController&>(menu.screen());
    auto shown = [&] {
        std::string tabs;
        for (const TabGUI* tab : gui.TabGUIContents)
            if (tab->IsActive) tabs += text(tab->TabID) + " ";
        return tabs;
    };
    EXPECT_EQ(shown(), "START_BATTLE ");
    player::press("Shop");
    player::press("Tournament");
    EXPECT_TRUE(menu.screen().CheckActiveTab(TAB_GUI::START_BATTLE));  // it is still leaving
    menu.world.run(0.16f);
    EXPECT_EQ(gui.TabGUIContents[4]->CanvasGroupTab->alpha(), 1) << "its plates would show each other";
    menu.world.run(0.2f);
    EXPECT_EQ(shown(), "TOURNAMENT ");
    menu.world.run(0.4f);
    EXPECT_EQ(gui.TabGUIContents[0]->object().localPosition().y, 0);
    EXPECT_EQ(gui.TabGUIContents[0]->CanvasGroupTab->alpha(), 1);
}

TEST(MenuTabs, CardsAreMarkedUntilTheNewOneWasSeen) {
    constexpr CharacterSoldierKind kGunner{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER};
    Menu menu;
    menu.open();
    const CanvasGroup& mark =
        *static_cast<MenuGUIController&>(menu.screen()).MenuSelectTabs[3]->NotificationCanvasGroup;
    for (TAB_GUI where : {TAB_GUI::START_BATTLE, TAB_GUI::CARDS}) {
        menu.screen().SelectTab(where, false);
        menu.player.UnlockCharacterCard(kGunner);
        menu.screen().GetTabCardEquipment()->UnlockHideCardSlot(kGunner);
        menu.screen().RefreshLeftTab();
        EXPECT_EQ(mark.alpha(), where == TAB_GUI::START_BATTLE);
        for (TAB_GUI next : {TAB_GUI::CARDS, TAB_GUI::START_BATTLE}) menu.screen().SelectTab(next, false);
        EXPECT_EQ(mark.alpha(), 0);
    }
}

TEST(MenuTabs, HaveTheirLandAroundThemOnEveryScreen) {
    for (const Vec2 size : {Vec2{844, 390}, {820, 800}, {390, 844}}) {
        Menu menu;
        screen() = Screen::of(size.x, size.y, {.bottom = 14});
        menu.open();
        menu.screen().SelectTab(TAB_GUI::CARDS, false);
        menu.world.run(0.5f);
        const auto lands = menu.world.findAll<CoversScreen>();
        EXPECT_EQ(lands.size(), 2u);  // the hall is the cards' own
        for (const CoversScreen* land : lands) {
            const Rect area = land->object().rectangle()->worldBounds(), seen = screen().visible();
            EXPECT_TRUE(area.min.y <= seen.min.y && area.max.y >= seen.max.y) << size.x << " x " << size.y;
        }
    }
}

TEST(TopBar, ShowsTheProfile) {
    Menu menu;
    menu.open();
    EXPECT_EQ(player::text("LevelTxt"), "1");
    EXPECT_EQ(player::text("LevelXPTxt"), "0");
    EXPECT_EQ(player::text("LevelMaxXPTxt"), "100");
    EXPECT_EQ(player::text("TotalCardTxt"), join("5/", ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size()));
    EXPECT_EQ(player::text("StaminaTxt"), "25/25");
    EXPECT_EQ(menu.world.find("FullStaminaBtn"), nullptr);

    menu.player.AddStaminaForEnterBattle(-1);
    menu.screen().RefreshTopGUI();
    EXPECT_EQ(player::text("StaminaTxt"), "24/25");
    EXPECT_NE(menu.world.find("FullStaminaBtn"), nullptr);

    auto& bar = *static_cast<MenuGUIController&>(menu.screen()).TopGUIPanel_GC;
    for (auto [minute, second, shown] : {std::tuple{0, 5, "00:05"}, {10, 10, "10:10"}, {75, 3, "75:03"}}) {
        bar.UpdateNextEnergyTimeText(minute, second);
        EXPECT_EQ(player::text("NextEnergyTimeTxt"), shown);
    }
    bool isOver = false;
    bar.ProcessGainXp(20, 70, [&] { isOver = true; });
    EXPECT_EQ(player::text("LevelXPTxt"), "20");
    menu.world.run(0.5f);
    EXPECT_NEAR(std::stoi(player::text("LevelXPTxt")), 45, 2);
    menu.world.run(0.6f);
    EXPECT_EQ(player::text("LevelXPTxt"), "70");
    EXPECT_NEAR(bar.ProcessXp->size().x, 0.7f * bar.StaminaCoreImg->rectangle()->size().x,
                1);  // both as long when full
    EXPECT_FALSE(isOver);
    menu.world.run(0.3f);
    EXPECT_TRUE(isOver);

    menu.player.PlayerDataFile.Level = GAME_SETTING::MAX_PLAYER_LEVEL;
    menu.screen().RefreshTopGUI();
    EXPECT_EQ(player::text("LevelXPTxt"), player::text("LevelMaxXPTxt"));
    EXPECT_NEAR(bar.ProcessXp->size().x, bar.StaminaCoreImg->rectangle()->size().x, 1);
}

TEST(MenuSounds, EveryButtonIsHeardOnce) {
    Menu menu;
    menu.services.add<AudioController>();
    menu.services.add<IAPManagerController>();
    menu.open();
    SceneObject& late = menu.world.create("Late", &menu.screen().dragLayer());  // as the tabs of a picker are
    Rectangle::of(late).setSize({80, 80});
    late.add<Image>();
    late.add<Button>();
    int touched = 0;
    for (TAB_GUI tab : {TAB_GUI::SHOP, TAB_GUI::CARDS})
        for (Button* button : menu.world.findAll<Button>()) {
            menu.screen().SelectTab(tab, false);
            menu.world.run(1);
            const Vec2 place = button->object().rectangle()->worldBounds().center();
            if (!button->isInteractable || Input::hit(menu.world, place) != &button->object()) continue;
            player::press(place);
            const auto& heard = menu.world.system<AudioSystem>().voices();
            EXPECT_EQ(std::ranges::count(heard, AudioClipDefines::EFFECT_TAP_ON_BUTTON,
                                         [](const auto& voice) { return std::string_view(voice.clip->name); }),
                      1)
                << button->object().name() << " may need the tag NotAutoAddTouchDownComponent";
            menu.screen().dialogs()->HideAllDialog(nullptr, false);
            ++touched;
        }
    EXPECT_GT(touched, 40);
}

TEST(MenuShell, TheBackButtonClosesOneThingAfterTheOther) {
    Menu menu;
    menu.open();
    auto goesBack = [&] {
        const bool isTaken = menu.world.system<Input>().pressBack(menu.world);
        menu.world.run(1);
        return isTaken;
    };
    EXPECT_FALSE(goesBack());
    player::press("Shop");
    IDialogs& dialogs = *menu.screen().dialogs();
    dialogs.ShowProfileDialog(false);
    dialogs.ShowSettingDialog(false);
    menu.world.run(1);
    EXPECT_TRUE(goesBack());
    EXPECT_TRUE(dialogs.CheckIDialogActive(DIALOG_MENU_GUI::PROFILE_DIALOG));
    EXPECT_TRUE(goesBack());
    EXPECT_FALSE(dialogs.IsDialogActive());
    EXPECT_TRUE(menu.screen().CheckActiveTab(TAB_GUI::SHOP));
    EXPECT_TRUE(goesBack());
    EXPECT_TRUE(menu.screen().CheckActiveTab(TAB_GUI::START_BATTLE));
    EXPECT_FALSE(goesBack());

    dialogs.ShowLevelUp({2, false, {{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::LANCER}}}, false);
    menu.world.run(1);
    EXPECT_TRUE(goesBack());
    EXPECT_TRUE(dialogs.IsDialogActive()) << "he has not chosen yet";
}
