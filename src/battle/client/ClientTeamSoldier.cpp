/*
 * Builds a team's units from its record, then runs them as one body: the team object is moved and
 * the units ride along as its children. Commands set State, and UpdateTeamController acts on it
 * once per frame, first the countdown and landing, then the march, then the units themselves.
 * Initialize has to come before SetDeployState, which reads the units, race and main job found
 * there. The list of units shrinks as they die, so a unit is looked up by its SoldierID and not by
 * its index. Snapshots come in and records go out through a pair of methods that turn places
 * between the host's field and this screen.
 */
#include "battle/client/ClientTeamSoldier.h"

#include <algorithm>
#include <cmath>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientQueen.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/DeployClockController.h"
#include "battle/client/HealthDisplay.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/client/PoolingSystemHelper.h"
#include "battle/model/StepToward.h"
#include "battle/session/GameManagerController.h"
#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "engine/templates/Template.h"
#include "names/UnitClass.h"
#include "services/AudioController.h"

using engine::Keep;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {
constexpr float kUnseenZ = -100;  // summoned units wait there until they rise
constexpr float kClockZ = 0.9f;   // on the ground, behind every unit

bool isAlive(const ClientSoldier* soldier) { return soldier->State != SOLDIER_STATE::DEATH; }
}  // namespace

void ClientTeamSoldier::Initialize(const Ser_TeamController& teamData, int layer) {
    object().setLayer(layer);
    ClientID = teamData.ClientID;
    KingdomID = teamData.KingdomID;
    TeamID = teamData.TeamID;
    State = static_cast<TEAM_STATE>(teamData.State);
    object().setPosition({teamData.PositionX, teamData.PositionY, teamData.PositionZ});
    // With the goal at its own place, the team has nowhere to march until SetTarget gives it one.
    TargetPosition = object().position();
    // The ids and the place above must be set by now, since addSoldier copies the ids into each
    // unit. The job and type below need the finished list.
    for (const Ser_Soldier& design : teamData.Soldiers) addSoldier(design, layer);
    if (!teamData.Soldiers.empty()) TeamRace = teamData.Soldiers[0].Race;
    TeamBestJob = GetPrimaryJob();
    RefreshTeamType();
}

void ClientTeamSoldier::addSoldier(Ser_Soldier design, int layer) {
    design.ClientID = ClientID;
    design.KingdomID = KingdomID;
    design.TeamID = TeamID;
    // Ids count from 0 in the order of creation and are not used again after a death.
    design.SoldierID = SoldierCount++;
    GameManagerController& battle = *GameManagerController::Instance;
    ClientSoldier* soldier = PoolingSystemHelper::GetSoldierObjectFromPool(design.JobClass, battle.GetIsHome(ClientID));
    // Stored even if the pool gives no unit, so that entry n stays the place of SoldierID n.
    _BeginPosArray.push_back({design.PositionX, design.PositionY, design.PositionZ});
    if (!soldier) return;  // it fights unseen

    soldier->object().setParent(&object(), Keep::LOCAL);
    // A unit from the pool can still carry the scale and place of its last use.
    soldier->object().setLocalScale(1);
    soldier->object().setLocalPosition({});
    soldier->Initialize(design, *this, layer);
    const BattleSide* side = battle.Sides.find(ClientID);
    const CharacterSoldierKind* card = side ? side->card(design.Race, design.JobClass) : nullptr;
    soldier->ChangeSkin(card ? card->SoldierSkinType : SOLDIER_SKIN_TYPE::NORMAL);
    // Summoned units get their place in the formation at once, but at a depth where they are not
    // seen.
    if (unitClass(design.JobClass).isMinion())
        soldier->object().setLocalPosition({design.PositionX, design.PositionY, kUnseenZ});
    Soldiers.push_back(soldier);
}

void ClientTeamSoldier::SetTeamID(int id) {
    TeamID = id;
    for (ClientSoldier* soldier : Soldiers) soldier->SetTeamID(id);
}

// ---- every frame ----

void ClientTeamSoldier::UpdateTeamController(float updateTime) {
    // The countdown comes first, so a team whose time runs out here can already march in this same
    // frame.
    if (State == TEAM_STATE::DEPLOY) updateDeploying(updateTime);
    // The test for more than zero makes the landing complete once: with 0.1 left, a frame of 0.16
    // gives -0.06 and completes it, and the next frame skips the line.
    if (untilLanded_ > 0 && (untilLanded_ -= updateTime) <= 0) completeLanding();
    // The hold comes after the countdown and landing, which therefore run on. It stops the march
    // and the units, and with them the removal of the dead.
    if (isHeldByTutorial()) return;
    if (State == TEAM_STATE::MARCHING) updateMarching(updateTime);
    updateSoldiers(updateTime);
}

bool ClientTeamSoldier::isHeldByTutorial() const {
    const IBattleTutorial* tutorial = GameManagerController::Instance->Tutorial_GC;
    return tutorial && State != TEAM_STATE::DEPLOY &&
           (tutorial->IsPauseUnitFightAfterDeploy() || tutorial->IsPauseUnitUpdateForWaitingForUpgrade() ||
            tutorial->IsPauseUnitMarchingAfterDeploy());
}

void ClientTeamSoldier::updateDeploying(float updateTime) {
    dropIn_.Age += updateTime;
    // The countdown starts when the clock has popped in. With a ClockPopIn of 0.5 and a Countdown
    // of 3, an Age of 2 gives 1.5 counted and a clock at one half; past 3.5 the team marches.
    // Where the division is reached, counted is above 0 and not above Countdown, so the divisor
    // cannot be zero.
    float counted = dropIn_.Age - dropIn_.ClockPopIn;
    if (counted > dropIn_.Countdown)
        SetMarchingState();
    else if (counted > 0 && _DeployDisplay_CG)
        _DeployDisplay_CG->SetDeployClockProcess(counted / dropIn_.Countdown);
}

void ClientTeamSoldier::updateMarching(float updateTime) {
    // A single unit that must stop holds up the whole team, as the units have no march of their
    // own here.
    if (std::ranges::any_of(Soldiers, [](const auto* s) { return s->IsInStateNeedStopMarching(); })) return;
    const IClientBattleObject* target = EnemyTarget.get();
    // A target is followed to where it is now; TargetPosition serves when there is none.
    Vec2 goal = (target ? target->GetTransform().position() : TargetPosition).xy();
    Vec3 here = object().position().xy();
    Vec3 next = stepToward(here, goal, GetTeamSpeed() * updateTime);
    if (next != here) _DirectionToTarget = (next - here).normalized();  // its target may pass by
    object().setPosition(next);
}

void ClientTeamSoldier::updateSoldiers(float updateTime) {
    // After an erase the next unit slides into slot i, so i moves on only past the living. A unit
    // that dies during its own update is taken out in the next frame.
    for (std::size_t i = 0; i < Soldiers.size();) {
        ClientSoldier& soldier = *Soldiers[i];
        if (isAlive(&soldier)) {
            engine::guarded([&] { soldier.UpdateSoldier(updateTime); }, "view of ", soldier.object().name());
            ++i;
        } else {
            Soldiers.erase(Soldiers.begin() + static_cast<std::ptrdiff_t>(i));
            // Cut loose at its place in the world, so that the team's further march does not drag
            // the falling unit along.
            soldier.object().setParent(nullptr, Keep::WORLD);
            soldier.PlayOnDeathAnim();
        }
    }
}

// ---- states ----

void ClientTeamSoldier::SetDeployState() {
    GameManagerController& battle = *GameManagerController::Instance;
    const bool isSummoned = unitClass(TeamBestJob).isMinion();
    // If the pace has no times for this team, dropIn_ keeps what it holds.
    if (const DropIn* times = battle.Pace.dropIn(ClientID, TeamID)) dropIn_ = *times;
    State = TEAM_STATE::DEPLOY;
    for (ClientSoldier* soldier : Soldiers) {
        soldier->SetDeployState();
        if (isSummoned)
            soldier->SetAlpha(0);
        else
            soldier->ShowAsWaiting(true);
    }
    if (ClientQueen* queen = KingdomManagerClient::current()->GetKingdom(ClientID)->Queen())
        queen->PlayOrderAnimation();
    // Summoned units get neither sound nor clock, yet updateDeploying still counts for them,
    // because State is already DEPLOY.
    if (isSummoned) return;
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_TIME_COUTNING);
    // A titan does not wait: it goes on to march at once, so no clock is made.
    if (TeamRace == SOLDIER_RACE::TITAN) return SetMarchingState();

    if (const auto clock = engine::load<engine::Template>("Prefabs/Select/DeployClockController")) {
        _DeployDisplay_CG = clock->spawn(&object()).component<DeployClockController>();
        _DeployDisplay_CG->Initialize(battle.GetIsHome(ClientID));
        _DeployDisplay_CG->object().setPosition(clockPlace());
        _DeployDisplay_CG->Display(dropIn_.ClockPopIn);
    }
}

// In the middle of all feet.
Vec3 ClientTeamSoldier::clockPlace() const {
    Vec2 place = object().position().xy();
    if (!Soldiers.empty()) {
        // The box starts at the first unit and not at the origin, which would pull the center
        // toward zero. Units at x 2, 3 and 6 give 4, the middle of the box and not the average.
        Rect feet{Soldiers[0]->object().position().xy(), Soldiers[0]->object().position().xy()};
        for (const ClientSoldier* soldier : Soldiers) feet.include(soldier->object().position().xy());
        place = feet.center();
    }
    return {place.x, place.y, kClockZ};
}

void ClientTeamSoldier::hideClock(bool isAnimated) {
    if (_DeployDisplay_CG) _DeployDisplay_CG->Hide(isAnimated);
    // With the reference gone, a second call does nothing and updateDeploying no longer turns the
    // clock.
    _DeployDisplay_CG.reset();
}

void ClientTeamSoldier::SetFightingState() {
    hideClock(false);
    State = TEAM_STATE::FIGHTING;
    for (ClientSoldier* soldier : Soldiers)
        if (isAlive(soldier)) soldier->SetFindState();
}

void ClientTeamSoldier::SetTarget(IClientBattleObject* target, Vec3 position) {
    // Both are kept: updateMarching goes by the target while there is one and otherwise by the
    // position. State is left as it is.
    EnemyTarget = target;
    TargetPosition = position;
    _DirectionToTarget = (position - object().position()).normalized();
    for (ClientSoldier* soldier : Soldiers) soldier->SetPlayAnimation(SOLDIER_ANIMATION_NAME::RUN, true);
}

void ClientTeamSoldier::SortTeam(float duration) {
    // The index is in range, since addSoldier stores a place for every unit it lists. Places go by
    // the present order, so the living close up toward the front.
    for (std::size_t i = 0; i < Soldiers.size(); ++i)
        if (isAlive(Soldiers[i])) engine::tween::moveLocal(Soldiers[i]->object(), _BeginPosArray[i], duration);
}

void ClientTeamSoldier::Upgrade(const Ser_Soldier& design) {
    for (ClientSoldier* soldier : Soldiers)
        if (isAlive(soldier)) soldier->Upgrade(design);
}

// The dead have left the list, and snapshots leave their places empty.
void ClientTeamSoldier::ImportNetworkData(const TeamJSONData& data) {
    // An unknown state drops the whole snapshot, units included.
    if (!engine::enumHas<TEAM_STATE>(data.State)) return;
    State = static_cast<TEAM_STATE>(data.State);
    Vec3 place{static_cast<float>(data.PositionX), static_cast<float>(data.PositionY),
               static_cast<float>(data.PositionZ)};
    place.x *= GameManagerController::Instance->GetFlipFromWorld().x;
    // Hundredths again: 250 becomes 2.5. The team must be placed before its units, because moving
    // the parent would carry along units already set to their own places.
    object().setPosition(place * 0.01f);
    for (const auto& entry : data.soldiers)
        if (ClientSoldier* soldier = entry ? GetSoldierFromTeam(entry->SoldierID) : nullptr)
            soldier->ImportNetworkData(*entry);
}

// Both lists are appended to, not cleared. Passed in empty, they match team.Soldiers index by
// index.
Ser_TeamController ClientTeamSoldier::GetTeamProperties(std::vector<int>& currentHps,
                                                        std::vector<Vec3>& localPositions) const {
    const float flip = GameManagerController::Instance->GetFlipFromWorld().x;
    const Vec3 place = object().position();
    Ser_TeamController team;
    team.ClientID = ClientID;
    team.KingdomID = KingdomID;
    team.TeamID = TeamID;
    team.State = static_cast<int>(State);
    team.PositionX = place.x * flip;
    team.PositionY = place.y;
    for (const ClientSoldier* soldier : Soldiers) {
        // The offset is taken on this screen and flipped afterwards. With a flip of -1, a team at
        // x 3 and a unit at 4 give -3 and an offset of -1, which puts the unit at -4.
        const Vec3 offset = soldier->object().position() - place;
        Ser_Soldier& record = team.Soldiers.emplace_back(soldier->Design_Data);
        record.Race = unitClass(record.JobClass).Race;  // the record of a titan does not name it
        record.ClientID = ClientID;
        record.KingdomID = KingdomID;
        record.TeamID = TeamID;
        record.SoldierID = soldier->SoldierID;
        record.PositionX = offset.x * flip;
        record.PositionY = offset.y;
        record.PositionZ = 0;
        currentHps.push_back(soldier->GetCurrentHp());
        localPositions.emplace_back(record.PositionX, record.PositionY);
    }
    return team;
}

// ---- the end ----

void ClientTeamSoldier::Victory() {
    for (ClientSoldier* soldier : Soldiers) soldier->Victory();
}

void ClientTeamSoldier::Lose() {
    for (ClientSoldier* soldier : Soldiers) soldier->Lose();
}

void ClientTeamSoldier::HideTeamInTheEnd() {
    hideClock(false);
    object().setPosition(object().position() + Vec3{0, 1000, 0});
}

void ClientTeamSoldier::DestroyTeam() {
    // The list is emptied before the loop, so nothing called from it meets units that are already
    // on their way out.
    for (ClientSoldier* soldier : std::exchange(Soldiers, {})) {
        // Freed from the team first, so that the units can play their death after the team's
        // object is gone.
        soldier->object().setParent(nullptr, Keep::WORLD);
        soldier->PlayOnDeathAnim();
    }
    DestroyVornGameObject();
}

void ClientTeamSoldier::DestroyTeamImediate() {
    for (ClientSoldier* soldier : std::exchange(Soldiers, {})) soldier->DestroySoldier();
    DestroyVornGameObject();
}

// ---- what others ask ----

ClientSoldier* ClientTeamSoldier::GetSoldierFromTeam(int soldierID) const {
    // Null for a unit that has died and left the list, and for one that got no view.
    auto found = std::ranges::find(Soldiers, soldierID, &ClientSoldier::SoldierID);
    return found == Soldiers.end() ? nullptr : *found;
}

SOLDIER_CLASS ClientTeamSoldier::GetPrimaryJob() const {
    std::array<int, engine::enumCount<SOLDIER_CLASS>> counts{};
    int best = 0;
    SOLDIER_CLASS job = SOLDIER_CLASS::NONE;
    // Counted in one pass, where a job must exceed the best so far. In a tie the job that reached
    // the count first wins: for A, B, B, A that is B. With none alive the result is NONE.
    for (const ClientSoldier* soldier : Soldiers)
        if (isAlive(soldier))
            if (int count = ++counts[static_cast<std::size_t>(soldier->JobClass)]; count > best)
                best = count, job = soldier->JobClass;
    return job;
}

void ClientTeamSoldier::RefreshTeamType() {
    // The first living unit speaks for the team. With none left, the former type stays.
    if (auto living = std::ranges::find_if(Soldiers, isAlive); living != Soldiers.end())
        TeamType = (*living)->SoldierType;
}

bool ClientTeamSoldier::CheckCanAttack(SoldierTypes enemyAttackTypes) const {
    return TeamBestJob != SOLDIER_CLASS::BOW_MAN && State != TEAM_STATE::DEPLOY && State != TEAM_STATE::DEATH &&
           enemyAttackTypes.contains(TeamType);
}

Vec2 ClientTeamSoldier::GetSizeBound() const {
    if (Soldiers.empty()) return {};
    const float body = Soldiers[0]->Design_Data.BoundRange;
    if (Soldiers.size() == 1) return {2.5f * body, 2.5f * body};
    Rect spread{Soldiers[0]->object().position().xy(), Soldiers[0]->object().position().xy()};
    for (const ClientSoldier* soldier : Soldiers) spread.include(soldier->object().position().xy());
    // The places are centers, so room for the bodies is added. With a BoundRange of 0.5, units
    // spread over 2 by 1 give 3.2 by 2.2; a lone unit gives 1.25 by 1.25.
    return spread.size() + Vec2{2.4f * body, 2.4f * body};
}

// The first unit in the list sets the pace; when it dies, the next one does.
float ClientTeamSoldier::GetTeamSpeed() const { return Soldiers.empty() ? 0 : Soldiers[0]->GetSpeed(); }

std::string ClientTeamSoldier::GetTeamName() const {
    return std::string(DesignHelper::GetDesignText(unitClass(TeamBestJob).NameTxtID));
}

COMPONENT(ClientTeamSoldier) {}
