#include "battle/session/OpponentSearch.h"

#include <algorithm>
#include <cmath>

#include "battle/session/BattleVersion.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkManager.h"
#include "engine/base/Log.h"
#include "engine/scene/Browser.h"
#include "engine/scene/TexturePages.h"
#include "names/GameSettings.h"
#include "profile/PlayerData.h"
#include "services/ChangingSettings.h"
#include "services/ISceneLoader.h"

namespace {
constexpr std::string_view kRegions[] = {"eu", "us", "asia", "jp", "au", "usw", "sa", "cae", "kr", "in"};
constexpr float kUsualTime = 30;       // seconds of a search, until its region is known
constexpr float kUsualTimeThere = 35;  // in a region without a setting of its own
constexpr int kFriends = 1000;         // the level of rooms in which friends meet: nobody's own is near it

bool isRegion(std::string_view code) { return std::ranges::find(kRegions, code) != std::end(kRegions); }
}  // namespace

void OpponentSearch::begin(IRealtimeService* service, std::function<void(GAME_MODE)> onEnd) {
    service_ = service;
    onEnd_ = std::move(onEnd);
    isRunning_ = true;
    isMatched_ = false;
    last(kUsualTime);
    if (service_) searching_ = start(beginWithPictures());
}

void OpponentSearch::last(float seconds) {
    ends_ = world().time() + seconds;
    if (OnDurationKnown) OnDurationKnown(seconds);
}

void OpponentSearch::cancel() {
    searching_.stop();
    isRunning_ = false;
    onEnd_ = nullptr;
    if (!service_) return;
    if (service_->isConnected() || service_->isConnecting())
        service_->disconnect();
    else
        service_->leaveRoom();
}

// A stranger doesn't wait for long, so a page that is still loading meets none yet. Friends with a word find each other
// meanwhile.
engine::Routine OpponentSearch::beginWithPictures() {
    const engine::Browser& browser = world().part<engine::Browser>();
    if (Settings.MeetingWord.empty()) co_await engine::until([&browser] { return !browser.isFetching(); });
    connect();
}

void OpponentSearch::connect() {
    engine::log::info("<>=+### Connected: ", service_->isConnected());
    if (service_->isConnected()) {
        service_->reconnect();
        return;
    }
    std::vector<std::string> regions = {"us"};
    std::string names = regions[0];
    for (const std::string& code : Settings.PreferredRegions) {
        engine::log::info("<>==##: ConfigBestRegion in Remote: ", code);
        if (!isRegion(code) || std::ranges::find(regions, code) != regions.end()) continue;
        regions.push_back(code);
        names += ", " + code;
    }
    engine::log::info("<>==###ConfigBestRegion: ", names);
    service_->connect(engine::join("1.0.0.", GAME_SETTING::LASTEST_VERSION, '.', kBattleVersion), regions);
}

// ---- rooms ----

void OpponentSearch::onLobby() {
    if (!isRunning_) return;
    if (!std::exchange(hasRegion_, true)) last(GetConfigWaitingDurationInRegion());
    JoinToCustomRoom();
}

float OpponentSearch::GetConfigWaitingDurationInRegion() const {
    std::string region = service_ ? service_->region() : "us";
    std::string key = engine::join("wait_time_", isRegion(region) ? region : "us");
    float seconds = kUsualTimeThere;
    for (const auto& [name, value] : Settings.WaitingBattleTimes)
        if (name == key) seconds = value;
    seconds = std::floor(seconds);
    engine::log::info("<>==### GetConfigWaitingDurationInRegion Chosen region: ", key, " WaitingTime: ", seconds);
    return seconds;
}

int OpponentSearch::roomLevel() const {
    if (Settings.isForFriend()) return kFriends;
    const PlayerData* player = PlayerData::Instance;
    return player ? player->PlayerDataFile.Level : 1;
}

std::string OpponentSearch::lobby() const {
    return Settings.MeetingWord.empty() ? std::string(IRealtimeService::kUsualLobby) : Settings.MeetingWord;
}

float OpponentSearch::someWaitingTime() {
    return WaitingTimeList[static_cast<std::size_t>(
        world().cosmetic.below(0, static_cast<int>(WaitingTimeList.size())))];
}

// A connection that comes back in the middle of a battle looks for nobody new.
void OpponentSearch::JoinToCustomRoom() {
    if (isMatched_) return;
    engine::log::info("<>==### JOIN CUSTOM ROOM: ");
    if (!searching_.isRunning()) searching_ = start(FindingAvailableRoom());
}

void OpponentSearch::JoinCustomRandomRoom() {
    int level = roomLevel(), offset = Settings.OffsetLevel;
    service_->joinRandomRoom(lobby(), engine::join("C0 <= ", level + offset, " AND C0 >= ", level - offset));
}

// Looks for somebody's room, then holds one of its own for a while, and so on. Two searchers who do the same at the
// same time part by the random waits. The room notices end it. A friend has nobody else to find, so one of the two
// always holds a room.
engine::Routine OpponentSearch::FindingAvailableRoom() {
    for (;;) {
        co_await engine::until([this] { return service_->isInLobby(); });
        hasNoRoom_ = false;
        JoinCustomRandomRoom();
        co_await engine::until([this] { return hasNoRoom_; });
        service_->createRoom(lobby(), roomLevel());
        co_await engine::until([this] { return service_->isInRoom(); });
        co_await engine::seconds(someWaitingTime());
        service_->leaveRoom();
        co_await engine::until([this] { return !service_->isInRoom(); });
        if (!Settings.isForFriend()) co_await engine::seconds(someWaitingTime());
    }
}

void OpponentSearch::onFullRoom() {
    searching_.stop();
    bePatient();
}

// ---- patience with who was found ----

bool OpponentSearch::giveFriendHisTurn() {
    if (friendsPatience_ > 0) return true;
    friendsPatience_ = kPatience;
    return false;
}

void OpponentSearch::bePatient() { patience_ = Settings.MeetingWord.empty() ? kPatience : kFriendsPatience; }

// Who has come to meet his friend looks for him again and again.
bool OpponentSearch::isOutOfPatience(float updateTime) {
    float& patience = Settings.IsMeeting || Settings.MeetingWord.empty() ? patience_ : friendsPatience_.get();
    return (patience -= updateTime) <= 0;
}

// ---- its end ----

bool OpponentSearch::match() {
    searching_.stop();
    if (std::exchange(isMatched_, true)) return false;
    bePatient();
    if (onEnd_) std::exchange(onEnd_, nullptr)(GAME_MODE::ONLINE);
    return true;
}

// The menu itself ends its search for a friend.
void OpponentSearch::update(float updateTime) {
    const GameManagerController* battle = GameManagerController::Instance;
    const bool isInMenu = onEnd_ != nullptr;
    if (!isRunning_ || isMatched_) return;
    if (hasCompany() && !world().part<engine::Browser>().isFetching() && isOutOfPatience(updateTime)) return goOn();
    if (world().time() < ends_ || (isInMenu && Settings.isForFriend())) return;
    if (isInMenu || (battle && battle->IsSetUp && !battle->IsPausedEntireGame)) playAlone();
}

bool OpponentSearch::hasWaitedInVain(const GameManagerController& battle, float updateTime) {
    if (Settings.isForFriend() && battle.Pace.isFightOn()) friendsPatience_ = kFriendsPatience;
    if (!isRunning_ || !isMatched_ || battle.Pace.hasBegun() || engine::texturePages().arrived < 1) return false;
    return isOutOfPatience(updateTime);
}

void OpponentSearch::goOn() {
    isMatched_ = false;
    service_->leaveRoom();
    JoinToCustomRoom();
}

// The loading screen comes back, if it has gone, and covers a new battle that waits for its opponent. Who has come to
// meet his friend has no end to wait for, and searches in the menu, where he can stop it. Who only began with his
// friend now meets anybody, and has all the time for that.
void OpponentSearch::goOn(GameManagerController& battle) {
    engine::log::info("<>==### NO BATTLE CAME OF IT");
    battle.IsPausedEntireGame = true;
    isMatched_ = false;
    service_->leaveRoom();
    if (Settings.IsMeeting) return battle.LeaveToMenu();
    if (!std::exchange(Settings.MeetingWord, "").empty()) last(GetConfigWaitingDurationInRegion());
    if (world().time() >= ends_) return playAlone();
    ISceneLoader::open(SCENE_NAME::GAMEPLAY);
    searching_ = start(beginWithPictures());
}

void OpponentSearch::playAlone() {
    isRunning_ = false;
    if (onEnd_) {
        std::exchange(onEnd_, nullptr)(GAME_MODE::OFFLINE);
    } else {
        GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
        ISceneLoader::open(SCENE_NAME::GAMEPLAY);
    }
    object().destroy();
}
