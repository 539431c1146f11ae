// The end of a battle, as it is seen: who cheers, and what the player has won.
#include <utility>

#include "battle/client/ClientKingdom.h"
#include "battle/client/IBattleScreen.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkManager.h"
#include "battle/session/OuterDelayMethodController.h"
#include "engine/base/Log.h"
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
    const bool isReplay = battle.kind().isReplay();
    IBattleScreen::current().ResetSlots(home_->ClientID());
    const auto after = [&](float seconds, OuterDelayMethodController::Method method) {
        battle.OuterDelayMethod_GC->AddNewDelayMethod(std::move(method), seconds);
    };
    // The frame in which a battle ends has enough to do, so what its end will show is made ready after it, bit by bit.
    if (!isReplay)
        after(0.2f, [] {
            IBattleScreen::current().AssignStatisticData(BattleResult::Instance->Statistics.GetFullStatisticData());
        });
    after(0.4f, [this, isWin] {
        IBattleScreen::current().InitializeGUIEndBattle(isWin, home_->side().Scores, BattleResult::Instance->Bonus);
    });
    after(kUntilEndScreen, [isReplay] {
        if (NetworkManager* network = NetworkManager::Instance; network && !isReplay) network->StopConnecting();
        IBattleScreen::current().PlayEndBattleAnim();
    });
    if (battle.kind().isOnline()) engine::log::info("<>===### Battle Real End Trip");
}
