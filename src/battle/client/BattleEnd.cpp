// The end of a battle, as it is seen: who cheers, and what the player has won.
#include <utility>

#include "battle/client/ClientKingdom.h"
#include "battle/client/IBattleScreen.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkManager.h"
#include "battle/session/OuterDelayMethodController.h"
#include "engine/base/Log.h"
#include "names/GameSettings.h"
#include "services/AudioController.h"

void KingdomManagerClient::endSounds() {
    AudioController& audio = AudioController::get();
    audio.ResetAudioInGame();
    audio.StopCastleBreakFireSound();
}

void KingdomManagerClient::EndGameProcess(bool isWin) {
    constexpr float kUntilEndScreen = 3;  // seconds
    endSounds();
    AudioController::get().FadeOutMusic(kUntilEndScreen);
    (isWin ? home_ : enemy_)->Victory();
    (isWin ? enemy_ : home_)->Lose();

    if (std::exchange(isTitanWarning_, false)) IBattleScreen::current().StopWarningTitanAppearance(true);

    const GameManagerController& battle = *GameManagerController::Instance;
    const BattleResult& result = *BattleResult::Instance;
    const bool isReplay = battle.IsIntoReplayMode();
    IBattleScreen& screen = IBattleScreen::current();
    if (!isReplay) screen.AssignStatisticData(result.Statistics.GetFullStatisticData());
    screen.ResetSlots(home_->ClientID());
    screen.InitializeGUIEndBattle(isWin, home_->side().Scores, result.Bonus);
    battle.OuterDelayMethod_GC->AddNewDelayMethod(
        [isReplay] {
            if (NetworkManager* network = NetworkManager::Instance; network && !isReplay) network->StopConnecting();
            IBattleScreen::current().PlayEndBattleAnim();
        },
        kUntilEndScreen);
    if (GAME_SETTING::GAME_MODE == GAME_MODE::ONLINE) engine::log::info("<>===### Battle Real End Trip");
}
