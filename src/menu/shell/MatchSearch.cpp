#include "menu/shell/MatchSearch.h"

#include <algorithm>
#include <utility>

#include "battle/session/NetworkManager.h"
#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "names/GameSettings.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/RealtimeService.h"
#include "online/client/RemoteConfigController.h"
#include "profile/AchievementManagerController.h"
#include "profile/PlayerData.h"
#include "services/Analytics.h"
#include "services/AudioController.h"
#include "services/ChangingSettings.h"
#include "services/ISceneLoader.h"

using namespace engine;

namespace {

constexpr float kBeforeConnect = 0.1f;  // seconds, in which what is left of an earlier search goes

int playerLevel() { return PlayerData::Instance->PlayerDataFile.Level; }

bool isAgainstComputer(const DesignHelper::FindMatchOdds& odds, int roll) {
    return odds.aiPercent <= odds.humanPercent ? roll < odds.aiPercent : roll > odds.humanPercent;
}

}  // namespace

void MatchSearch::StartFindingMatchProcessing() {
    if (IsMeeting) return ConnectToServer();
    const DesignHelper::FindMatchOdds odds = DesignHelper::GetDesignFindMatchPercent(playerLevel());
    const int roll = world().cosmetic.within(1, 100);
    const bool isAi = isAgainstComputer(odds, roll);
    log::info("<>==### aiPercent: ", odds.aiPercent, " realPercent: ", odds.humanPercent, " isAi: ", isAi,
              " Random: ", roll);
    if (isAi)
        ConnectToServerToPlayOffline(odds.leastWait, odds.longestWait);
    else
        ConnectToServer();
}

// ---- the computer, after as long as a player might take ----

void MatchSearch::ConnectToServerToPlayOffline(int minFindMatchTime, int maxFindMatchTime) {
    if (std::exchange(IsConnecting, true)) return;
    IAnalytics::get().LogEventCallMatch(playerLevel());
    connecting_ = start(waitForComputer(world().cosmetic.below(minFindMatchTime, maxFindMatchTime)));
}

Routine MatchSearch::waitForComputer(int delay) {
    log::info("<>==### OFFLINE delayTime: ", delay);
    co_await seconds(static_cast<float>(delay));
    IAnalytics::get().LogEventCancelMatch(playerLevel());
    PlayOfflineMode();
}

// ---- a player ----

void MatchSearch::ConnectToServer() {
    if (!std::exchange(IsConnecting, true)) connecting_ = start(connect());
}

Routine MatchSearch::connect() {
    co_await seconds(kBeforeConnect);
    const FirebaseModuleManagerController* services = FirebaseModuleManagerController::Instance;
    if (!NetworkManager::Instance) world().create("NetworkManager").add<NetworkManager>();
    NetworkManager& network = *NetworkManager::Instance;
    if (services) network.setService(services->Realtime);
    OpponentSearch& search = *network.Search_GC;
    if (services) search.Settings = services->RemoteConfig_GC->GetMatchmaking();
    search.Settings.IsMeeting = IsMeeting;
    if (IsMeeting) search.Settings.MeetingWord = MeetingWord;
    search.OnDurationKnown = [](float seconds) {
        IAnalytics::get().LogEventCallMatch(playerLevel());
        log::info("<>==### ProcessSearchOnline duration: ", seconds);
    };
    network.ConnectToServer([self = Ref(this)](GAME_MODE mode) {
        if (!self) return;
        if (mode == GAME_MODE::OFFLINE) IAnalytics::get().LogEventCancelMatch(playerLevel());
        self->Play(mode);
    });
}

// The next search begins with a new manager.
void MatchSearch::CancelFindingMatch() {
    if (isLeaving_) return;
    IAnalytics::get().LogEventCancelMatch(playerLevel());
    IsConnecting = false;
    connecting_.stop();
    if (NetworkManager* network = NetworkManager::Instance) {
        network->CancelFindMatch();
        network->DestroyGameObject();
    }
}

// ---- into the battle ----

void MatchSearch::PlayOfflineMode() { Play(GAME_MODE::OFFLINE); }

void MatchSearch::Play(GAME_MODE mode) {
    GAME_SETTING::GAME_MODE = mode;
    UpdatePlayerSceneData();
    OnMatchFound();
}

void MatchSearch::UpdatePlayerSceneData() {
    const PlayerData& player = *PlayerData::Instance;
    const PlayerDecks& decks = player.PlayerDecksData;
    const SoldierEquippedSlotDeck& deck = decks.Decks[std::min<std::size_t>(decks.DeckActiveIndex, kDecks - 1)];
    for (std::size_t i = 0; i < kDeckSlots; ++i)
        PLAYER_SCENE_DATA::SLOTS.get()[i] = player.GetDataSoldierWithSkinAndTalents(deck.RACES[i], deck.CLASSES[i]);
}

void MatchSearch::ReportDeck(std::size_t cards) {
    for (std::size_t i = 0; i < cards; ++i) {
        const CharacterSoldierKind& kind = PLAYER_SCENE_DATA::SLOTS.get()[i];
        const Ser_Soldier& unit = DesignHelper::GetDesignSoldierData(kind.SoldierRace, kind.SoldierClass, 1);
        IAnalytics::get().LogEventHeroBattle(playerLevel(),
                                             DesignHelper::GetDesignLanguageSoldierName(unit.SoldierNameTxtID));
    }
}

void MatchSearch::OnMatchFound() {
    if (std::exchange(isLeaving_, true)) return;
    IsConnecting = false;
    AchievementManagerController::Instance->ReportEnterBattle();
    IAnalytics& analytics = IAnalytics::get();
    if (GAME_SETTING::GAME_MODE == GAME_MODE::ONLINE)
        analytics.LogEventReturnRealUser(playerLevel());
    else
        analytics.LogEventReturnBotUser(playerLevel());
    ReportDeck(kDeckSlots);
    log::info("<>==### MATCH FOUND ENTER: ", GAME_SETTING::GAME_MODE.get());
    ISceneLoader::open(SCENE_NAME::GAMEPLAY);
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_FINDING_MATCH_ENTER_LOADING);
}
