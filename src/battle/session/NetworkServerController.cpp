#include "battle/session/NetworkServerController.h"

#include "battle/model/HostServerGameManager.h"
#include "battle/protocol/CommandText.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkManager.h"
#include "battle/session/OuterDelayMethodController.h"
#include "engine/base/Characters.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "names/UnitClass.h"

namespace {

constexpr float kLoopBack = 0.05f;  // seconds from this device to itself
constexpr std::size_t kLongestMessage = 1 << 20, kMostHeldInputs = 16;
constexpr std::uint32_t kMostAhead = 60 * 50;  // frames of a minute; the host tells something every other second
constexpr std::size_t kMostTexts = 100;        // sides and their names are all that commands name
constexpr double kBetweenSnapshots = 1;        // seconds

std::string_view takeField(std::string_view& text) {
    std::size_t end = std::min(text.find(' '), text.size());
    std::string_view field = text.substr(0, end);
    text.remove_prefix(std::min(end + 1, text.size()));
    return field;
}

int takeInt(std::string_view& text) {
    std::string_view field = takeField(text);
    if (auto value = engine::parseInt(field)) return *value;
    throw CommandError(engine::join("\"", engine::firstCharacters(field, 40), "\" is not a whole number"));
}

Command takeCommand(std::string_view fields) {
    const int id = takeInt(fields);
    return readCommand(id, fields.empty() ? std::vector<std::string>() : engine::split(fields, ' '));
}

template <NETWORK_COMMAND kind, class... Fields>
std::string message(const Fields&... fields) {
    std::string text = engine::text(static_cast<int>(kind));
    ((text += ' ', engine::appendText(text, fields)), ...);
    return text;
}

bool isDeckKind(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    const UnitClass& unit = unitClass(soldierClass);
    return unit.isCard() && unit.Race == race;
}

}  // namespace

NetworkServerController::NetworkServerController() = default;
NetworkServerController::~NetworkServerController() = default;

void NetworkServerController::Initialize(GameManagerController& battle) {
    battle_ = &battle;
    State = NETWORK_STATE::NOT_CONNECT;
    Role = NETWORK_ROLE::CLIENT;
    IsFakingHost = false;
}

// ---- the host frame ----

void NetworkServerController::UpdateNetworkServerController(float updateTime) {
    if (State != NETWORK_STATE::AVAILABLE || !HostGameManager) return;
    HostGameManager->UpdateGame(updateTime);
    SendBunchPipeCommandToClients();
    ++KeyFrameIndex;
}

void NetworkServerController::SendBunchPipeCommandToClients() {
    std::optional<PipeCommand> group = battle_->PipeCommand_GC->takePending();
    if (!group) return;
    if (battle_->kind().isOnline())
        battle_->sendToPeer(
            message<NETWORK_COMMAND::EXECUTE_BUNCH_PIPE_COMMAND>(group->ExportToNetWorkData(Digits::VISIBLE)));
    onTheirWay_.push_back(std::move(*group));
    battle_->OuterDelayMethod_GC->AddNewDelayMethod(
        [this] {
            PipeCommand next = std::move(onTheirWay_.front());
            onTheirWay_.pop_front();
            handOn(std::move(next));
        },
        kLoopBack);
}

void NetworkServerController::handOn(PipeCommand group) {
    hasComplained_ = false;
    for (const Command& command : group.CommandListInFrame) handOn(group.FrameIndex, command);
    battle_->PipeCommand_GC->recycle(std::move(group));
}

void NetworkServerController::handOn(std::uint32_t frameIndex, const Command& command) {
    battle_->PipeCommand_GC->Record.add(frameIndex, command);
    Execute(frameIndex, command);
}

void NetworkServerController::Execute(std::uint32_t frameIndex, const Command& command) {
    try {
        if (HostGameManager && command.isInput()) HostGameManager->ExcuteCommand(command);
        battle_->OnExecuteCommands(frameIndex, command);
    } catch (const std::exception& error) {
        // Another device or an old record tells, and may name levels or things that do not exist.
        bool isToldNonsense = !HostGameManager && (dynamic_cast<const CommandError*>(&error) ||
                                                   dynamic_cast<const std::out_of_range*>(&error));
        if (!isToldNonsense)
            engine::log::failure(engine::enumName(command.id()), error.what());
        else if (!std::exchange(hasComplained_, true))
            engine::log::error(engine::enumName(command.id()), " is left out: ", error.what());
    }
}

// ---- who hosts ----

void NetworkServerController::OnFoundMatch() {
    const NetworkManager& network = *NetworkManager::Instance;
    battle_->sendToPeer(message<NETWORK_COMMAND::COMPARE_IDENTIFY>(network.IdentifyID, network.GetPing()));
}

void NetworkServerController::CompareIdentify(int opponentID, int opponentPing) {
    if (State != NETWORK_STATE::NOT_CONNECT) return;
    const NetworkManager& network = *NetworkManager::Instance;
    bool isHost =
        network.GetPing() < opponentPing || (network.GetPing() == opponentPing && network.IdentifyID < opponentID);
    SetUpHostServerGameManager(isHost ? NETWORK_ROLE::HOST : NETWORK_ROLE::CLIENT);
}

void NetworkServerController::SetUpHostServerGameManager(NETWORK_ROLE role) {
    Role = role;
    HostGameManager.reset();
    if (role == NETWORK_ROLE::HOST && !battle_->kind().isReplay())
        HostGameManager = std::make_unique<HostServerGameManager>(battle_->surroundings());
    State = NETWORK_STATE::AVAILABLE;
    battle_->OnRoleChosen();
    for (const std::string& input : std::exchange(heldInputs_, {})) OnReceiveMessageFromServer(input);
}

void NetworkServerController::BuildFakeHost() {
    auto cloner = object().component<IHostCloner>();
    if (!cloner || HostGameManager || State != NETWORK_STATE::AVAILABLE || battle_->kind().isReplay()) return;
    Role = NETWORK_ROLE::HOST;
    IsFakingHost = true;
    const auto& recorded = battle_->PipeCommand_GC->Record.groups();
    if (!recorded.empty()) KeyFrameIndex = recorded.back().frameIndex + 1;  // the record goes on
    HostGameManager = std::make_unique<HostServerGameManager>(battle_->surroundings());
    cloner->CloneHost(*HostGameManager);
}

// ---- decisions ----

void NetworkServerController::SendCommandToServerPipeCommand(Command command) {
    if (battle_->kind().isReplay()) return;
    if (Role == NETWORK_ROLE::CLIENT) {
        if (command.as<DeployComplete>()) return;  // the host's clock says it for both
        return battle_->sendToPeer(message<NETWORK_COMMAND::ADD_PIPE_COMMAND>(commandText(command)));
    }
    auto queue = [this, command = std::move(command)]() mutable {
        battle_->PipeCommand_GC->AddCommand(KeyFrameIndex + 1, std::move(command));
    };
    battle_->OuterDelayMethod_GC->AddNewDelayMethod(std::move(queue), kLoopBack);
}

void NetworkServerController::ExecuteOnHost(const Command& command) { handOn(KeyFrameIndex, command); }

void NetworkServerController::SendImmediateNeedUpdate(const std::string& clientID) {
    if (Role == NETWORK_ROLE::CLIENT) battle_->sendToPeer(message<NETWORK_COMMAND::IMMEDIATE_NEED_UPDATE>(clientID));
}

// ---- what the other device says ----

void NetworkServerController::OnReceiveMessageFromServer(std::string_view message) {
    try {
        if (message.size() > kLongestMessage) throw CommandError("too long");
        receive(message);
    } catch (const std::exception& error) {
        engine::log::error("A message of the other player is left out: ", error.what());
    }
}

void NetworkServerController::receive(std::string_view message) {
    std::string_view fields = message;
    int number = takeInt(fields);
    if (!engine::enumHas<NETWORK_COMMAND>(number)) throw CommandError(engine::join("there is no kind ", number));
    auto kind = static_cast<NETWORK_COMMAND>(number);
    bool isChosen = State == NETWORK_STATE::AVAILABLE;

    if (kind == NETWORK_COMMAND::COMPARE_IDENTIFY && !isChosen) {
        int identity = takeInt(fields), ping = takeInt(fields);
        if (identity == NetworkManager::Instance->IdentifyID) throw CommandError("it has this device's own identity");
        peerID_ = engine::text(identity);
        CompareIdentify(identity, ping);
    } else if (kind == NETWORK_COMMAND::ADD_PIPE_COMMAND && !isChosen) {
        // Its sender knows the roles a moment earlier than this device.
        if (heldInputs_.size() == kMostHeldInputs) throw CommandError("too early");
        heldInputs_.emplace_back(message);
    } else if (kind == NETWORK_COMMAND::ADD_PIPE_COMMAND && HostGameManager) {
        receiveInput(fields);
    } else if (kind == NETWORK_COMMAND::IMMEDIATE_NEED_UPDATE && HostGameManager) {
        if (fields != peerID_) throw CommandError("it speaks for somebody else");
        sendSnapshot();
    } else if (kind == NETWORK_COMMAND::EXECUTE_BUNCH_PIPE_COMMAND && isChosen && !HostGameManager) {
        if (auto group = PipeCommandController::GetDataFromNetwork(fields)) receiveGroup(std::move(*group));
    } else if (kind == NETWORK_COMMAND::EXECUTE_PIPE_COMMAND && isChosen && !HostGameManager) {
        int frame = takeInt(fields);
        const Command command = takeCommand(fields);
        if (!command.as<GameStateData>()) throw CommandError(engine::join(command.id(), " comes without its group"));
        battle_->OnExecuteCommands(static_cast<std::uint32_t>(frame), command);
    } else {
        throw CommandError(engine::join(engine::enumName(kind), " is not for this device now"));
    }
}

void NetworkServerController::receiveGroup(PipeCommand group) {
    if (group.FrameIndex > lastFrame_ + kMostAhead)
        throw CommandError(engine::join("frame ", group.FrameIndex, " is far ahead"));
    lastFrame_ = std::max(lastFrame_, group.FrameIndex);
    const bool isBattle =
        capacity_.holds(group, world().time()) && battle_->PipeCommand_GC->Record.textCount() <= kMostTexts;
    if (isBattle) return handOn(std::move(group));
    engine::log::error("The other player tells of more than a battle can hold");
    NetworkManager::Instance->GiveUpOther();
}

void NetworkServerController::receiveInput(std::string_view fields) {
    Command command = takeCommand(fields);
    checkInput(command);
    const bool isGivenOnce = command.as<Ready>() || command.as<ReadyToFight>() || command.as<KingdomJoin>();
    if (isGivenOnce && !peerHasSaid_.insert(command.id()).second)
        throw CommandError(engine::join(command.id(), " comes twice"));
    if (auto* join = std::get_if<KingdomJoin>(&command)) join->IsFromElsewhere = true;
    battle_->PipeCommand_GC->AddCommand(KeyFrameIndex + 1, std::move(command));
}

// A player decides for his own side only, and the host says for both when a team has dropped in.
void NetworkServerController::checkInput(const Command& command) const {
    const bool isOwn = std::visit(
        [this]<class Record>(const Record& record) {
            if constexpr (InputRecord<Record> && !std::same_as<Record, DeployComplete>)
                return record.ClientID == peerID_;
            else
                return false;
        },
        command);
    if (!isOwn) throw CommandError(engine::join(command.id(), " is not for it to say"));

    if (const auto* army = command.as<SpawnArmy>()) {
        if (!isDeckKind(army->Race, army->Class)) throw CommandError("no card makes such a team");
    } else if (const auto* join = command.as<KingdomJoin>()) {
        for (const CharacterSoldierKind& kind : join->Deck)
            if (!kind.isEmpty() && !isDeckKind(kind.SoldierRace, kind.SoldierClass))
                throw CommandError("its deck holds what is no card");
        if (join->Level != 1) throw CommandError("a kingdom starts at level 1");
    }
}

// Nothing asks for it yet: a device that has lost track. Who asks all the time gets no more answers for it.
void NetworkServerController::sendSnapshot() {
    if (world().time() < nextSnapshot_) return;
    nextSnapshot_ = world().time() + kBetweenSnapshots;
    std::string snapshot = engine::json::toText(HostGameManager->GetHostNetworkData());
    battle_->sendToPeer(message<NETWORK_COMMAND::EXECUTE_PIPE_COMMAND>(
        KeyFrameIndex, static_cast<int>(COMMAND_ID::CLIENT_SET_GAME_STATE_DATA), snapshot));
}

// ---- leaving ----

void NetworkServerController::ResetGame() {
    if (!leaving_.isRunning()) leaving_ = start(leave());
}

engine::Routine NetworkServerController::leave() {
    co_await engine::seconds(1);
    while (NetworkManager::Instance && NetworkManager::Instance->IsConnected()) co_await engine::nextFrame();
    battle_->LeaveToMenu();
}
