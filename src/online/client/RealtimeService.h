#pragma once
// The road to the other player: rooms and calls over a play line. A line is open from the search to the end of the
// battle, never in the menu.
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "battle/session/RealtimeService.h"
#include "online/client/PlaySession.h"
#include "services/VornGameObject.h"

namespace online {

class RealtimeService : public VornGameObject, public IRealtimeService, private PlayEvents {
public:
    void update(float updateTime) override;
    void destroyed() override;

    void setListener(IRealtimeListener* listener) override { listener_ = listener; }
    void connect(const std::string& version, const std::vector<std::string>& regions) override;
    bool reconnect() override;
    void disconnect() override;
    bool isConnected() const override { return session_ && session_->isConnected(); }
    bool isConnecting() const override { return session_ && !session_->isConnected(); }
    bool isInLobby() const override { return session_ && session_->isInLobby(); }
    bool isInRoom() const override { return session_ && session_->isInRoom(); }
    std::string region() const override { return session_ ? session_->region() : ""; }
    int ping() const override { return session_ ? session_->ping() : 0; }
    void joinRandomRoom(const std::string& lobby, const std::string& filter) override;
    void createRoom(const std::string& lobby, int c0) override;
    void leaveRoom() override;
    int playersInRoom() const override { return session_ ? session_->players() : 0; }
    int ownPlayerID() const override { return session_ ? session_->player() : 0; }
    void praiseOther() override;
    void call(const std::string& method, const std::vector<std::string>& arguments) override;

private:
    void onLobby() override;
    void onNoRoom() override;
    void onRoom() override;
    void onJoined() override;
    void onLeft(int player) override;
    void onCut() override;
    void onCall(std::string_view call) override;
    void answerMatch();
    void tellMatch();
    void tell(std::string_view call);

    std::shared_ptr<Wire> wireTo(const std::vector<std::string>& regions);

    IRealtimeListener* listener_ = nullptr;
    bool isMatchUntold_ = false;  // until both devices have answered
    bool owesAnswer_ = false, hasAnswer_ = false;
    std::map<std::string, std::shared_ptr<Wire>> regions_;  // those with a service of their own, by its address
    std::vector<std::shared_ptr<Wire>> wires_;              // the newest session's is the last one
    std::unique_ptr<PlaySession> session_;
    std::vector<std::unique_ptr<PlaySession>> finishing_;  // still have something to deliver
};

}  // namespace online
