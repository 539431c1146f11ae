#pragma once
// One search for an opponent, from the player's touch until two games fight each other or the computer steps in. It
// begins in the menu and outlives it: an opponent with whom no battle comes about costs nobody his search, which goes
// on behind the loading screen for what is left of its time.
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "battle/session/RealtimeService.h"
#include "names/Enumerations.h"
#include "services/VornGameObject.h"

class GameManagerController;

// What the remote configuration says, and the player.
struct MatchmakingSettings {
    std::vector<std::string> PreferredRegions = {"us"};
    std::vector<std::pair<std::string, float>> WaitingBattleTimes;  // "wait_time_us" and seconds of search
    int OffsetLevel = 3;                                            // how far apart the players' levels may be
    bool IsMeeting = false;                                         // goes on until the friend has come
    std::string MeetingWord;                                        // that friends share, if they have one

    bool isForFriend() const { return IsMeeting || !MeetingWord.empty(); }
};

// Part of the NetworkManager, which hands on what the service tells.
class OpponentSearch : public VornGameObject {
public:
    MatchmakingSettings Settings;
    // Seconds to hold or leave a room of one's own, drawn at random. No two pairs of them last equally long: two who
    // begin in the same moment would miss each other again and again.
    std::vector<float> WaitingTimeList = {1.2f, 1.9f, 2.7f, 3.6f};
    std::function<void(float seconds)> OnDurationKnown;  // first a usual one, then that of the service's region

    // Calls back once, to enter the battle: ONLINE when somebody has been found, OFFLINE when nobody came in time.
    // Without a service nobody will.
    void begin(IRealtimeService* service, std::function<void(GAME_MODE)> onEnd);
    // Whether a search begins with the friend; each asks once. One who has used up the player's patience since they
    // last fought is left out this time, and later has no more of it than a stranger: a friend who is there needs no
    // more, and who only says the word can't take more.
    static bool giveFriendHisTurn();
    void cancel();
    void update(float updateTime) override;

    bool isMatched() const { return isMatched_; }  // both games know of each other
    bool hasCompany() const { return service_ && service_->playersInRoom() == 2; }
    bool match();  // false when they did already
    // The opponent has gone, or been waited for in vain, before the two fought.
    void goOn();
    void goOn(GameManagerController& battle);
    bool hasWaitedInVain(const GameManagerController& battle, float updateTime);

    void onLobby();
    void onNoRoom() { hasNoRoom_ = true; }
    void onFullRoom();

    float GetConfigWaitingDurationInRegion() const;

private:
    static constexpr float kPatience = 12;         // a stranger had his pictures before he searched
    static constexpr float kFriendsPatience = 45;  // who shares a word may still load his game

    void last(float seconds);
    void connect();
    void JoinToCustomRoom();
    void JoinCustomRandomRoom();
    engine::Routine beginWithPictures();
    engine::Routine FindingAvailableRoom();
    float someWaitingTime();
    int roomLevel() const;
    std::string lobby() const;
    void playAlone();
    void bePatient();
    bool isOutOfPatience(float updateTime);

    IRealtimeService* service_ = nullptr;
    std::function<void(GAME_MODE)> onEnd_;
    engine::RoutineHandle searching_;
    bool isRunning_ = false, isMatched_ = false, hasNoRoom_ = false, hasRegion_ = false;
    double ends_ = 0;  // by the world's time

    // Seconds that the other device still has, once this one could fight. A friend's outlast the search.
    float patience_ = 0;
    static inline engine::WorldValue<float> friendsPatience_{kFriendsPatience};
};
