#pragma once
// Looks for a battle, and goes into it: against a player, or against the computer where the tables say so or nobody
// comes in time. One search at a time, and it ends in one battle or in none.
#include "names/Enumerations.h"
#include "services/VornGameObject.h"

class MatchSearch : public VornGameObject {
public:
    // The player has come to meet a friend: nobody counts but who has come so too, whatever their levels and however
    // long it takes. The menu keeps its lesson and its news until they have met.
    static inline engine::WorldValue<bool> IsMeeting{false};
    // What friends share, so that nobody else is theirs; see friendsWord. It stays when they have met: each search
    // begins with the same friend, who may want to fight once more.
    static inline engine::WorldValue<std::string> MeetingWord{""};
    static bool IsForFriend();                                                // the present search
    static std::string_view FriendsText(engine::World& world, float waited);  // what is so, in a search for a friend

    void StartFindingMatchProcessing();
    // Seconds, the longer one excluded; `before`: for which the player has waited already.
    void ConnectToServerToPlayOffline(int minFindMatchTime, int maxFindMatchTime, float before = 0);
    void ConnectToServer();
    void CancelFindingMatch();
    void PlayOfflineMode();
    bool IsConnecting = false;                  // a search is under way
    static void ReportDeck(std::size_t cards);  // tells the statistics whom the player takes into battle

private:
    static inline engine::WorldValue<bool> isFriendFirst_{false};
    void findAnybody(float before);  // seconds for which the player has waited
    engine::Routine findFriendFirst();
    engine::Routine waitForComputer(float seconds);
    engine::Routine connect();
    void beginSearch(bool isForFriend);
    void endSearch();
    void Play(GAME_MODE mode);
    void UpdatePlayerSceneData();  // the deck that the next battle is fought with
    void OnMatchFound();

    engine::RoutineHandle connecting_;
    bool isLeaving_ = false;
};
