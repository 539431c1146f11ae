/*
 * Holds the kingdoms of a battle, steps them, and turns players' inputs into changes of the model
 * and reports to its surroundings. ExcuteCommand picks the execute overload by the record's type;
 * the kingdom is then looked up by client id, so joins have to come before the inputs that refer
 * to them. The second Ready opens the battle, ReadyToFight starts a side, and OnKingdomCrush sets
 * the flag that stops UpdateGame.
 */
#include "battle/model/HostServerGameManager.h"

#include "battle/model/ServerSoldier.h"
#include "engine/base/Faults.h"
#include "engine/base/Log.h"

HostServerGameManager::HostServerGameManager(IModelSurroundings& surroundings) : surroundings_(surroundings) {}
HostServerGameManager::~HostServerGameManager() = default;

void HostServerGameManager::UpdateGame(float updateTime) {
    if (IsCompleteBattle) return;
    // The end flag is not asked again inside the loop: if one kingdom's step ends the battle, the
    // kingdoms after it still finish this step.
    for (std::size_t i = 0; i < ServerKingdoms.size(); ++i)
        engine::guarded([&] { ServerKingdoms[i]->UpdateKingdom(updateTime); }, "host's kingdom ", i);
}

void HostServerGameManager::UpdateClocks(float updateTime) {
    for (const auto& kingdom : ServerKingdoms) kingdom->UpdateClocks(updateTime);
}

void HostServerGameManager::ExcuteCommand(const Command& command) {
    std::visit(
        [this]<class Record>(const Record& record) {
            // Records that are no inputs, such as the model's own reports, compile to nothing here
            // and so need no execute overload.
            if constexpr (InputRecord<Record>) execute(record);
        },
        command);
}

// ---- inputs ----

namespace {
void leaveOut(const auto& order) {
    engine::log::error(order.ID, " of ", order.ClientID, " is left out: its player cannot have ordered it");
}
}  // namespace

void HostServerGameManager::execute(const KingdomJoin& join) { CreateNewServerKingdom(join); }

ServerKingdom& HostServerGameManager::CreateNewServerKingdom(const KingdomJoin& join) {
    // The count before the insertion becomes the number: 0 for the first join, 1 for the second.
    // The kingdom is held by pointer, so the returned reference survives later growth of the list.
    const int kingdomID = static_cast<int>(ServerKingdoms.size());
    return *ServerKingdoms.emplace_back(
        std::make_unique<ServerKingdom>(*this, join, kingdomID, surroundings_.standsLeft(join.ClientID)));
}

// The battle begins when both sides have said that they are ready.
void HostServerGameManager::execute(const Ready& input) {
    ++_NumberClientReady;
    engine::log::info("<>===### NUMBER READY: -->: ", _NumberClientReady, " ", input.ClientID, " ", input.Name);
    // The name is stored before the count is tested, so that the report below also has the name of
    // the side that completes the pair.
    if (ServerKingdom* kingdom = GetKingdom(input.ClientID)) kingdom->Name = input.Name;
    if (_NumberClientReady < 2) return;

    BattleReady begin;
    for (const auto& kingdom : ServerKingdoms)
        (kingdom->GetIsHome() ? begin.HomeName : begin.OtherName) = kingdom->Name;
    surroundings_.report(begin);
}

void HostServerGameManager::execute(const ReadyToFight& input) {
    ServerKingdom* kingdom = GetKingdom(input.ClientID);
    if (!kingdom) return;
    // Only a side with Orders is held to the count of two; one without may start earlier.
    if (kingdom->Orders && _NumberClientReady < 2) return leaveOut(input);
    kingdom->StartBattle();
    surroundings_.report(KingdomStartBattle{kingdom->ClientID});
    if (!kingdom->IsComputer) kingdom->startClocks();  // the computer is ready first, and waits for the player
    for (const auto& side : ServerKingdoms)            // who says it first has not waited for the other one's line
        if (side->Orders) side->Orders->startClock();
    if (surroundings_.isFirstUpgradeFree() && kingdom->GetIsHome()) kingdom->UpgradeForTut();
}

void HostServerGameManager::execute(const DeployComplete& input) {
    // This ends the deployment that spawn began: the team leaves its deploy state and marches. An
    // unknown kingdom or team gives null and nothing happens.
    const ServerKingdom* kingdom = GetKingdom(input.Team.ClientID);
    if (ServerTeamSoldier* team = kingdom ? kingdom->GetTeamSoldierFromKingdom(input.Team.TeamID) : nullptr)
        team->SetMarchingState();
}

void HostServerGameManager::execute(const SpawnArmy& input) {
    ServerKingdom* kingdom = GetKingdom(input.ClientID);
    if (!kingdom) return;
    const bool isTitan = input.Race == SOLDIER_RACE::TITAN;  // the host itself sends it to both sides
    // The order of the tests matters: accepts is not asked for a side without Orders or for a
    // titan.
    if (kingdom->Orders && !isTitan && !kingdom->Orders->accepts(input)) return leaveOut(input);
    spawn(*kingdom, input);
}

void HostServerGameManager::spawn(ServerKingdom& kingdom, const SpawnArmy& order) {
    // No checks against Orders are made here; callers that act for a player make them first. If no
    // team comes of it, nothing is reported.
    ServerTeamSoldier* team = kingdom.AddNewArmy(order.Race, order.Class, order.Level, order.Position);
    if (!team) return;
    team->SetDeployState();
    // The order's PendingID goes back together with the new TeamID, which lets the receiver match
    // its waiting team to the real one.
    surroundings_.report(TeamStartDeploy{order.ClientID, order.PendingID, team->TeamID, order.Race, order.Class,
                                         order.Level, order.Position});
}

void HostServerGameManager::execute(const KingdomUpgrade& input) {
    ServerKingdom* kingdom = GetKingdom(input.ClientID);
    if (!kingdom) return;
    if (kingdom->Orders && !kingdom->Orders->acceptsUpgrade()) return leaveOut(input);
    // The upgrade comes first, so that the report carries the level it leaves behind.
    kingdom->Upgrade();
    surroundings_.report(KingdomUpgraded{kingdom->ClientID, kingdom->Level});
}

// For the other device's view; the model keeps its own stamina.
void HostServerGameManager::execute(const StaminaProcess& input) {
    if (GetKingdom(input.ClientID))
        surroundings_.report(StaminaUpdate{input.ClientID, input.Stamina, input.ClockValue});
}

void HostServerGameManager::UseSpawnCommand(const std::string& clientID, SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                            int level, engine::Vec3 position) {
    constexpr int kSummoned = -10;  // no player waits for this team
    // Calling spawn directly passes by the Orders check, since this team was not ordered by a
    // player.
    if (ServerKingdom* kingdom = GetKingdom(clientID))
        spawn(*kingdom, {clientID, kSummoned, race, soldierClass, level, position});
}

// ---- score and end ----

void HostServerGameManager::OnPillarDestroy(const std::string& clientID, const std::string& attackerClientID) {
    // The point is given first, so if the fall of this pillar ends the battle, the final score
    // already includes it. Either side may be unknown without affecting the other.
    if (ServerKingdom* attacker = GetKingdom(attackerClientID)) attacker->IncreaseScore(1);
    if (ServerKingdom* kingdom = GetKingdom(clientID)) kingdom->OnPillarDestroy();
}

void HostServerGameManager::OnKingdomCrush(const std::string& clientID) {
    const ServerKingdom *loser = GetKingdom(clientID), *winner = GetEnemyKingdom(clientID);
    if (!loser || !winner) return;
    engine::log::info("<>==### win: ", winner->ClientID, " ", winner->NumberScore, " close: ", loser->ClientID, " ",
                      loser->NumberScore);
    // The flag is set before the report, so whoever reacts to it already finds the battle
    // complete.
    IsCompleteBattle = true;
    surroundings_.report(BattleOver{loser->ClientID, loser->NumberScore, winner->ClientID, winner->NumberScore});
}

// ---- lookups ----

engine::Checked<ServerKingdom> HostServerGameManager::GetKingdom(const std::string& clientID) const {
    for (const auto& kingdom : ServerKingdoms)
        if (kingdom->ClientID == clientID) return kingdom.get();
    return nullptr;
}

engine::Checked<ServerKingdom> HostServerGameManager::GetEnemyKingdom(const std::string& clientID) const {
    // For a client id that has not joined this gives the first kingdom, not null, which is why
    // OnKingdomCrush checks the loser as well.
    for (const auto& kingdom : ServerKingdoms)
        if (kingdom->ClientID != clientID) return kingdom.get();
    return nullptr;
}

KingdomManagerJSONData HostServerGameManager::GetHostNetworkData() const {
    KingdomManagerJSONData data;
    for (const auto& kingdom : ServerKingdoms) data.Kingdoms.push_back(kingdom->ExportKingdomToNetworkData());
    return data;
}
