/*
 * Builds the rows once from the player's achievements, then refreshes and sorts them by sortKey
 * before each show. The content holds lines and rows by turns with a line at both ends, and the
 * sorting relies on that pattern. A row that pays gems calls back to raise DeactivePnl while its
 * effect runs, and a row that was claimed reports it so that another row can follow.
 */
#include "menu/cards/AchievementDialogController.h"

#include <utility>

#include "engine/scene/ComponentTable.h"
#include "names/VornUtil.h"
#include "profile/AchievementManagerController.h"

using namespace engine;

void AchievementDialogController::Initialize() {
    IDialogGUIPanel::Initialize();
    SetEnableDeactivePnl(false);
    for (const AchievementData& entry : AchievementManagerController::Instance->PlayerAchievements()) {
        AchieveGUILinePrefab->spawn(QuestScrollViewSlotContent);
        auto slot =
            AchievementGUISlotPrefab->spawn(QuestScrollViewSlotContent).component<AchievementGUISlotController>();
        slot->Initialize(*this, static_cast<ACHIEVEMENT>(entry.AchievementID));
        _AchievementGUISlots.push_back(slot);
    }
    AchieveGUILinePrefab->spawn(QuestScrollViewSlotContent);
}

void AchievementDialogController::PrepareShowDialog() {
    QuestScrollView->setNormalizedPosition({0, 1});
    for (AchievementGUISlotController* slot : _AchievementGUISlots) slot->RefreshGUI();
    SortAchievementSlots();
}

// The lines between the rows keep their places.
void AchievementDialogController::SortAchievementSlots() {
    auto& slots = _AchievementGUISlots;
    VornUtil::ExchangeSort(slots, [](const auto* a, const auto* b) { return a->sortKey() > b->sortKey(); });
    for (std::size_t i = 0; i < slots.size(); ++i) {
        SceneObject& row = slots[i]->object();
        // Row i belongs at child 2i + 1, between two lines. With from 5 and to 1, the row moves to
        // 1 and pushes the other to 2; sending that one to 5 brings everything between them back
        // to its place.
        const int from = row.siblingIndex(), to = static_cast<int>(2 * i + 1);
        SceneObject& there = *QuestScrollViewSlotContent->child(to);
        row.setSiblingIndex(to);
        there.setSiblingIndex(from);
    }
}

void AchievementDialogController::HideDialog(Action callback, bool isAnim) {
    IMenuScreen& screen = menuScreen();
    if (screen.CheckActiveTab(TAB_GUI::START_BATTLE)) screen.GetTabStartBattleGUI()->RefreshAchievementNotification();
    IDialogGUIPanel::HideDialog(std::move(callback), isAnim);
}

void AchievementDialogController::OnBtnCloseBtnTouch() {
    // The close button does nothing while DeactivePnl is up, so a row can finish its reward effect
    // first.
    if (!DeactivePnl->isActiveSelf()) menuScreen().HideDialog(true);
}

// The wealthy one counts the gems that any other may have paid.
void AchievementDialogController::OnClaimRewardAchievementCallback(ACHIEVEMENT achievementID) {
    // Its own row repaints itself, at once or at the end of its effect; a refresh from here would
    // break into that effect.
    if (achievementID == ACHIEVEMENT::THE_WEALTHY) return;
    for (AchievementGUISlotController* slot : _AchievementGUISlots)
        if (slot->ID() == ACHIEVEMENT::THE_WEALTHY) slot->RefreshGUI();
}

COMPONENT(AchievementDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(QuestScrollView, QuestScrollViewSlotContent, DeactivePnl);
    TAKES(AchievementGUISlotPrefab, AchieveGUILinePrefab);
    HANDLES(OnBtnCloseBtnTouch);
}
