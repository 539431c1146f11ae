#include "battle/session/BackgroundApplicationController.h"

#include <utility>

#include "battle/session/GameManagerController.h"
#include "names/GameSettings.h"
#include "names/VornUtil.h"
#include "profile/PlayerData.h"
#include "services/Analytics.h"

void BackgroundApplicationController::OnApplicationBackground(bool isInBackground) {
    GAME_MODE mode = GAME_SETTING::GAME_MODE;
    if (mode == GAME_MODE::REPLAY || mode == GAME_MODE::TUTORIAL) return;
    const double now = world().clock().uptime();  // a player can set the time of day
    if (isInBackground) {
        leftAt_ = now;
    } else if (leftAt_) {
        const double away = now - *std::exchange(leftAt_, std::nullopt);
        GameManagerController& battle = *GameManagerController::Instance;
        const bool isAgainstPlayer = !battle.Opponent_GC;
        if (away >= STAY_BATTLE_DURATION || (isAgainstPlayer && !VornUtil::CheckInternetConnection()))
            battle.ReturnToMenuFromGoToBackgroundState();
        else if (isAgainstPlayer)
            battle.CatchUp(away);
        IAnalytics::get().LogEventGMTOpen(VornUtil::GetGMTTimeWithStringFormat(), VornUtil::GetTimeZoneAnalytic());
        if (PlayerData* player = PlayerData::Instance)
            IAnalytics::get().LogEventDailyUserLevel(player->PlayerDataFile.Level);
    }
}
