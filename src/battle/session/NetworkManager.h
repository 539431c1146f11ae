#pragma once
// Finds an opponent and carries the messages of a battle. Made in the menu, outlives scenes, and is destroyed when a
// battle returns to the menu. Without a service it only holds this device's identity.
//
// An opponent with whom no battle comes about costs nobody his search: it goes on behind the loading screen for what is
// left of its time, and ends with the computer.
#include <deque>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "battle/session/RealtimeService.h"
#include "names/Sticker.h"
#include "services/VornGameObject.h"

class GameManagerController;

// What the remote configuration says, and the player.
struct MatchmakingSettings {
    std::vector<std::string> PreferredRegions = {"us"};
    std::vector<std::pair<std::string, float>> WaitingBattleTimes;  // "wait_time_us" and seconds of search
    int OffsetLevel = 3;                                            // how far apart the players' levels may be
    bool IsMeeting = false;                                         // among friends levels don't count
    std::string MeetingWord;                                        // theirs, if they have one
};

class NetworkManager : public VornGameObject, public IRealtimeListener {
public:
    static inline engine::Singleton<NetworkManager> Instance;

    void created() override;
    void update(float updateTime) override;
    void destroyed() override;

    void setService(IRealtimeService* service);  // must outlive this
    MatchmakingSettings Settings;
    // Seconds to hold or leave a room of one's own, drawn at random. No two pairs of them last equally long: two who
    // begin in the same moment would miss each other again and again.
    std::vector<float> WaitingTimeList = {1.2f, 1.9f, 2.7f, 3.6f};

    // ---- search ----
    void ConnectToServer(std::function<void()> onMatchFound);
    void CancelFindMatch();
    void ClearCallbacks() { _OnMatchFoundSuccessCallback = nullptr; }
    float GetConfigWaitingDurationInRegion() const;
    std::function<void(float seconds)> OnWaitingTimeKnown;  // how long the menu should search in this region

    // ---- battle ----
    void OnPhotonSendMessage(const std::string& message);
    void OnPhotonSendSticker(const Sticker& sticker);
    void StopConnecting();
    // He doesn't keep to the rules, so he counts as gone: this device hears nothing more of him.
    void GiveUpOther();
    bool IsConnected() const { return service_ && service_->isConnected(); }
    int GetPing() const { return _Ping; }  // ms, measured once; both devices choose the host by it
    int GetPresentPing() const { return service_ ? service_->ping() : _Ping; }  // grows while nobody answers
    void DestroyGameObject() { DestroyVornGameObject(); }

    int IdentifyID = 0;  // its decimal text is this device's client id

    void OnConnectedToMaster() override;
    void OnJoinedLobby() override;
    void OnPhotonRandomJoinFailed() override;
    void OnJoinedRoom() override;
    void OnPhotonPlayerConnected() override;
    void OnPhotonPlayerDisconnected(int playerID) override;
    void OnDisconnectedFromPhoton() override;
    void onRemoteCall(std::string_view method, const std::vector<std::string>& arguments) override;

private:
    void ConnectToPhotonServer();
    void JoinToCustomRoom();
    void JoinCustomRandomRoom();
    engine::Routine FindingAvailableRoom();
    float someWaitingTime();
    int roomLevel() const;
    std::string lobby() const;
    void tellBattle(float delay, std::function<void(GameManagerController&)> notice);
    void onSomebodyGone(float delay, bool isOwn);
    void watch(GameManagerController& battle, float updateTime);
    void lookForAnother(GameManagerController& battle);
    void playAlone();

    IRealtimeService* service_ = nullptr;
    std::function<void()> _OnMatchFoundSuccessCallback;
    int _Ping = 0;
    engine::RoutineHandle search_;
    bool _IsJoinRandomFailed = false;
    bool isMatched_ = false;  // both players know of each other
    int _WaitingTimeInRegionCache = 0;
    double searchEnds_ = 0;
    float waited_ = 0;  // seconds for the other device, since this one could begin
    bool hasPraised_ = false;

    // What the battle has to hear, in order. It waits here while the battle's scene loads.
    struct Notice {
        double due;
        std::function<void(GameManagerController&)> call;
    };
    std::deque<Notice> notices_;
};
