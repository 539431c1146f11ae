#include "battle/client/FakingHostHelper.h"

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/model/ServerSoldier.h"
#include "engine/scene/ComponentTable.h"

void FakingHostHelper::CloneHost(HostServerGameManager& host) {
    const KingdomManagerClient& views = *KingdomManagerClient::current();
    for (const ClientKingdom* kingdom : {views.HomeKingdom(), views.EnemyKingdom()})
        if (kingdom) CloneKingdomFromThisClient(host, *kingdom);
}

void FakingHostHelper::CloneKingdomFromThisClient(HostServerGameManager& host, const ClientKingdom& shown) {
    const BattleSide& side = shown.side();
    ServerKingdom& kingdom = host.CreateNewServerKingdom(side);
    while (kingdom.Level < side.Level) kingdom.Upgrade();
    kingdom.StaminaManager = side.StaminaManager;
    kingdom.UpgradeManager = side.UpgradeManager;
    kingdom.AvaibleUpgrade = side.ServerUpgradeAvaible;
    kingdom.NumberScore = side.Scores;
    if (kingdom.StaminaManager.Running) kingdom.StartBattle();
    ClonePillar(kingdom.GetMainPillar(), *shown.pillar(0));
    ClonePillar(kingdom.GetWallPillar(), *shown.GetWall());
    CloneTeams(kingdom, shown);
}

void FakingHostHelper::ClonePillar(ServerPillar& pillar, const ClientPillar& shown) {
    constexpr float kAttackTime = 2;  // as at the start: buildings do not fight themselves
    pillar.SetPillarProperties(shown.State, shown.GetCurrentHp(), kAttackTime, kAttackTime);
}

void FakingHostHelper::CloneTeams(ServerKingdom& kingdom, const ClientKingdom& shown) {
    // The kingdom comes with archers of its own; they are gone where the wall is.
    if (kingdom.GetWallPillar().IBattleObjectIsDead())
        for (ServerTeamSoldier* archers : kingdom.TeamSoldiers)
            for (ServerSoldier* archer : archers->Soldiers) archer->SetDeath();

    for (const ClientTeamSoldier* team : shown.Army) {
        const bool isUnknownToHost = team->TeamID >= ClientKingdom::kFirstPendingID;
        if (team->TeamBestJob == SOLDIER_CLASS::BOW_MAN || team->State == TEAM_STATE::DEATH || isUnknownToHost)
            continue;
        std::vector<int> currentHps;
        std::vector<engine::Vec3> localPositions;
        Ser_TeamController record = team->GetTeamProperties(currentHps, localPositions);
        for (Ser_Soldier& soldier : record.Soldiers) soldier.KingdomID = kingdom.KingdomID;
        ServerTeamSoldier* added = kingdom.AddNewArmy(record);
        if (!added) continue;
        added->SetTeamProperties(currentHps, localPositions);
        switch (team->State) {
            case TEAM_STATE::DEPLOY: added->SetDeployState(); break;
            case TEAM_STATE::MARCHING: added->SetMarchingState(); break;
            default: added->SetFightState(true); break;
        }
    }
}

COMPONENT(FakingHostHelper) {}
