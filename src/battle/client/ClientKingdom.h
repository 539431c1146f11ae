#pragma once
// One side of a battle as this device shows it: its army, castle, wall and cannon. What the side has and may do stands
// in its BattleSide, which every battle keeps, shown or not; the views follow it.
#include <array>
#include <string>
#include <vector>

#include "battle/model/BattleSide.h"
#include "battle/model/ServerTeamSoldier.h"
#include "battle/protocol/BattleSnapshot.h"
#include "engine/base/Ref.h"
#include "services/VornGameObject.h"

class ClientCannon;
class ClientCastle;
class ClientPillar;
class ClientQueen;
class ClientSoldier;
class ClientTeamSoldier;

class ClientKingdom : public VornGameObject {
public:
    // With its buildings, cannon and the archers on the wall. Kingdom id: 0 home, 1 the enemy.
    void Initialize(BattleSide& side, int kingdomID);
    void UpdateKingdom(float updateTime);
    void StartBattle();
    void Victory();
    void Lose();
    void ImportNetworkData(const KingdomJSONData& data);

    // ---- army ----
    // A new team of this kind, standing at a place of this device's field. Also the ghost that follows the player's
    // finger.
    ClientTeamSoldier& AddNewTeam(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, engine::Vec2 place);
    void AddNewTeam(ClientTeamSoldier& team);                        // one that was pulled out before
    ClientTeamSoldier* PullTeamSoldier(int teamID);                  // out of the army, alive; null: no such team
    void RemoveTeamFromKingdom(int teamID);                          // and destroys it at once
    void raiseTeam(ClientTeamSoldier& team);                         // to the kingdom's present level
    ClientTeamSoldier* GetTeamSoldierFromKingdom(int teamID) const;  // null: no such team
    ClientSoldier* GetSoldierFromKingdom(int teamID, int soldierID) const;

    ClientCastle* GetMainCastle() const;
    ClientQueen* Queen() const;  // on the castle; null when there is none
    ClientPillar* GetWall() const { return Pillars[1]; }
    ClientPillar* pillar(int pillarID) const;  // null: no such building

    // ---- what its side has ----
    BattleSide& side() const { return *side_; }
    const std::string& ClientID() const { return side_->ClientID; }
    bool IsHome() const { return side_->IsHome; }
    int Level() const { return side_->Level; }
    MINI_MAP MiniMap() const { return side_->MiniMap; }
    StaminaObject& StaminaManager() const { return side_->StaminaManager; }
    UpgradeObject& UpgradeManager() const { return side_->UpgradeManager; }

    // A ghost is numbered from here until the host names it, so that no command can mean it.
    static constexpr int kFirstPendingID = 1'000'000;

    int KingdomID = 0;
    int KingdomLayerMaskID = 0;
    std::vector<ClientTeamSoldier*> Army;    // the living, in the order of their coming; the first two are the archers
    std::array<ClientPillar*, 2> Pillars{};  // castle, wall
    engine::Ref<ClientCannon> Cannon;        // goes when its castle falls

private:
    void createPillar(int pillarID);
    void createCannon();
    void createArchers();
    void showUpgrade();  // of all it has, to the level that its side has reached

    BattleSide* side_ = nullptr;
    int shownLevel_ = 1, preparedLevel_ = 1, preparedPart_ = 0;
    int nextID_ = kFirstPendingID;
};
