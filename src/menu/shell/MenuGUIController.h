#pragma once
// The screen of the menu: five tabs with their buttons, the bar on top, and the dialogs over them.
#include <array>
#include <bitset>

#include "menu/shell/DialogController.h"
#include "menu/shell/FreeBaseDialog.h"
#include "menu/shell/MenuSelectTab.h"
#include "menu/shell/MenuTopPanelController.h"
#include "menu/shell/TabGUI.h"
#include "menu/shell/TutorialMenuController.h"
#include "services/ChangingSettings.h"

class MenuGUIController : public VornGameObject, public IMenuScreen {
public:
    void Initialize();
    void update(float dt) override;

    engine::Checked<IDialogs> dialogs() override { return DialogPnl; }
    engine::Checked<IHomeTab> GetTabStartBattleGUI() override { return tab<IHomeTab>(TAB_GUI::START_BATTLE); }
    engine::Checked<ICardsTab> GetTabCardEquipment() override { return tab<ICardsTab>(TAB_GUI::CARDS); }
    engine::Checked<IShopTab> GetTabShopGUI() override { return tab<IShopTab>(TAB_GUI::SHOP); }
    engine::Checked<ILesson> lesson() override { return isLesson() ? Lesson : nullptr; }

    void SelectTab(TAB_GUI tab, bool isAnim) override;
    void OnTabPressed(TAB_GUI tab);
    void SelectUpTab();  // the one above in the bar, if there is one
    void SelectDownTab();
    // While one tab makes room for another it is the old one until that has gone.
    bool CheckActiveTab(TAB_GUI tab) const override { return shownTab_ == tab; }

    void RefreshTopGUI() override;
    void RefreshLeftTab() override;
    void SetTabBarEnabled(bool isEnabled) override { LeftTabDeactivePnl->catchesTouches = !isEnabled; }
    void HideDialog(bool isAnim) override;

    void DisplayDeActiveDialog(MENU_BLOCKER who, bool isActive) override;
    bool IsBlocked() const override;

    void ShowLogin(const LoginArguments& arguments) override;
    void ShowLostConnection() override;

    void FlyToPurse(CURRENCY kind, int amount, engine::Vec3 from, float delay) override {
        TopGUIPanel_GC->purse(kind).Receive(amount, from, delay);
    }
    void FlyToTab(TAB_GUI tab, const engine::Image& thing, float delay) override;
    engine::SceneObject& dragLayer() override { return *DragLayer; }

    // Both in the order of TAB_GUI.
    std::array<MenuSelectTab*, engine::enumCount<TAB_GUI>> MenuSelectTabs{};
    std::array<TabGUI*, engine::enumCount<TAB_GUI>> TabGUIContents{};
    MenuTopPanelController* TopGUIPanel_GC = nullptr;
    DialogController* DialogPnl = nullptr;
    TutorialMenuController* Lesson = nullptr;
    FreeBaseDialog *LoginDialog_GO = nullptr, *LostConnectionDialog_GO = nullptr, *VertifyDialog_GO = nullptr,
                   *VersionUpdateDialog_GO = nullptr;
    engine::SceneObject *DeActivePnl = nullptr, *DragLayer = nullptr;
    engine::SceneObject* TabHighlight = nullptr;  // the lesson's light around the button of the home tab
    engine::Image* LeftTabDeactivePnl = nullptr;  // over the tab bar
    engine::Rectangle* ColumnPnl = nullptr;       // the whole tab bar, which keeps to the edge of a wide screen

private:
    static bool isLesson() { return GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL; }
    template <class Tab>
    Tab* tab(TAB_GUI id) const {
        return dynamic_cast<Tab*>(TabGUIContents[static_cast<std::size_t>(id)]);
    }
    MenuSelectTab& button(TAB_GUI id) const { return *MenuSelectTabs[static_cast<std::size_t>(id)]; }
    TabGUI& content(TAB_GUI id) const { return *TabGUIContents[static_cast<std::size_t>(id)]; }
    std::array<FreeBaseDialog*, 4> freeDialogs() const {
        return {LoginDialog_GO, LostConnectionDialog_GO, VertifyDialog_GO, VersionUpdateDialog_GO};
    }

    std::bitset<engine::enumCount<MENU_BLOCKER>> blockers_;
    TAB_GUI selectedTab_{}, shownTab_{};  // whose button is pushed out, and whose content is there
};
