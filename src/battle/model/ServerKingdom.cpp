/*
 * Builds one side of the battle and keeps it going: each update advances the clocks, drops teams
 * seen to be dead, updates the others and then the cannon. TeamSoldiers lists the teams in play,
 * while everyTeam_ owns them, so leaving the list frees nothing. Places is an index over the
 * listed units and has to be rebuilt whenever that list changes. A new level goes through
 * raiseLevel first and then through raiseArmy, which reads the new Level.
 */
#include "battle/model/ServerKingdom.h"

#include <algorithm>

#include "battle/model/HostServerGameManager.h"
#include "battle/model/ServerSoldier.h"
#include "battle/model/ZaviVaviraGameUtil.h"
#include "design/DesignHelper.h"
#include "names/BattlePositions.h"

using engine::Vec3;

ServerKingdom::ServerKingdom(HostServerGameManager& host, const KingdomJoin& join, int kingdomID, bool isHome)
    : KingdomEconomy(join), KingdomID(kingdomID), host_(host), isHome_(isHome) {
    using P = PRE_DEFINE_POSITION;
    // The id is the number of buildings so far, so the order of the calls below makes the castle 0
    // and the wall 1. GetMainPillar and GetWallPillar rely on that.
    const auto build = [&](std::unique_ptr<ServerPillar> building, Ser_Pillar design, float x, float y) {
        design.ClientID = ClientID;
        design.KingdomID = KingdomID;
        design.PillarID = static_cast<int>(Pillars.size());
        design.PositionX = x;
        design.PositionY = y;
        building->Initialize(design);
        Pillars.push_back(std::move(building));
    };
    build(std::make_unique<ServerCastle>(*this), DesignHelper::GetDesignPillarMain(join.Level),
          isHome ? P::BLUE_CASTLE_POS_X : P::RED_CASTLE_POS_X, P::BLUE_CASTLE_POS_Y);
    build(std::make_unique<ServerWall>(*this), DesignHelper::GetDesignPillarWall(join.Level),
          isHome ? P::BLUE_WALL_POS_X : P::RED_WALL_POS_X, isHome ? P::BLUE_WALL_POS_Y : P::RED_WALL_POS_Y);

    const Vec3 upper = isHome ? Vec3(P::BLUE_BOW_MAN_UP_POS_X, P::BLUE_BOW_MAN_UP_POS_Y)
                              : Vec3(P::RED_BOW_MAN_UP_POS_X, P::RED_BOW_MAN_UP_POS_Y);
    const Vec3 lower = isHome ? Vec3(P::BLUE_BOW_MAN_DOWN_POS_X, P::BLUE_BOW_MAN_DOWN_POS_Y)
                              : Vec3(P::RED_BOW_MAN_DOWN_POS_X, P::RED_BOW_MAN_DOWN_POS_Y);
    AddNewArmy(SOLDIER_RACE::NONE, SOLDIER_CLASS::BOW_MAN, join.Level, upper);
    AddNewArmy(SOLDIER_RACE::NONE, SOLDIER_CLASS::BOW_MAN, join.Level, lower);

    const Vec3 cannon =
        isHome ? Vec3(P::BLUE_CANNON_POS_X, P::BLUE_CANNON_POS_Y) : Vec3(P::RED_CANNON_POS_X, P::RED_CANNON_POS_Y);
    Cannon = std::make_unique<ServerCannon>(*this, cannon, DesignHelper::GetDesignPillarMain(Level));
    // Comes last because OrderCheck copies the stamina as it is now, after the archers have gone
    // through pay.
    if (join.IsFromElsewhere) Orders.emplace(*this);
}

ServerKingdom::~ServerKingdom() = default;

// ---- armies ----

ServerTeamSoldier* ServerKingdom::AddNewArmy(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, Vec3 position) {
    return AddNewArmy(race, soldierClass, level, position, GetEquippedCharacterKindTalentBranchIndices(soldierClass));
}

ServerTeamSoldier* ServerKingdom::AddNewArmy(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, Vec3 position,
                                             const std::array<int, 3>& talentBranchIndices) {
    const auto [branch1, branch2, branch3] = talentBranchIndices;
    Ser_Soldier design = DesignHelper::GetDesignSoldierData(race, soldierClass, level, branch1, branch2, branch3);
    // A size of 0 marks a race and class that do not belong together. Leaving here costs no
    // stamina and uses up no team id.
    if (design.Size <= 0) return nullptr;
    design.ClientID = ClientID;
    design.KingdomID = KingdomID;
    // Only a proposal: TeamCount moves on in the last overload, once the team has been
    // initialized.
    design.TeamID = TeamCount;
    design.Race = race;
    design.JobClass = soldierClass;

    Ser_TeamController team;
    team.ClientID = ClientID;
    team.KingdomID = KingdomID;
    team.TeamID = TeamCount;
    team.DeployTime = design.Deploy_Time;
    team.PositionX = position.x;
    team.PositionY = position.y;
    // Each unit gets a copy of the finished design, so the ids above must be filled in first. The
    // loop below adds only what differs between the units.
    team.Soldiers.assign(static_cast<std::size_t>(design.Size), design);
    const auto places =
        ZaviVaviraGameUtil::GetArrangePositionForTeam(soldierClass, design.Size, !isHome_, host_.surroundings().dice());
    for (int i = 0; i < design.Size; ++i) {
        Ser_Soldier& soldier = team.Soldiers[i];
        soldier.SoldierID = i;
        soldier.PositionX = places[i].x;
        soldier.PositionY = places[i].y;
        soldier.PositionZ = 0;
    }
    ServerTeamSoldier* added = AddNewArmy(team);
    // Paid here and not in the overload for a ready team, so a caller of that one adds a team
    // without any price.
    if (added) pay(design.Cost);
    return added;
}

ServerTeamSoldier* ServerKingdom::AddNewArmy(const Ser_TeamController& team) {
    auto added = std::make_unique<ServerTeamSoldier>(*this);
    // A team that fails to initialize is freed on return and has entered neither list.
    if (!added->Initialize(team, KingdomID + 1, KingdomID)) return nullptr;
    TeamSoldiers.push_back(added.get());
    // Must follow the push_back, for it walks TeamSoldiers; without it the new units would have no
    // valid PlaceIndex.
    collectPlaces();
    everyTeam_.push_back(std::move(added));
    // Ids may come from outside and skip ahead, and no later team may get one twice. With
    // TeamCount 3, a team 7 leads to 8 and a team 1 to 4.
    TeamCount = std::max(TeamCount, team.TeamID) + 1;
    return TeamSoldiers.back();
}

// ---- battle ----

void ServerKingdom::StartBattle() {
    for (std::size_t i = 0; i < TeamSoldiers.size(); ++i)
        if (TeamSoldiers[i]->TeamBestJob == SOLDIER_CLASS::BOW_MAN) TeamSoldiers[i]->SetMarchingState();
    Cannon->SetCannonFind();
}

void ServerKingdom::UpdateClocks(float updateTime) {
    StaminaManager.UpdateStamina(updateTime);
    UpgradeManager.UpdateUpgradeObject(updateTime);
    if (Orders) Orders->updateClock(updateTime);
    const bool ready = UpgradeManager.ReadyToUpgradeOnlyCooldown();
    // Reported only when the answer changes, not on every update.
    if (ready != AvaibleUpgrade) {
        AvaibleUpgrade = ready;
        host_.surroundings().report(UpgradeAvailable{ClientID, ready});
    }
}

void ServerKingdom::UpdateKingdom(float updateTime) {
    UpdateClocks(updateTime);
    // By index, since a team added during an update would invalidate iterators. After an erase the
    // index stays, because the next team has moved into that position.
    for (std::size_t i = 0; i < TeamSoldiers.size();) {
        if (TeamSoldiers[i]->State == TEAM_STATE::DEATH) {
            TeamSoldiers.erase(TeamSoldiers.begin() + static_cast<std::ptrdiff_t>(i));
            // The removed units would otherwise keep their places and still be met by others.
            collectPlaces();
        } else {
            TeamSoldiers[i++]->UpdateTeamController(updateTime);
        }
    }
    Cannon->UpdateCannon(updateTime);
}

// Starts from nothing, so every PlaceIndex given out earlier is replaced. Teams of archers are
// left out, which is why ServerSoldier::updatePlace skips them too.
void ServerKingdom::collectPlaces() {
    Places.clear();
    HasGiants = false;
    for (const ServerTeamSoldier* team : TeamSoldiers) {
        if (team->TeamBestJob == SOLDIER_CLASS::BOW_MAN) continue;
        HasGiants |= team->TeamClass == SOLDIER_CLASS::GIANT;
        for (ServerSoldier* soldier : team->Soldiers) {
            // The larger radius is taken so that a search finds a unit by its body as well as by
            // its BoundRange. The index must be stored before updatePlace uses it.
            soldier->PlaceIndex = Places.add(*soldier, std::max(soldier->PhysicsBody->Radius, soldier->BoundRange));
            soldier->updatePlace();
        }
    }
}

void ServerKingdom::Upgrade() {
    // At the last level raiseLevel gives false, and the army stays untouched.
    if (raiseLevel(false)) raiseArmy();
}

void ServerKingdom::UpgradeForTut() {
    if (raiseLevel(true)) raiseArmy();
}

void ServerKingdom::raiseArmy() {
    for (ServerTeamSoldier* team : TeamSoldiers) {
        // A titan has no levels, and its design knows nothing of the strength that it has gathered.
        if (team->State == TEAM_STATE::DEATH || team->TeamRace == SOLDIER_RACE::TITAN) continue;
        // Brings a team to the kingdom's level even if it was created at another one.
        team->Upgrade(design(team->TeamRace, team->TeamClass));
    }
    for (const auto& pillar : Pillars) pillar->Upgrade(Level);
    Cannon->Upgrade(DesignHelper::GetDesignPillarMain(Level));
}

void ServerKingdom::OnPillarDestroy() {
    // Goes by State, so a building must already be marked DEATH when this is called. The fall of
    // the wall alone ends here, as the castle still stands.
    for (const auto& pillar : Pillars)
        if (pillar->IsMainPillar && pillar->State != PILLAR_STATE::DEATH) return;
    Cannon->SetDeathState();
    host_.OnKingdomCrush(ClientID);
}

// ---- lookups ----

ServerPillar* ServerKingdom::GetPillar(int index) const {
    // With the two buildings of the constructor, -1 and 2 both give null.
    return index >= 0 && index < static_cast<int>(Pillars.size()) ? Pillars[index].get() : nullptr;
}

ServerTeamSoldier* ServerKingdom::GetTeamSoldierFromKingdom(int teamID) const {
    // A dead team is still found until the next UpdateKingdom removes it; after that the answer is
    // null.
    for (ServerTeamSoldier* team : TeamSoldiers)
        if (team->TeamID == teamID) return team;
    return nullptr;
}

ServerSoldier* ServerKingdom::GetSoldierFromKingdom(int teamID, int soldierID) const {
    const ServerTeamSoldier* team = GetTeamSoldierFromKingdom(teamID);
    return team ? team->GetSoldierFromTeam(soldierID) : nullptr;
}

KingdomJSONData ServerKingdom::ExportKingdomToNetworkData() const {
    KingdomJSONData data;
    data.ClientID = ClientID;
    data.KingdomID = static_cast<std::uint8_t>(KingdomID);
    data.stamina = StaminaManager.ExportToNetworkData();
    for (const ServerTeamSoldier* team : TeamSoldiers) {
        // A dead team that is still listed leaves an entry with default values, so the entries
        // match TeamSoldiers one to one.
        auto& place = data.TeamSoldiers.emplace_back();
        if (team->State != TEAM_STATE::DEATH) place = team->ExportTeamToNetworkData();
    }
    for (const auto& pillar : Pillars) data.Pillars.push_back(pillar->ExportPillarToNetWorkData());
    return data;
}
