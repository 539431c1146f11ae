#include "menu/shell/MatchSearch.h"

#include <algorithm>
#include <utility>

#include "battle/session/NetworkManager.h"
#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "engine/scene/Browser.h"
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

constexpr float kUsualTime = 30;        // seconds of a search, until the service's region says otherwise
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
    timer_ = start(waitForComputer(world().cosmetic.below(minFindMatchTime, maxFindMatchTime)));
}

Routine MatchSearch::waitForComputer(int delay) {
    log::info("<>==### OFFLINE delayTime: ", delay);
    co_await seconds(static_cast<float>(delay));
    IAnalytics::get().LogEventCancelMatch(playerLevel());
    PlayOfflineMode();
}

// ---- a player ----

void MatchSearch::ConnectToServer() {
    const FirebaseModuleManagerController* services = FirebaseModuleManagerController::Instance;
    if (std::exchange(IsConnecting, true)) return;
    if (services && services->Realtime) connecting_ = start(connect());
    timer_ = start(waitForPlayer(kUsualTime));
}

// The other one doesn't wait for long, so a page that is still loading meets nobody yet.
Routine MatchSearch::connect() {
    co_await seconds(kBeforeConnect);
    const Browser& browser = world().part<Browser>();
    co_await until([&browser] { return !browser.isFetching(); });
    const FirebaseModuleManagerController& services = *FirebaseModuleManagerController::Instance;
    if (!NetworkManager::Instance) world().create("NetworkManager").add<NetworkManager>();
    NetworkManager& network = *NetworkManager::Instance;
    network.setService(services.Realtime);
    network.Settings = services.RemoteConfig_GC->GetMatchmaking();
    network.Settings.IsMeeting = IsMeeting;
    if (IsMeeting) network.Settings.MeetingWord = MeetingWord;
    network.OnWaitingTimeKnown = [self = Ref(this)](float seconds) {
        if (self) self->ConnectToServerWithWaitingTimeRegion(seconds);
    };
    network.ConnectToServer([self = Ref(this)] {
        if (!self) return;
        GAME_SETTING::GAME_MODE = GAME_MODE::ONLINE;
        self->UpdatePlayerSceneData();
        self->OnMatchFound();
    });
}

void MatchSearch::ConnectToServerWithWaitingTimeRegion(float seconds) {
    if (!IsConnecting) return;
    timer_.stop();
    timer_ = start(waitForPlayer(seconds));
}

Routine MatchSearch::waitForPlayer(float duration) {
    IAnalytics::get().LogEventCallMatch(playerLevel());
    log::info("<>==### ProcessSearchOnline duration: ", duration);
    co_await seconds(duration);
    if (IsMeeting) co_return;
    CancelFindingOnlineMatch();
    PlayOfflineMode();
}

// The next search begins with a new manager.
void MatchSearch::CancelFindingOnlineMatch() {
    IAnalytics::get().LogEventCancelMatch(playerLevel());
    IsConnecting = false;
    connecting_.stop();
    if (NetworkManager* network = NetworkManager::Instance) {
        network->CancelFindMatch();
        network->DestroyGameObject();
    }
}

void MatchSearch::CancelFindingMatch() {
    if (isLeaving_) return;
    CancelFindingOnlineMatch();
    timer_.stop();
}

// ---- into the battle ----

void MatchSearch::PlayOfflineMode() {
    GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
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
    timer_.stop();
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
