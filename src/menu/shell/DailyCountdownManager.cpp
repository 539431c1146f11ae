#include "menu/shell/DailyCountdownManager.h"

#include "engine/scene/ComponentTable.h"
#include "profile/PlayerData.h"

using namespace engine;

bool DailyCountdownManager::CheckNewDailyBonusAvaible() {
    return World::current().clock().localNow() >= PlayerData::Instance->PlayerDataFile.DailyDateDayBeginTimeData;
}

DateTime DailyCountdownManager::GetDailyDateThrehold() { return World::current().clock().localNow().endOfDay(); }

void DailyCountdownManager::StartCountDown() {
    counting_.stop();
    counting_ = start(countDown());
}

Routine DailyCountdownManager::countDown() {
    IMenuScreen& screen = menuScreen();
    for (;;) {
        IHomeTab& home = *screen.GetTabStartBattleGUI();
        home.UpdateDailyCooldownText();
        if (CheckNewDailyBonusAvaible() && !home.IsSearchingBattle()) break;  // it would cover the button to cancel
        co_await seconds(1);
    }
    const auto dialogs = screen.dialogs();
    dialogs->AddToQueue(DIALOG_MENU_GUI::DAILY_REWARD_DIALOG, [dialogs] {
        // Meanwhile it may have been claimed.
        if (CheckNewDailyBonusAvaible()) dialogs->ShowDailyRewardDialog({true}, true);
    });
}

COMPONENT(DailyCountdownManager) {}
