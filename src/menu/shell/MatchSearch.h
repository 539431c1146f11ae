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
    // The two have agreed on a word: then nobody else who comes to meet a friend is theirs.
    static inline engine::WorldValue<std::string> MeetingWord{""};

    void StartFindingMatchProcessing();
    void ConnectToServerToPlayOffline(int minFindMatchTime, int maxFindMatchTime);  // seconds, the longer one excluded
    void ConnectToServer();
    void CancelFindingMatch();
    void PlayOfflineMode();
    bool IsConnecting = false;                  // a search is under way
    static void ReportDeck(std::size_t cards);  // tells the statistics whom the player takes into battle

private:
    engine::Routine waitForComputer(int seconds);
    engine::Routine connect();
    void Play(GAME_MODE mode);
    void UpdatePlayerSceneData();  // the deck that the next battle is fought with
    void OnMatchFound();

    engine::RoutineHandle connecting_;
    bool isLeaving_ = false;
};
