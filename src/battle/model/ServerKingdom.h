#pragma once
// Host model of one side of a battle: its buildings, cannon, teams, stamina, upgrades and deck.
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/model/KingdomEconomy.h"
#include "battle/model/OrderCheck.h"
#include "battle/model/ServerCannon.h"
#include "battle/model/ServerPillar.h"
#include "battle/model/ServerTeamSoldier.h"
#include "battle/model/UnitPlaces.h"
#include "battle/protocol/BattleSnapshot.h"

class HostServerGameManager;

class ServerKingdom : public KingdomEconomy {
public:
    // With its buildings, archers and cannon. A home kingdom belongs to this device; it stands on the left and advances
    // to the right.
    ServerKingdom(HostServerGameManager& host, const KingdomJoin& join, int kingdomID, bool isHome);
    ~ServerKingdom();

    // Builds a team, adds it and pays for it, whether or not the stamina suffices. Nothing is built and null returned
    // for a race and class that do not belong together. Without indices the talents are those of the deck.
    ServerTeamSoldier* AddNewArmy(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, engine::Vec3 position);
    ServerTeamSoldier* AddNewArmy(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, engine::Vec3 position,
                                  const std::array<int, 3>& talentBranchIndices);
    ServerTeamSoldier* AddNewArmy(const Ser_TeamController& team);

    void StartBattle();
    void UpdateKingdom(float updateTime);
    void UpdateClocks(float updateTime);  // the part of it that goes on without a fight
    void Upgrade();
    void UpgradeForTut();  // free
    void IncreaseScore(int score) { NumberScore += score; }
    void collectPlaces();    // after a unit or a team has come or gone
    void OnPillarDestroy();  // the kingdom is lost when no main building stands

    ServerPillar& GetMainPillar() const { return *Pillars[0]; }
    ServerPillar& GetWallPillar() const { return *Pillars[1]; }
    ServerPillar* GetPillar(int index) const;
    ServerTeamSoldier* GetTeamSoldierFromKingdom(int teamID) const;
    ServerSoldier* GetSoldierFromKingdom(int teamID, int soldierID) const;
    KingdomJSONData ExportKingdomToNetworkData() const;
    HostServerGameManager& GetHost() const { return host_; }
    bool GetIsHome() const { return isHome_; }

    const int KingdomID;                                 // its place in the host's list
    std::vector<std::unique_ptr<ServerPillar>> Pillars;  // 0 the castle, 1 the wall
    std::vector<ServerTeamSoldier*> TeamSoldiers;        // in the order of creation, without those seen to be dead
    UnitPlaces Places;                                   // of its units, without the archers on the wall
    bool HasGiants = false;                              // among them
    std::unique_ptr<ServerCannon> Cannon;
    int TeamCount = 0;                 // teams ever added: the id of the next one
    bool AvaibleUpgrade = false;       // as last reported
    int NumberScore = 0;               // buildings that it has destroyed
    std::optional<OrderCheck> Orders;  // of a player at another device

private:
    void raiseArmy();  // and its buildings, to the kingdom's level

    HostServerGameManager& host_;
    bool isHome_;
    std::vector<std::unique_ptr<ServerTeamSoldier>> everyTeam_;  // until the battle ends: others still point at them
};
