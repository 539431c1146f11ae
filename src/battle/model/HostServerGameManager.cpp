#include "battle/model/HostServerGameManager.h"

#include "battle/model/ServerSoldier.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "engine/base/Log.h"
#include "names/GameSettings.h"

HostServerGameManager::HostServerGameManager() = default;
HostServerGameManager::~HostServerGameManager() = default;

void HostServerGameManager::UpdateGame(float updateTime) {
    if (IsCompleteBattle) return;
    collectUnitPlaces();
    for (std::size_t i = 0; i < ServerKingdoms.size(); ++i) ServerKingdoms[i]->UpdateKingdom(updateTime);
}

// Teams that come during the frame are still being deployed at its end and touch nobody.
void HostServerGameManager::collectUnitPlaces() {
    UnitPlaces.clear();
    for (const auto& kingdom : ServerKingdoms) {
        for (const ServerTeamSoldier* team : kingdom->TeamSoldiers) {
            if (team->TeamBestJob == SOLDIER_CLASS::BOW_MAN || team->State == TEAM_STATE::DEPLOY) continue;
            for (ServerSoldier* soldier : team->Soldiers) {
                soldier->PlaceIndex = UnitPlaces.size();
                UnitPlaces.push_back({0, 0, soldier->PhysicsBody->Radius, soldier});
                soldier->updatePlace();
            }
        }
    }
}

void HostServerGameManager::ExcuteCommand(const Command& command) {
    if (command.CommandID == COMMAND_ID::NEW_KINGDOM_JOIN) {
        CreateNewServerKingdom(KingdomJoin(command));
        return;
    }
    if (command.CommandID == COMMAND_ID::READY) return ready(command);

    ServerKingdom* kingdom = command.Parameters.empty() ? nullptr : GetKingdom(command.at(0).asText());
    if (!kingdom) return;
    GameManagerController& battle = *GameManagerController::Instance;
    switch (command.CommandID) {
        case COMMAND_ID::READY_TO_FIGHT: readyToFight(*kingdom); break;
        case COMMAND_ID::DEPLOY_COMPLETE:
            if (ServerTeamSoldier* team = kingdom->GetTeamSoldierFromKingdom(command.at(1).asInt()))
                team->SetMarchingState();
            break;
        case COMMAND_ID::SPAWN_ARMY:
            spawnArmy(*kingdom, command.at(1).asInt(), command.at(2).asEnum<SOLDIER_RACE>(),
                      command.at(3).asEnum<SOLDIER_CLASS>(), command.at(4).asInt(),
                      {command.at(5).asFloat(), command.at(6).asFloat(), command.at(7).asFloat()});
            break;
        case COMMAND_ID::KINGDOM_UPGRADE:
            kingdom->Upgrade();
            battle.report(COMMAND_ID::CLIENT_SET_UPGRADE, {kingdom->ClientID, kingdom->Level});
            break;
        case COMMAND_ID::UPDATE_STAMINA_PROCESS:  // for the other device's view; the model keeps its own stamina
            battle.report(COMMAND_ID::CLIENT_SET_UPDATE_STAMINA_PROCESS, {command.at(0), command.at(1), command.at(2)});
            break;
        default: break;
    }
}

// ---- inputs ----

ServerKingdom& HostServerGameManager::CreateNewServerKingdom(const KingdomJoin& join) {
    const GameManagerController& battle = *GameManagerController::Instance;
    const bool isHome = battle.GetIsHome(join.ClientID) != battle.NetworkServer_GC->IsFakingHost;
    const int kingdomID = static_cast<int>(ServerKingdoms.size());
    return *ServerKingdoms.emplace_back(std::make_unique<ServerKingdom>(*this, join, kingdomID, isHome));
}

// The battle begins when both sides have said that they are ready.
void HostServerGameManager::ready(const Command& command) {
    const std::string clientID = command.at(0).asText(), name = withBlanks(command.at(1).asText());
    ++_NumberClientReady;
    engine::log::info("<>===### NUMBER READY: -->: ", _NumberClientReady, " ", clientID, " ", name);
    if (ServerKingdom* kingdom = GetKingdom(clientID)) kingdom->KingdomName = name;
    if (_NumberClientReady < 2) return;

    std::string homeName, otherName;
    for (const auto& kingdom : ServerKingdoms) (kingdom->GetIsHome() ? homeName : otherName) = kingdom->KingdomName;
    GameManagerController::Instance->report(COMMAND_ID::CLIENT_READY_START_BATTLE,
                                            {withoutBlanks(homeName), withoutBlanks(otherName)});
}

void HostServerGameManager::readyToFight(ServerKingdom& kingdom) {
    kingdom.StartBattle();
    GameManagerController& battle = *GameManagerController::Instance;
    battle.report(COMMAND_ID::CLIENT_SET_KINGDOM_START_BATTLE, {kingdom.ClientID});
    kingdom.StaminaManager.StartRunning();
    kingdom.UpgradeManager.StartRunning();
    if (GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL && kingdom.GetIsHome()) kingdom.UpgradeForTut();
}

void HostServerGameManager::spawnArmy(ServerKingdom& kingdom, int pendingID, SOLDIER_RACE race,
                                      SOLDIER_CLASS soldierClass, int level, engine::Vec3 position) {
    ServerTeamSoldier* team = kingdom.AddNewArmy(race, soldierClass, level, position);
    if (!team) return;
    team->SetDeployState();
    GameManagerController::Instance->report(
        COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY,
        {kingdom.ClientID, pendingID, team->TeamID, race, soldierClass, level, position.x, position.y, position.z});
}

void HostServerGameManager::UseSpawnCommand(const std::string& clientID, SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                            int level, engine::Vec3 position) {
    constexpr int kSummoned = -10;  // no player waits for this team
    if (ServerKingdom* kingdom = GetKingdom(clientID))
        spawnArmy(*kingdom, kSummoned, race, soldierClass, level, position);
}

// ---- score and end ----

void HostServerGameManager::OnPillarDestroy(const std::string& clientID, const std::string& attackerClientID) {
    if (ServerKingdom* attacker = GetKingdom(attackerClientID)) attacker->IncreaseScore(1);
    if (ServerKingdom* kingdom = GetKingdom(clientID)) kingdom->OnPillarDestroy();
}

void HostServerGameManager::OnKingdomCrush(const std::string& clientID) {
    const ServerKingdom *loser = GetKingdom(clientID), *winner = GetEnemyKingdom(clientID);
    if (!loser || !winner) return;
    engine::log::info("<>==### win: ", winner->ClientID, " ", winner->NumberScore, " close: ", loser->ClientID, " ",
                      loser->NumberScore);
    IsCompleteBattle = true;
    GameManagerController::Instance->report(
        COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED,
        {loser->ClientID, loser->NumberScore, winner->ClientID, winner->NumberScore});
}

// ---- lookups ----

ServerKingdom* HostServerGameManager::GetKingdom(const std::string& clientID) const {
    for (const auto& kingdom : ServerKingdoms)
        if (kingdom->ClientID == clientID) return kingdom.get();
    return nullptr;
}

ServerKingdom* HostServerGameManager::GetEnemyKingdom(const std::string& clientID) const {
    for (const auto& kingdom : ServerKingdoms)
        if (kingdom->ClientID != clientID) return kingdom.get();
    return nullptr;
}

KingdomManagerJSONData HostServerGameManager::GetHostNetworkData() const {
    KingdomManagerJSONData data;
    for (const auto& kingdom : ServerKingdoms) data.Kingdoms.push_back(kingdom->ExportKingdomToNetworkData());
    return data;
}
