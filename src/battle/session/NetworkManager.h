#pragma once
// Carries the messages of a battle, and tells what becomes of the other player. Made in the menu with the search for
// him, outlives scenes, and is destroyed when a battle returns to the menu. Without a service it only holds this
// device's identity.
#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "battle/session/OpponentSearch.h"
#include "battle/session/RealtimeService.h"
#include "names/Sticker.h"
#include "services/VornGameObject.h"

class GameManagerController;

class NetworkManager : public VornGameObject, public IRealtimeListener {
public:
    static inline engine::Singleton<NetworkManager> Instance;

    void created() override;
    void update(float updateTime) override;
    void destroyed() override;

    void setService(IRealtimeService* service);  // must outlive this
    OpponentSearch* Search_GC = nullptr;
    void ConnectToServer(std::function<void(GAME_MODE)> onEnd) { Search_GC->begin(service_, std::move(onEnd)); }
    void CancelFindMatch() { Search_GC->cancel(); }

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
    void tellBattle(float delay, std::function<void(GameManagerController&)> notice);
    void onSomebodyGone(float delay, bool isOwn);
    void lookForAnother(GameManagerController& battle);

    IRealtimeService* service_ = nullptr;
    int _Ping = 0;
    bool hasPraised_ = false;

    // What the battle has to hear, in order. It waits here while the battle's scene loads.
    struct Notice {
        double due;
        std::function<void(GameManagerController&)> call;
    };
    std::deque<Notice> notices_;
};
