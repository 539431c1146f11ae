#include "battle/session/BackgroundApplicationController.h"

#include "battle/session/GameManagerController.h"
#include "names/GameSettings.h"
#include "names/VornUtil.h"

void BackgroundApplicationController::OnApplicationBackground(bool isInBackground) {
    GAME_MODE mode = GAME_SETTING::GAME_MODE;
    if (mode == GAME_MODE::REPLAY || mode == GAME_MODE::TUTORIAL) return;
    engine::DateTime now = world().clock().utcNow();
    if (isInBackground) {
        BackgroundDateTime = now;
    } else if (BackgroundDateTime) {
        double away = (now - *BackgroundDateTime).totalSeconds();
        BackgroundDateTime.reset();
        GameManagerController& battle = *GameManagerController::Instance;
        if (away >= STAY_BATTLE_DURATION || !VornUtil::CheckInternetConnection())
            battle.ReturnToMenuFromGoToBackgroundState();
        if (battle.Screen_GC) battle.Screen_GC->LogEventReturned();
    }
}
