#pragma once
// The view of one team: an object at the team's place that has its units as children. It follows the state that the
// host's commands give it, lets its units drop in by the times of BattlePace, and moves as a whole while it marches.
#include <string>
#include <vector>

#include "battle/client/IClientBattleObject.h"
#include "battle/model/BattlePace.h"
#include "battle/model/ServerTeamSoldier.h"
#include "services/VornGameObject.h"

class ClientSoldier;
class DeployClockController;

class ClientTeamSoldier : public VornGameObject {
public:
    void Initialize(const Ser_TeamController& teamData, int layer);
    void SetTeamID(int id);  // the host's, in place of the one from the time of the drag
    void UpdateTeamController(float updateTime);

    // ---- what the host's commands ask for ----
    void SetDeployState();    // the clock counts down, then the units drop in
    void SetMarchingState();  // the units drop in now; archers on the wall just start
    void SetFightingState();
    void SetDeathState() { State = TEAM_STATE::DEATH; }
    void SetTarget(IClientBattleObject* target, engine::Vec3 position);  // without a target: to the place
    void SetTargetDirection(engine::Vec3 direction) { _DirectionToTarget = direction; }
    void SortTeam(float duration);  // back into formation
    void Upgrade(const Ser_Soldier& design);
    void ImportNetworkData(const TeamJSONData& data);
    // What a host model needs to go on with this team, in the host's field: its record, and for each unit the hit
    // points and the place in the team.
    Ser_TeamController GetTeamProperties(std::vector<int>& currentHps, std::vector<engine::Vec3>& localPositions) const;

    void RefreshTeamType();  // one of its units took off or landed

    void Victory();
    void Lose();
    void HideTeamInTheEnd();
    void DestroyTeam();          // its units play their death
    void DestroyTeamImediate();  // and here they are gone at once

    ClientSoldier* GetSoldierFromTeam(int soldierID) const;
    SOLDIER_CLASS GetPrimaryJob() const;  // of most living units
    engine::Vec3 Direction() const { return _DirectionToTarget; }
    bool CheckCanAttack(SoldierTypes enemyAttackTypes) const;  // whether such an attacker can hurt it now
    engine::Vec2 GetSizeBound() const;                         // width and height of its footprint
    float GetTeamSpeed() const;
    std::string GetTeamName() const;  // as players read it

    std::string ClientID;
    int KingdomID = 0, TeamID = 0;
    TEAM_STATE State = TEAM_STATE::STAND;
    SOLDIER_RACE TeamRace = SOLDIER_RACE::NONE;
    SOLDIER_CLASS TeamBestJob = SOLDIER_CLASS::NONE;  // BOW_MAN marks the archers on the wall
    SOLDIER_TYPE TeamType = SOLDIER_TYPE::GROUND;
    std::vector<ClientSoldier*> Soldiers;  // the living, in the order of their making

private:
    void addSoldier(Ser_Soldier design, int layer);
    void updateDeploying(float updateTime);
    void updateMarching(float updateTime);
    void updateSoldiers(float updateTime);
    bool isHeldByTutorial() const;
    engine::Vec3 clockPlace() const;
    void hideClock(bool isAnimated);

    // How the units come onto the field, and what follows when all have.
    void dropFromSky();
    void riseFromGround();
    void burstFromShip();
    void fallAsMeteor();
    void completeLanding();

    int SoldierCount = 0;                      // of all that were made
    std::vector<engine::Vec3> _BeginPosArray;  // formation: local places by number of creation
    engine::Vec3 _DirectionToTarget;
    engine::Ref<IClientBattleObject> EnemyTarget;
    engine::Vec3 TargetPosition;  // where it marches without a target
    engine::Ref<DeployClockController> _DeployDisplay_CG;
    DropIn dropIn_;
    float untilLanded_ = 0;  // seconds of the drop-in that are left
};
