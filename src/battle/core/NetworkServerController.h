#pragma once
// The road of every message of a battle: chooses which device hosts the model, steps the host frame, and brings each
// command to the record, the model and the views, in that order.
//
// What stays on this device is handed on as it is, 0.05 s later; only the other device gets text.
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/core/BattleTypes.h"
#include "battle/core/Command.h"
#include "foundation/VornGameObject.h"

class HostServerGameManager;
struct PipeCommand;

enum class MessageOrigin { LOCAL, PEER };

class NetworkServerController : public VornGameObject {
public:
    NetworkServerController();
    ~NetworkServerController() override;

    void Initialize();
    void UpdateNetworkServerController(float updateTime);  // the host frame
    void OnFoundMatch();                                   // tells the peer who this is

    // A decision of a player: goes to the host, wherever that is.
    void SendCommandToServerPipeCommand(COMMAND_ID id, std::vector<Parameter> parameters);
    // A decision of the computer opponent, which sits beside the host model: recorded and carried out at once.
    void ExecuteOnHost(const Command& command, bool isForViews = false);
    void SendBunchPipeCommandToClients();
    void SendCommandToClients(std::uint32_t frameIndex, const Command& command);
    void SendImmediateNeedUpdate(const std::string& clientID);

    // "0 10 100000": the kind of the message, then its fields. A message that is not as it should be, or that its
    // sender may not send, changes nothing and is logged.
    void OnReceiveMessageFromServer(std::string_view message, MessageOrigin origin);

    void SetUpHostServerGameManager(NETWORK_ROLE role);
    void SetClientID(const std::string& clientID);
    void ResetGame();  // back to the menu, once the connection is closed

    std::uint32_t KeyFrameIndex = 0;  // stamps every host command
    NETWORK_STATE State = NETWORK_STATE::NOT_CONNECT;
    NETWORK_ROLE Role = NETWORK_ROLE::CLIENT;
    std::unique_ptr<HostServerGameManager> HostGameManager;  // null on the device that does not host

private:
    void chooseRole(std::string_view identity, int ping);
    void handOn(const PipeCommand& group);
    void sendToPeer(std::string message);
    void receiveInput(std::string_view fields, MessageOrigin origin);

    std::string peerID_;                   // the peer's client id, once it has said so
    std::vector<std::string> heldInputs_;  // of the peer, from before the roles were chosen
    engine::RoutineHandle leaving_;
};
