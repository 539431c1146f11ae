#pragma once
// The road of every message of a battle: chooses which device hosts the model, steps the host frame, and brings each
// command to the record, the model and the views, in that order.
//
// What stays on this device is handed on as it is, 0.05 s later; only the other device gets text.
#include <cstdint>
#include <deque>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "battle/protocol/BattleTypes.h"
#include "battle/session/BattleCapacity.h"
#include "battle/session/PipeCommandController.h"
#include "services/VornGameObject.h"

class GameManagerController;
class HostServerGameManager;

class NetworkServerController : public VornGameObject {
public:
    NetworkServerController();
    ~NetworkServerController() override;

    void Initialize(GameManagerController& battle);
    void UpdateNetworkServerController(float updateTime);  // the host frame
    void OnFoundMatch();                                   // tells the peer who this is

    // The opponent's identity and ping (ms) settle who hosts: the lower ping, then the lower identity. A computer
    // opponent gives a ping that nobody has. Only the first call counts.
    void CompareIdentify(int opponentID, int opponentPing);
    void SetUpHostServerGameManager(NETWORK_ROLE role);
    // Makes this device the host in the midst of a battle, by the IHostCloner that stands beside this. The field keeps
    // its sides.
    void BuildFakeHost();

    // A decision of a player: goes to the host, wherever that is. Nothing in a replay.
    void SendCommandToServerPipeCommand(Command command);
    // A decision of the computer opponent, which sits beside the host model: recorded and carried out at once.
    void ExecuteOnHost(const Command& command);
    // Brings a command to the model and the views. Nonsense of another device or an old record is left out and logged.
    void Execute(std::uint32_t frameIndex, const Command& command);
    void SendBunchPipeCommandToClients();
    void SendImmediateNeedUpdate(const std::string& clientID);

    // A message of the other device: its kind, then its fields, separated by blanks. One that is not as it should be,
    // or that its sender may not send, changes nothing and is logged.
    void OnReceiveMessageFromServer(std::string_view message);

    void ResetGame();  // back to the menu, once the connection is closed

    std::uint32_t KeyFrameIndex = 0;  // stamps every host command
    NETWORK_STATE State = NETWORK_STATE::NOT_CONNECT;
    NETWORK_ROLE Role = NETWORK_ROLE::CLIENT;
    bool IsFakingHost = false;                               // the model was rebuilt from this device's views
    std::unique_ptr<HostServerGameManager> HostGameManager;  // null on the device that does not host, and in replays

private:
    void handOn(PipeCommand group);
    void handOn(std::uint32_t frameIndex, const Command& command);
    void receive(std::string_view message);
    void receiveGroup(PipeCommand group);
    void receiveInput(std::string_view fields);
    void checkInput(const Command& command) const;
    void sendSnapshot();
    engine::Routine leave();

    GameManagerController* battle_ = nullptr;
    std::deque<PipeCommand> onTheirWay_;   // groups for this device itself
    std::string peerID_;                   // the other device's client id, once it has said so
    std::vector<std::string> heldInputs_;  // of the peer, from before the roles were chosen
    std::set<COMMAND_ID> peerHasSaid_;     // of the commands that a side gives once
    std::uint32_t lastFrame_ = 0;          // that the other device has told of
    BattleCapacity capacity_;
    double nextSnapshot_ = 0;     // game time
    bool hasComplained_ = false;  // of a command in the present group
    engine::RoutineHandle leaving_;
};
