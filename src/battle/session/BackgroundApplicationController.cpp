#include "battle/session/BackgroundApplicationController.h"

#include <utility>

#include "battle/session/GameManagerController.h"
#include "profile/PlayerData.h"
#include "services/Analytics.h"
#include "services/DeviceUtil.h"

void BackgroundApplicationController::OnApplicationBackground(bool isInBackground) {
    GameManagerController& battle = *GameManagerController::Instance;
    if (!battle.kind().isInEarnest()) return;
    const double now = world().clock().uptime();  // a player can set the time of day
    if (isInBackground) {
        leftAt_ = now;
    } else if (leftAt_) {
        const double away = now - *std::exchange(leftAt_, std::nullopt);
        const bool isAgainstPlayer = !battle.Opponent_GC;
        if (away >= STAY_BATTLE_DURATION || (isAgainstPlayer && !VornUtil::CheckInternetConnection()))
            battle.ReturnToMenuFromGoToBackgroundState();
        else if (isAgainstPlayer)
            battle.CatchUp(static_cast<int>(away / engine::kStep));
        IAnalytics::get().LogEventGMTOpen(VornUtil::GetGMTTimeWithStringFormat(), VornUtil::GetTimeZoneAnalytic());
        if (PlayerData* player = PlayerData::Instance)
            IAnalytics::get().LogEventDailyUserLevel(player->PlayerDataFile.Level);
    }
}
