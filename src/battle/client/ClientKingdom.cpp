/*
 * Builds one side's castle, wall, archers and cannon, then keeps them in step with its BattleSide.
 * Each frame UpdateKingdom passes stamina and upgrade state to the screen, notices a new level by
 * comparing it with the one shown, drops dead teams, and updates the other teams, the buildings
 * and the cannon. Army and Pillars hold plain pointers to scene objects, so a team has to leave
 * Army before it is destroyed; a slot in Pillars, like the cannon, may be null. Initialize must
 * run first, since the accessors read side_.
 */
#include "battle/client/ClientKingdom.h"

#include <algorithm>

#include "battle/client/ClientCannon.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientQueen.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FieldController.h"
#include "battle/client/IBattleScreen.h"
#include "battle/client/LevelUpLooks.h"
#include "battle/model/ZaviVaviraGameUtil.h"
#include "battle/session/GameManagerController.h"
#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "engine/scene/ComponentTable.h"
#include "engine/templates/Template.h"
#include "names/AssetNames.h"
#include "names/BattlePositions.h"
#include "names/GameSettings.h"
#include "names/UnitClass.h"

using engine::Vec2;
using engine::Vec3;
using Place = PRE_DEFINE_POSITION;

namespace {

// Logs and returns null if the template does not load or has no T. A null parent makes the new
// object a root of the scene.
template <class T>
T* spawn(std::string_view path, engine::SceneObject* parent) {
    const auto prefab = engine::load<engine::Template>(path);
    T* made = prefab ? prefab->spawn(parent).template component<T>() : nullptr;
    if (!made) engine::log::error("No battle without ", path);
    return made;
}

}  // namespace

void ClientKingdom::Initialize(BattleSide& side, int kingdomID) {
    side_ = &side;
    KingdomID = kingdomID;
    KingdomLayerMaskID = engine::layerNamed(IsHome() ? "Team1" : "Team2");
    object().setLayer(KingdomLayerMaskID);
    // Without this, the first UpdateKingdom would take a side that starts above level 1 for one
    // just upgraded.
    shownLevel_ = Level();
    createPillar(0);
    createPillar(1);
    createArchers();
    createCannon();
}

// The own side stands on the left on both devices, where the scenery has its fence; the object above mirrors the other
// device's.
void ClientKingdom::createPillar(int pillarID) {
    // The flip here and the mirrored parent cancel out: with a flip of -1, a castle meant for x =
    // -8 gets the local x 8 and is shown at -8.
    const float flip = GameManagerController::Instance->GetFlipFromWorld().x;
    const bool isCastle = pillarID == 0;
    Ser_Pillar design =
        isCastle ? DesignHelper::GetDesignPillarMain(Level()) : DesignHelper::GetDesignPillarWall(Level());
    design.ClientID = ClientID();
    design.KingdomID = KingdomID;
    design.PillarID = pillarID;
    if (isCastle) {
        design.PositionX = flip * (IsHome() ? Place::BLUE_CASTLE_POS_X : Place::RED_CASTLE_POS_X);
        design.PositionY = Place::BLUE_CASTLE_POS_Y;
        design.PositionZ = Place::BLUE_CASTLE_POS_Z;
    } else {
        design.PositionX = flip * (IsHome() ? Place::BLUE_WALL_POS_X : Place::RED_WALL_POS_X);
        design.PositionY = IsHome() ? Place::BLUE_WALL_POS_Y : Place::RED_WALL_POS_Y;
        design.PositionZ = Place::BLUE_WALL_POS_Z;
    }
    ClientPillar* pillar =
        spawn<ClientPillar>(IsHome() ? design.pathToLoadBluePrefab : design.pathToLoadRedPrefab, &object());
    if (pillar) {
        pillar->Initialize(design, KingdomLayerMaskID);
        pillar->RefreshSpinePillar(MiniMap());
    }
    Pillars[static_cast<std::size_t>(pillarID)] = pillar;
}

void ClientKingdom::createArchers() {
    const Vec2 upper = IsHome() ? Vec2{Place::BLUE_BOW_MAN_UP_POS_X, Place::BLUE_BOW_MAN_UP_POS_Y}
                                : Vec2{Place::RED_BOW_MAN_UP_POS_X, Place::RED_BOW_MAN_UP_POS_Y};
    const Vec2 lower = IsHome() ? Vec2{Place::BLUE_BOW_MAN_DOWN_POS_X, Place::BLUE_BOW_MAN_DOWN_POS_Y}
                                : Vec2{Place::RED_BOW_MAN_DOWN_POS_X, Place::RED_BOW_MAN_DOWN_POS_Y};
    // These ids replace the pending ones from AddNewTeam, so the upper archer is 0 and the lower
    // 1, and the host's commands find them.
    int id = 0;  // as the host counts them
    for (Vec2 place : {upper, lower})
        AddNewTeam(SOLDIER_RACE::NONE, SOLDIER_CLASS::BOW_MAN, Level(), place).SetTeamID(id++);
}

// It faces by the side it belongs to, and so stands outside the mirrored kingdom.
void ClientKingdom::createCannon() {
    Cannon = spawn<ClientCannon>("Prefabs/Architects/Cannon/BaseCannon", nullptr);
    if (!Cannon) return;
    const Vec3 place = IsHome() ? Vec3(Place::BLUE_CANNON_POS_X, Place::BLUE_CANNON_POS_Y, Place::BLUE_CANNON_POS_Z)
                                : Vec3(Place::RED_CANNON_POS_X, Place::RED_CANNON_POS_Y, Place::RED_CANNON_POS_Z);
    Cannon->Initialize(ClientID(), place, DesignHelper::GetDesignPillarMain(1));
}

// ---- every frame ----

void ClientKingdom::UpdateKingdom(float updateTime) {
    IBattleScreen& screen = IBattleScreen::current();
    const float stamina = StaminaManager().GetCurrentStamina();
    const UpgradeObject& upgrade = UpgradeManager();
    screen.UpdateGUIStamina(ClientID(), stamina, StaminaManager().GetMaxStamina(), updateTime);
    screen.UpdateUpgradeGUI(ClientID(), upgrade.CooldownUpgrade, static_cast<float>(upgrade.EnergyUpgrade), Level(),
                            side_->ServerUpgradeAvaible && upgrade.ReadyToUpgradeOnlyCooldown(),
                            upgrade.ReadyToUpgradeOnlyEnergy(stamina));
    screen.UpdateSlots(updateTime, ClientID(), stamina);
    // Levels are compared, not counted: a jump from 1 to 3 between two frames leads to one
    // showUpgrade, straight to 3.
    if (shownLevel_ < Level()) showUpgrade();
    // Once the cooldown is over, the next level's looks are prepared one part a frame, which
    // spreads the work. At level 1, preparedLevel_ becomes 2 after kParts such frames, and this
    // rests until the side reaches level 2. The last level has no next one to prepare.
    if (upgrade.ReadyToUpgradeOnlyCooldown() && preparedLevel_ <= Level() && Level() < GAME_SETTING::MAX_LEVEL) {
        LevelUpLooks::prepare(IsHome(), Level() + 1, MiniMap(), preparedPart_);
        if (++preparedPart_ == LevelUpLooks::kParts) preparedLevel_ = Level() + 1, preparedPart_ = 0;
    }

    for (std::size_t i = 0; i < Army.size();) {
        ClientTeamSoldier& team = *Army[i];
        // Erasing moves the next team into slot i, so i stays: with A, a dead B and C, C is
        // updated at index 1 in the same frame. The reference means the team itself, not its slot,
        // and so still holds for DestroyTeam.
        if (team.State == TEAM_STATE::DEATH) {
            Army.erase(Army.begin() + static_cast<std::ptrdiff_t>(i));
            team.DestroyTeam();
        } else {
            team.UpdateTeamController(updateTime);
            ++i;
        }
    }
    for (ClientPillar* pillar : Pillars)
        if (pillar) pillar->UpdatePillar(updateTime);
    if (Cannon) Cannon->UpdateCannon(updateTime);
}

void ClientKingdom::showUpgrade() {
    shownLevel_ = Level();
    for (ClientTeamSoldier* team : Army) raiseTeam(*team);
    // A fallen building is left out, since Upgrade would give its collapsed body a new look and,
    // on a castle, make the queen cheer.
    for (ClientPillar* pillar : Pillars)
        if (pillar && pillar->State != PILLAR_STATE::DEATH) pillar->Upgrade(Level());
    if (Cannon) Cannon->Upgrade(Level());
    if (FieldController* field = FieldController::Instance; field && side_->HasWall)
        field->LevelUpFenceAnim(Level(), IsHome());

    IBattleScreen& screen = IBattleScreen::current();
    if (Level() >= GAME_SETTING::MAX_LEVEL) screen.SetRunningUpgradeGUI(ClientID(), false);
    screen.UpgradeSlots(ClientID(), Level());
    screen.ShowLevelUpEffect(ClientID(), Level());
}

// Titans have no levels.
void ClientKingdom::raiseTeam(ClientTeamSoldier& team) {
    if (team.State != TEAM_STATE::DEATH && unitClass(team.TeamBestJob).Race != SOLDIER_RACE::TITAN)
        team.Upgrade(side_->design(team.TeamRace, team.TeamBestJob));
}

// ---- battle ----

// Comes twice for the side of a slow device, whose teams may be dropping in by then: only the archers wait for it.
void ClientKingdom::StartBattle() {
    for (ClientTeamSoldier* team : Army)
        if (team->TeamBestJob == SOLDIER_CLASS::BOW_MAN) team->SetMarchingState();
    if (Cannon) Cannon->SetFindingState();
}

void ClientKingdom::Victory() {
    for (ClientTeamSoldier* team : Army) team->State == TEAM_STATE::DEPLOY ? team->HideTeamInTheEnd() : team->Victory();
    if (ClientQueen* own = Queen()) own->PlayWinAnimation(true);
}

void ClientKingdom::Lose() {
    for (ClientTeamSoldier* team : Army) team->State == TEAM_STATE::DEPLOY ? team->HideTeamInTheEnd() : team->Lose();
}

void ClientKingdom::ImportNetworkData(const KingdomJSONData& data) {
    // This only updates what is already here: null entries and ids that match no team or building
    // are passed over, and nothing is created or removed.
    for (const auto& entry : data.TeamSoldiers)
        if (ClientTeamSoldier* team = entry ? GetTeamSoldierFromKingdom(entry->TeamID) : nullptr)
            team->ImportNetworkData(*entry);
    for (const PillarJSONData& entry : data.Pillars)
        if (ClientPillar* building = pillar(entry.PillarID)) building->ImportNetworkData(entry);
}

// ---- army ----

ClientTeamSoldier& ClientKingdom::AddNewTeam(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, Vec2 place) {
    // The team joins Army under a pending id, counted up from 1'000'000. Until SetTeamID gives it
    // the host's id, a search for that id does not find it.
    Ser_Soldier design = side_->design(race, soldierClass, level);
    design.Race = race;
    design.JobClass = soldierClass;
    // True for the side on the host's right: the enemy where the flip is positive, the own side
    // where it is negative.
    const bool isMirrored = (GameManagerController::Instance->GetFlipFromWorld().x > 0) != IsHome();
    const auto places =
        ZaviVaviraGameUtil::GetArrangePositionForTeam(soldierClass, design.Size, isMirrored, world().cosmetic);
    Ser_TeamController record;
    record.ClientID = ClientID();
    record.KingdomID = KingdomID;
    record.TeamID = nextID_++;
    record.PositionX = place.x;
    record.PositionY = place.y;
    record.State = static_cast<int>(TEAM_STATE::STAND);
    for (int i = 0; i < design.Size; ++i) {
        // One record serves for all soldiers: push_back copies it, so each keeps its own place in
        // the team.
        design.PositionX = places[static_cast<std::size_t>(i)].x;
        design.PositionY = places[static_cast<std::size_t>(i)].y;
        record.Soldiers.push_back(design);
    }
    auto& team = *spawn<ClientTeamSoldier>(GAME_PATH::TEAM_PREFAB_PATH, &object());
    team.Initialize(record, KingdomLayerMaskID);
    Army.push_back(&team);
    return team;
}

void ClientKingdom::AddNewTeam(ClientTeamSoldier& team) { Army.push_back(&team); }

ClientTeamSoldier* ClientKingdom::PullTeamSoldier(int teamID) {
    // The team lives on but gets no more updates from UpdateKingdom until it is handed back
    // through AddNewTeam. For an unknown id the erase looks for null, which Army does not hold, so
    // nothing changes.
    ClientTeamSoldier* team = GetTeamSoldierFromKingdom(teamID);
    std::erase(Army, team);
    return team;
}

void ClientKingdom::RemoveTeamFromKingdom(int teamID) {
    // Pulled out first, so that Army keeps no pointer to a destroyed team.
    if (ClientTeamSoldier* team = PullTeamSoldier(teamID)) team->DestroyTeamImediate();
}

ClientTeamSoldier* ClientKingdom::GetTeamSoldierFromKingdom(int teamID) const {
    auto found = std::ranges::find(Army, teamID, &ClientTeamSoldier::TeamID);
    return found == Army.end() ? nullptr : *found;
}

ClientSoldier* ClientKingdom::GetSoldierFromKingdom(int teamID, int soldierID) const {
    const ClientTeamSoldier* team = GetTeamSoldierFromKingdom(teamID);
    return team ? team->GetSoldierFromTeam(soldierID) : nullptr;
}

// The cast relies on slot 0 holding nothing but a castle, which createPillar(0) puts there; an
// empty slot gives null.
ClientCastle* ClientKingdom::GetMainCastle() const { return static_cast<ClientCastle*>(Pillars[0]); }

ClientQueen* ClientKingdom::Queen() const { return GetMainCastle() ? GetMainCastle()->Queen : nullptr; }

ClientPillar* ClientKingdom::pillar(int pillarID) const {
    // Ids also come from network data, so negative ones are ruled out before the cast, which would
    // turn -1 into a huge index.
    return pillarID >= 0 && pillarID < std::ssize(Pillars) ? Pillars[static_cast<std::size_t>(pillarID)] : nullptr;
}

COMPONENT(ClientKingdom) {}
