#pragma once
// The battle model that decides everything. Lives on the device that hosts; steps the kingdoms, carries out the
// players' decisions, keeps the score and ends the battle. What it does to the views leaves it as commands.
#include <memory>
#include <string>
#include <vector>

#include "battle/model/IModelSurroundings.h"
#include "battle/model/ServerKingdom.h"
#include "battle/protocol/BattleSnapshot.h"
#include "battle/protocol/Command.h"
#include "engine/base/Checked.h"

class HostServerGameManager {
public:
    explicit HostServerGameManager(IModelSurroundings& surroundings);
    ~HostServerGameManager();

    IModelSurroundings& surroundings() const { return surroundings_; }
    void UpdateGame(float updateTime);
    void UpdateClocks(float updateTime);  // stamina and upgrades alone
    // One decision of a player. Unknown kingdoms and teams are ignored, and so is what is no decision.
    void ExcuteCommand(const Command& command);

    engine::Checked<ServerKingdom> GetKingdom(const std::string& clientID) const;
    engine::Checked<ServerKingdom> GetEnemyKingdom(const std::string& clientID) const;  // the first other one
    void OnPillarDestroy(const std::string& clientID, const std::string& attackerClientID);
    void OnKingdomCrush(const std::string& clientID);
    KingdomManagerJSONData GetHostNetworkData() const;
    // A team that the model itself calls in, with the talents of its kingdom's deck.
    void UseSpawnCommand(const std::string& clientID, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level,
                         engine::Vec3 position);
    // With its buildings, archers and cannon.
    ServerKingdom& CreateNewServerKingdom(const KingdomJoin& join);

    std::vector<std::unique_ptr<ServerKingdom>> ServerKingdoms;  // in the order of joining
    bool IsCompleteBattle = false;                               // no longer stepped

private:
    void execute(const KingdomJoin& join);
    void execute(const Ready& input);
    void execute(const ReadyToFight& input);
    void execute(const DeployComplete& input);
    void execute(const SpawnArmy& input);
    void execute(const KingdomUpgrade& input);
    void execute(const StaminaProcess& input);
    void spawn(ServerKingdom& kingdom, const SpawnArmy& order);

    IModelSurroundings& surroundings_;
    int _NumberClientReady = 0;
};
