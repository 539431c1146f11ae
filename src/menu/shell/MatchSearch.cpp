#include "menu/shell/MatchSearch.h"

#include <algorithm>
#include <utility>

#include "battle/session/NetworkManager.h"
#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "engine/scene/Browser.h"
#include "names/GameSettings.h"
#include "names/TextIds.h"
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
constexpr float kFriendFirst = 8;       // seconds for the friend of the last battle to search too
constexpr float kFriendComes = 4;       // seconds; then he may not know that he has to

int playerLevel() { return PlayerData::Instance->PlayerDataFile.Level; }

bool isAgainstComputer(const DesignHelper::FindMatchOdds& odds, int roll) {
    return odds.aiPercent <= odds.humanPercent ? roll < odds.aiPercent : roll > odds.humanPercent;
}

}  // namespace

void MatchSearch::StartFindingMatchProcessing() {
    if (IsMeeting) return ConnectToServer();
    if (MeetingWord->empty() || !OpponentSearch::giveFriendHisTurn()) return findAnybody(0);
    if (std::exchange(IsConnecting, true)) return;
    isFriendFirst_ = true;
    connecting_ = start(findFriendFirst());
}

void MatchSearch::findAnybody(float before) {
    isFriendFirst_ = false;
    const DesignHelper::FindMatchOdds odds = DesignHelper::GetDesignFindMatchPercent(playerLevel());
    const int roll = world().cosmetic.within(1, 100);
    const bool isAi = isAgainstComputer(odds, roll);
    log::info("<>==### aiPercent: ", odds.aiPercent, " realPercent: ", odds.humanPercent, " isAi: ", isAi,
              " Random: ", roll);
    if (isAi)
        ConnectToServerToPlayOffline(odds.leastWait, odds.longestWait, before);
    else
        ConnectToServer();
}

// ---- a friend ----

Routine MatchSearch::findFriendFirst() {
    co_await seconds(kBeforeConnect);
    beginSearch(true);
    const double end = world().time() + kFriendFirst;
    co_await until([this, end] {
        const NetworkManager* network = NetworkManager::Instance;
        return isLeaving_ || !network || (world().time() >= end && !network->Search_GC->hasCompany());
    });
    if (isLeaving_) co_return;
    endSearch();
    findAnybody(kFriendFirst);
}

// One that goes on behind the loading screen may be for somebody else by now.
bool MatchSearch::IsForFriend() {
    const NetworkManager* network = NetworkManager::Instance;
    return network ? network->Search_GC->Settings.isForFriend() : IsMeeting || isFriendFirst_;
}

std::string_view MatchSearch::FriendsText(World& world, float waited) {
    using ID = LANGUAGE_TEXT_ID;
    const NetworkManager* network = NetworkManager::Instance;
    const Browser& browser = world.part<Browser>();
    auto text = [&] {
        if (network && network->Search_GC->hasCompany()) return ID::FRIEND_IS_HERE;
        if (browser.isFetching()) return ID::GAME_IS_LOADING;
        if (!IsMeeting || waited < kFriendComes) return ID::FRIEND_SEARCH;
        if (browser.isPage()) return ID::FRIENDS_LINK;
        return MeetingWord->empty() ? ID::FRIEND_SEARCH : ID::FRIENDS_WORD;
    };
    return DesignHelper::GetDesignText(text());
}

// ---- the computer, after as long as a player might take ----

void MatchSearch::ConnectToServerToPlayOffline(int minFindMatchTime, int maxFindMatchTime, float before) {
    if (std::exchange(IsConnecting, true)) return;
    IAnalytics::get().LogEventCallMatch(playerLevel());
    const auto delay = static_cast<float>(world().cosmetic.below(minFindMatchTime, maxFindMatchTime));
    connecting_ = start(waitForComputer(std::max(delay - before, 0.0f)));
}

Routine MatchSearch::waitForComputer(float delay) {
    log::info("<>==### OFFLINE delayTime: ", delay);
    co_await seconds(delay);
    IAnalytics::get().LogEventCancelMatch(playerLevel());
    PlayOfflineMode();
}

// ---- a player ----

void MatchSearch::ConnectToServer() {
    if (!std::exchange(IsConnecting, true)) connecting_ = start(connect());
}

Routine MatchSearch::connect() {
    co_await seconds(kBeforeConnect);
    beginSearch(IsMeeting);
}

void MatchSearch::beginSearch(bool isForFriend) {
    const FirebaseModuleManagerController* services = FirebaseModuleManagerController::Instance;
    if (!NetworkManager::Instance) world().create("NetworkManager").add<NetworkManager>();
    NetworkManager& network = *NetworkManager::Instance;
    if (services) network.setService(services->Realtime);
    OpponentSearch& search = *network.Search_GC;
    if (services) search.Settings = services->RemoteConfig_GC->GetMatchmaking();
    search.Settings.IsMeeting = IsMeeting;
    if (isForFriend) search.Settings.MeetingWord = MeetingWord;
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
    connecting_.stop();
    endSearch();
}

void MatchSearch::endSearch() {
    IsConnecting = false;
    if (NetworkManager* network = NetworkManager::Instance) {
        network->CancelFindMatch();
        network->DestroyGameObject();
    }
}

// ---- into the battle ----

void MatchSearch::PlayOfflineMode() { Play(GAME_MODE::OFFLINE); }

void MatchSearch::Play(GAME_MODE mode) {
    if (mode == GAME_MODE::OFFLINE) isFriendFirst_ = false;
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
