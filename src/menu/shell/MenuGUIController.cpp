#include "menu/shell/MenuGUIController.h"

#include "engine/controls/Button.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Screen.h"
#include "menu/shell/FloatingItems.h"
#include "services/AudioController.h"

namespace {
constexpr int kHomeStep = 4;  // of the lesson: the player goes to the home tab
}

void MenuGUIController::Initialize() {
    RefreshTopGUI();
    DialogPnl->Initialize();
    for (FreeBaseDialog* dialog : freeDialogs()) {
        if (!dialog) continue;
        dialog->Initialize();
        dialog->HideDialog(nullptr, false);
    }
    for (TabGUI* tab : TabGUIContents) tab->Initialize();
    for (MenuSelectTab* button : MenuSelectTabs) button->Close(false);
    SetTabBarEnabled(true);
    Lesson->Initialize(*this, *TabHighlight, isLesson());
    SelectTab(isLesson() ? TAB_GUI::CARDS : TAB_GUI::START_BATTLE, false);
    RefreshLeftTab();
}

// So the tabs' contents stand in the middle of what is left.
void MenuGUIController::update(float) { ColumnPnl->setAnchoredPosition({-engine::screen().margin, 0}); }

void MenuGUIController::RefreshTopGUI() {
    TopGUIPanel_GC->RefreshMenuTopPanelInfo(*PlayerData::Instance);
    if (IShopTab* shop = GetTabShopGUI()) shop->RefreshPrices();
}

// ---- tabs ----

void MenuGUIController::SelectTab(TAB_GUI next, bool isAnim) {
    ICardsTab* cards = GetTabCardEquipment();
    if (cards && selectedTab_ == TAB_GUI::CARDS && next != TAB_GUI::CARDS) cards->DisplayNewUnitEffect(false);
    button(selectedTab_).Close(isAnim && next != selectedTab_);  // the open one pops out again
    button(next).Open(isAnim);
    // From every other tab the way back leads home.
    button(TAB_GUI::START_BATTLE).object().component<engine::Button>()->closes =
        next != TAB_GUI::START_BATTLE && !isLesson();
    if (next == TAB_GUI::CARDS) button(next).StopNotification();
    if (next == selectedTab_) return;
    selectedTab_ = next;
    auto open = [this, next, isAnim] {
        shownTab_ = next;
        content(next).Open(nullptr, isAnim);
    };
    content(shownTab_).Close(open, isAnim);
}

void MenuGUIController::OnTabPressed(TAB_GUI tab) {
    if (isLesson()) {
        if (tab != TAB_GUI::START_BATTLE || !Lesson->IsInStep(kHomeStep)) return;
        Lesson->CompleteTutStep();
    }
    AudioController::get().PlayButtonSound();
    SelectTab(tab, true);
}

void MenuGUIController::SelectUpTab() {
    if (selectedTab_ != TAB_GUI{}) SelectTab(static_cast<TAB_GUI>(static_cast<int>(selectedTab_) - 1), true);
}

void MenuGUIController::SelectDownTab() {
    const int next = static_cast<int>(selectedTab_) + 1;
    if (next < engine::enumCount<TAB_GUI>) SelectTab(static_cast<TAB_GUI>(next), true);
}

void MenuGUIController::RefreshLeftTab() {
    if (!PlayerData::Instance->HasNewUnit()) return button(TAB_GUI::CARDS).StopNotification();
    if (selectedTab_ != TAB_GUI::CARDS) button(TAB_GUI::CARDS).ShowNotification();  // else he sees them
    if (ICardsTab* cards = GetTabCardEquipment()) cards->DisplayNewUnitEffect(true);
}

void MenuGUIController::FlyToTab(TAB_GUI tab, const engine::Image& thing, float delay) {
    MenuSelectTab& goal = button(tab);
    flyAway(thing, {goal.ContentGUI->position(), delay}, [&goal] { goal.Nod(); });
}

// ---- dialogs ----

void MenuGUIController::HideDialog(bool isAnim) {
    Action next;
    if (isLesson() && DialogPnl->CheckIDialogActive(DIALOG_MENU_GUI::DETAIL_INFO_DIALOG))
        next = [this] { Lesson->DisplayTutorial(); };
    DialogPnl->HideDialog(next, isAnim);
}

void MenuGUIController::DisplayDeActiveDialog(MENU_BLOCKER who, bool isActive) {
    blockers_.set(static_cast<std::size_t>(who), isActive);
    DeActivePnl->setActive(blockers_.any());
}

bool MenuGUIController::IsBlocked() const {
    for (const FreeBaseDialog* dialog : freeDialogs())
        if (dialog && dialog->IsActive) return true;
    return blockers_.any();
}

void MenuGUIController::ShowLogin(const LoginArguments& arguments) {
    if (auto* login = dynamic_cast<ITakes<LoginArguments>*>(LoginDialog_GO)) {
        login->AssignData(arguments);
        LoginDialog_GO->ShowDialog(nullptr, true);
    }
}

void MenuGUIController::ShowLostConnection() {
    if (LostConnectionDialog_GO) LostConnectionDialog_GO->ShowDialog(nullptr, true);
}

COMPONENT(MenuGUIController) {
    NEEDS(MenuSelectTabs, TabGUIContents, TopGUIPanel_GC, DialogPnl, DeActivePnl, DragLayer, LeftTabDeactivePnl, Lesson,
          TabHighlight, ColumnPnl);
    TAKES(LoginDialog_GO, LostConnectionDialog_GO, VertifyDialog_GO, VersionUpdateDialog_GO);
    HANDLES(OnTabPressed);
}
