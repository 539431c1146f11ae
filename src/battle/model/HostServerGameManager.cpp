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
    std::visit(
        [this](const auto& record) {
            if constexpr (requires { execute(record); }) execute(record);
        },
        command);
}

// ---- inputs ----

void HostServerGameManager::execute(const KingdomJoin& join) { CreateNewServerKingdom(join); }

ServerKingdom& HostServerGameManager::CreateNewServerKingdom(const KingdomJoin& join) {
    const GameManagerController& battle = *GameManagerController::Instance;
    const bool isHome = battle.GetIsHome(join.ClientID) != battle.NetworkServer_GC->IsFakingHost;
    const int kingdomID = static_cast<int>(ServerKingdoms.size());
    return *ServerKingdoms.emplace_back(std::make_unique<ServerKingdom>(*this, join, kingdomID, isHome));
}

// The battle begins when both sides have said that they are ready.
void HostServerGameManager::execute(const Ready& input) {
    ++_NumberClientReady;
    engine::log::info("<>===### NUMBER READY: -->: ", _NumberClientReady, " ", input.ClientID, " ", input.Name);
    if (ServerKingdom* kingdom = GetKingdom(input.ClientID)) kingdom->KingdomName = input.Name;
    if (_NumberClientReady < 2) return;

    BattleReady begin;
    for (const auto& kingdom : ServerKingdoms)
        (kingdom->GetIsHome() ? begin.HomeName : begin.OtherName) = kingdom->KingdomName;
    GameManagerController::Instance->report(begin);
}

void HostServerGameManager::execute(const ReadyToFight& input) {
    ServerKingdom* kingdom = GetKingdom(input.ClientID);
    if (!kingdom) return;
    kingdom->StartBattle();
    GameManagerController::Instance->report(KingdomStartBattle{kingdom->ClientID});
    kingdom->StaminaManager.StartRunning();
    kingdom->UpgradeManager.StartRunning();
    if (GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL && kingdom->GetIsHome()) kingdom->UpgradeForTut();
}

void HostServerGameManager::execute(const DeployComplete& input) {
    const ServerKingdom* kingdom = GetKingdom(input.Team.ClientID);
    if (ServerTeamSoldier* team = kingdom ? kingdom->GetTeamSoldierFromKingdom(input.Team.TeamID) : nullptr)
        team->SetMarchingState();
}

void HostServerGameManager::execute(const SpawnArmy& input) {
    ServerKingdom* kingdom = GetKingdom(input.ClientID);
    if (!kingdom) return;
    ServerTeamSoldier* team = kingdom->AddNewArmy(input.Race, input.Class, input.Level, input.Position);
    if (!team) return;
    team->SetDeployState();
    GameManagerController::Instance->report(TeamStartDeploy{input.ClientID, input.PendingID, team->TeamID, input.Race,
                                                            input.Class, input.Level, input.Position});
}

void HostServerGameManager::execute(const KingdomUpgrade& input) {
    ServerKingdom* kingdom = GetKingdom(input.ClientID);
    if (!kingdom) return;
    kingdom->Upgrade();
    GameManagerController::Instance->report(KingdomUpgraded{kingdom->ClientID, kingdom->Level});
}

// For the other device's view; the model keeps its own stamina.
void HostServerGameManager::execute(const StaminaProcess& input) {
    if (GetKingdom(input.ClientID))
        GameManagerController::Instance->report(StaminaUpdate{input.ClientID, input.Stamina, input.ClockValue});
}

void HostServerGameManager::UseSpawnCommand(const std::string& clientID, SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                            int level, engine::Vec3 position) {
    constexpr int kSummoned = -10;  // no player waits for this team
    execute(SpawnArmy{clientID, kSummoned, race, soldierClass, level, position});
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
        BattleOver{loser->ClientID, loser->NumberScore, winner->ClientID, winner->NumberScore});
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
