#include "menu/shell/StaminaBattleController.h"

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"

void StaminaBattleController::StartStaminaBattleControllerUpdate(MenuTopPanelController& display) {
    if (!refilling_.isRunning()) refilling_ = start(refill(display));
}

bool StaminaBattleController::CheckEnoughStaminaForBattle() const {
    return PlayerData::Instance->PlayerDataFile.RemainStaminaForEnterBattle >=
           DesignHelper::GetDesignStaminaCostPerBattle();
}

engine::Routine StaminaBattleController::refill(MenuTopPanelController& display) {
    PlayerData& player = *PlayerData::Instance;
    SavedPlayerData& profile = player.PlayerDataFile;
    const int period = DesignHelper::GetDesignStaminaRefillMinutes() * 60;  // seconds
    for (;;) {
        player.forgetFuture();  // the player can set the clock back at any time
        const engine::DateTime now = world().clock().utcNow();
        const auto elapsed = (now - profile.LastestTimeGiveStamina).wholeSeconds();
        if (elapsed >= period) {
            const auto points = std::min<std::int64_t>(elapsed / period, profile.MaxRemainStaminaForEnterBattle);
            player.AddStaminaForEnterBattle(static_cast<int>(points));
            profile.LastestTimeGiveStamina = now;  // what is left of a period is lost
            display.UpdateStaminaGUI(profile.RemainStaminaForEnterBattle, profile.MaxRemainStaminaForEnterBattle);
        }
        const int left = period - static_cast<int>(elapsed >= period ? 0 : elapsed);
        display.UpdateNextEnergyTimeText(left / 60, left % 60);
        co_await engine::seconds(1);
    }
}

COMPONENT(StaminaBattleController) {}
