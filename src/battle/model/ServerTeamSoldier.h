#pragma once
// Host model of one deployed card: units of one kind that march together and split up into single fighters once they
// meet the enemy.
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "battle/model/IServerBattleObject.h"
#include "battle/protocol/BattleSnapshot.h"
#include "battle/protocol/BattleTypes.h"
#include "engine/base/Vec.h"

class ServerKingdom;
class ServerSoldier;

// What a team is built from: one design record a unit, each with the unit's ids and its offset from the team.
struct Ser_TeamController {
    std::string ClientID;
    int KingdomID = 0, TeamID = 0;
    float DeployTime = 0;  // seconds
    float PositionX = 0, PositionY = 0, PositionZ = 0;
    int State = 0;  // a TEAM_STATE
    std::vector<Ser_Soldier> Soldiers;
};

class ServerTeamSoldier {
public:
    explicit ServerTeamSoldier(ServerKingdom& kingdom);
    ~ServerTeamSoldier();
    // False when a unit's race and class do not belong together; the team is then of no use.
    bool Initialize(const Ser_TeamController& teamData, int teamLayer, int kingdomID);

    void SetDeployState();
    // The deployment is complete: marches, or fights at once if its kind never marches. Nothing for a team that has
    // left DEPLOY, such as one that died as it came.
    void SetMarchingState();
    void SetFightState(bool isSendToClient);
    void UpdateTeamController(float updateTime);
    void OnSoldierDeath();
    void Upgrade(const Ser_Soldier& upgradeSoldierData);
    TeamJSONData ExportTeamToNetworkData() const;
    // Of a team that another device has led so far: a value for each of its units.
    void SetTeamProperties(std::span<const int> currentHps, std::span<const engine::Vec3> localPositions);

    ServerKingdom& GetKingdom() const { return kingdom_; }
    ServerSoldier* GetSoldierFromTeam(int soldierID) const;
    IServerBattleObject* GetNearestEnemyTarget();
    float GetYLineForPosition(engine::Vec3) const { return ROAD_LINE_2; }
    float GetTeamSpeed() const;
    engine::Vec3 GetDirection() const { return _Direction; }
    bool GetIsMeleeType() const;
    SOLDIER_CLASS GetPrimaryJob() const;

    static constexpr float ROAD_LINE_2 = 0.5f;  // y of the road through the gap in the fence

    std::string ClientID;
    int KingdomID = 0, TeamID = 0;
    TEAM_STATE State = TEAM_STATE::DEPLOY;
    std::vector<ServerSoldier*> Soldiers;             // without those whose death has been seen to
    engine::Vec3 Position, Rotation;                  // a unit stands at Position + its LocalPosition
    SOLDIER_CLASS TeamBestJob = SOLDIER_CLASS::NONE;  // of most units; BOW_MAN marks the archers on the wall
    float Range = 0, RangeFind = 0, BoundRange = 0;   // from its centre, its spread included
    float DeployTime = 0;                             // run down by the view of the device that deploys
    int TotalSoldierInTeam = 0;
    int TeamLayer = 0;
    SOLDIER_RACE TeamRace = SOLDIER_RACE::NONE;
    SOLDIER_CLASS TeamClass = SOLDIER_CLASS::NONE;
    SOLDIER_TYPE TeamType = SOLDIER_TYPE::GROUND;
    SoldierTypes TeamTargetTypes;

private:
    void UpdateTeamMarching(float updateTime);
    void takeRoadThroughGate(const IServerBattleObject& enemy);
    void marchTo(IServerBattleObject& enemy);
    float spread() const;

    ServerKingdom& kingdom_;
    std::vector<std::unique_ptr<ServerSoldier>> everySoldier_;  // until the battle ends: others still point at them
    IServerBattleObject* _EnemyTarget = nullptr;
    engine::Vec3 _TargetPosition;  // where it marches without a target
    engine::Vec3 _Direction;       // of length 1 while it marches
};
