#include "battle/screen/SpawnController.h"

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FieldController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/screen/DeployPlace.h"
#include "battle/screen/GUIController.h"
#include "battle/screen/ITutorialSteps.h"
#include "battle/session/PlayerOrders.h"
#include "engine/controls/Input.h"
#include "engine/scene/Camera.h"
#include "engine/scene/ComponentTable.h"

using namespace engine;

namespace {
constexpr float kGhostZ = -8.1f;                            // in front of all units on the field
constexpr float kBehindGhostZ = -8, kBeforeGhostZ = -8.3f;  // its place is seen in any fight
constexpr float kFollowSpeed = 100, kPushSpeed = 10;        // part of the way that is left, a second
constexpr float kHiddenScale = 0.001f;
constexpr float kDimmed = 0.5f;     // alpha
constexpr float kWaitForHost = 15;  // seconds
constexpr float kTurning = 0.5f;    // from when a phone takes the fingers away until it says that it is turned
constexpr float kLabelAbove = 0.08f;

KingdomManagerClient& views() { return *KingdomManagerClient::current(); }

void setAlpha(const ClientTeamSoldier& team, float alpha) {
    for (ClientSoldier* soldier : team.Soldiers) soldier->SetAlpha(alpha);
}

// Of a unit at that size, looking the way it does now.
Vec3 scaled(const SceneObject& unit, float size) { return {unit.localScale().x < 0 ? -size : size, size, size}; }

// Until all is taught, a team lands where the tutorial says.
bool isWanted(Vec2 place) {
    const ITutorialSteps* tutorial = ITutorialSteps::current();
    return !tutorial || tutorial->IsInCompleteStep() || tutorial->CheckSpawnTutBaseOnTutMark(place);
}

// Above all their heads.
float labelHeight(const ClientTeamSoldier& team) {
    float top = team.object().position().y;
    for (const ClientSoldier* soldier : team.Soldiers) top = std::max(top, soldier->GetMeshRendererBound().max.y);
    return top - team.object().position().y + kLabelAbove;
}
}  // namespace

void SpawnController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, false, false);
    if (GameManagerController* battle = GameManagerController::Instance) {
        battle->Spawner_GC = this;
        battle->FieldGUI_GC = FieldGUI_GC;
    }
}

void SpawnController::Initialize() { DeployTxtObject->HideDeployText(false); }

void SpawnController::UpdateController(float updateTime) {
    if (CurrentActiveFingerID) drag(updateTime);
    // No host answers any more.
    if (GameManagerController::Instance->IsCompleteBattle) updateTime = kWaitForHost;
    updatePending(updateTime);
}

// ---- begin ----

bool SpawnController::BeginSpawn(GUISlot& card, int finger) {
    GameManagerController& battle = *GameManagerController::Instance;
    BattleSide* home = battle.Sides.home();
    if (untilDrop_ && ghost_ && !battle.IsCompleteBattle) release();  // who plays on does not turn his phone
    if (CurrentActiveFingerID || battle.IsCompleteBattle || battle.kind().isReplay() || !home) return false;
    race_ = card.Kind.SoldierRace;
    class_ = card.Kind.SoldierClass;
    cost_ = home->design(race_, class_).Cost;
    if (home->StaminaManager.GetCurrentStamina() < static_cast<float>(cost_)) return false;

    // Where the finger is; the first step of the drag puts the team there.
    _SpawnDesPosition = {0, FieldController::Instance->BoxField().min.y};
    isInField_ = _CanDeploy = false;
    makeGhost();
    DeployTxtObject->HideDeployText(false);  // the last one may still be going
    CurrentActiveFingerID = finger;
    card_ = card;
    FieldGUI_GC->DisplayRedArea();
    return true;
}

void SpawnController::makeGhost() {
    const BattleSide& home = *GameManagerController::Instance->Sides.home();
    level_ = home.Level;
    cost_ = home.design(race_, class_).Cost;
    ClientTeamSoldier& team = views().HomeKingdom()->AddNewTeam(race_, class_, level_, _SpawnDesPosition);
    DeployTxtPositionOffset = {0, labelHeight(team), -0.1f};
    if (!isInField_)
        for (ClientSoldier* soldier : team.Soldiers)
            soldier->object().setLocalScale(scaled(soldier->object(), kHiddenScale));
    setAlpha(team, kDimmed);
    ghost_ = team;
    DeployTxtObject->AssignData(join(team.GetTeamName(), "\nLv.", level_));
}

// A new level can bring one unit more.
void SpawnController::renewGhost() {
    views().HomeKingdom()->RemoveTeamFromKingdom(ghost_->TeamID);
    makeGhost();
}

// ---- drag ----

void SpawnController::drag(float updateTime) {
    const GameManagerController& battle = *GameManagerController::Instance;
    const Input& input = world().system<Input>();
    const auto touch = std::ranges::find(input.touches(), *CurrentActiveFingerID, &Touch::finger);
    const bool isLost = touch == input.touches().end() && !untilDrop_;
    if (isLost || input.wasTurned() || !ghost_ || battle.IsCompleteBattle) return ClearSpawnningSoldier();
    if (level_ != battle.Sides.home()->Level) renewGhost();
    if (untilDrop_) {
        if ((*untilDrop_ -= updateTime) <= 0) release();
        return;
    }
    follow(Camera::main()->screenToWorld(touch->position).xy(), updateTime);
    if (touch->phase == Touch::Phase::MOVED) card_->follow(touch->position);
    if (touch->phase != Touch::Phase::ENDED && touch->phase != Touch::Phase::CANCELED) return;
    card_->returnFace();
    if (touch->phase == Touch::Phase::CANCELED && _CanDeploy)
        untilDrop_ = kTurning;
    else
        release();
}

void SpawnController::follow(Vec2 finger, float updateTime) {
    ClientTeamSoldier& team = *ghost_.get();
    SceneObject& ghost = team.object();
    for (ClientSoldier* soldier : team.Soldiers) {
        Vec3 scale = soldier->object().localScale();
        scale.x = std::abs(scale.x) * GameManagerController::Instance->GetFlipFromWorld().x;
        soldier->object().setLocalScale(scale);
    }

    Vec2 before = isInField_ ? ghost.position().xy() : finger;
    _SpawnDesPosition = correctPlace(finger);
    float speed = isPushed_ ? kPushSpeed : kFollowSpeed;
    standAt(lerp(before, _SpawnDesPosition, speed * updateTime));
    LandingPlace->object().setActive(isInField_);
    LandingPlace->object().setPosition({ghost.position().xy(), _CanDeploy ? kBehindGhostZ : kBeforeGhostZ});
    AlertObjectManager_GC->UpdateAlertManager(team);
    GUIController::Instance->DisplayConsumedAreaGUIStamina(team.ClientID, static_cast<float>(cost_));
}

void SpawnController::standAt(Vec2 place) {
    ghost_->object().setPosition({place, kGhostZ});
    DeployTxtObject->object().setPosition(ghost_->object().position() + DeployTxtPositionOffset);
}

Vec2 SpawnController::correctPlace(Vec2 finger) {
    FieldController& field = *FieldController::Instance;
    isPushed_ = false;
    if (finger.y <= field.BoxField().min.y) {
        leaveField();
        return finger;
    }
    enterField();

    // The field looks at the team where it stands.
    ClientTeamSoldier& team = *ghost_.get();
    standAt(finger);
    std::optional<Vec2> place = field.CheckDeployInField(team);
    showAllowed(place && isWanted(*place));
    if (!place) return finger;

    standAt(*place);
    float width = team.GetSizeBound().x;
    if (const CircleArea* castle = field.CheckDeployOnCastle(team)) {
        place = pushOffCastle(*place, width, castle->center().xy(), castle->worldRadius(), field.BoxField());
        standAt(*place);
        isPushed_ = true;
    }
    if (const Rect* fence = field.CheckDeployOnWall(team)) {
        place = pushOffFence(*place, width, *fence, field.LimitPos());
        isPushed_ = true;
    }
    return *place;
}

void SpawnController::enterField() {
    if (isInField_) return;
    isInField_ = true;
    for (ClientSoldier* soldier : ghost_->Soldiers) {
        SceneObject& unit = soldier->object();
        tween::cancel(unit);
        tween::scale(unit, scaled(unit, 1.5f), 0.25f).ease(Ease::OUT_CUBIC).then([&unit] {
            tween::scale(unit, scaled(unit, 1), 0.15f);
        });
    }
    DeployTxtObject->DisplayDeployText(true);
}

void SpawnController::leaveField() {
    _CanDeploy = false;
    if (!isInField_) return;
    isInField_ = false;
    for (ClientSoldier* soldier : ghost_->Soldiers) {
        SceneObject& unit = soldier->object();
        tween::cancel(unit);
        tween::scale(unit, scaled(unit, kHiddenScale), 0.25f).ease(Ease::IN_BACK);
    }
    DeployTxtObject->HideDeployText(true);
}

void SpawnController::showAllowed(bool isAllowed) {
    _CanDeploy = isAllowed;
    setAlpha(*ghost_.get(), isAllowed ? 1 : kDimmed);
    LandingPlace->sprite = load<Sprite>(isAllowed ? "screen/battle/landing_yes" : "screen/battle/landing_no");
    DeployTxtObject->SetColor(Color().withAlpha(isAllowed ? 1 : kDimmed));
}

// ---- end ----

void SpawnController::release() {
    standAt(_SpawnDesPosition);
    if (_CanDeploy && drop()) {
        DeployTxtObject->DisplayDeployText(false);
        DeployTxtObject->HideDeployText(true);
    } else {
        views().HomeKingdom()->RemoveTeamFromKingdom(ghost_->TeamID);
        DeployTxtObject->HideDeployText(false);
    }
    endDrag();
}

// The stamina may have gone since the card was touched.
bool SpawnController::drop() {
    ClientTeamSoldier& team = *ghost_.get();
    if (!deployArmy(*GameManagerController::Instance, race_, class_, _SpawnDesPosition, _PendingClientCount))
        return false;
    for (ClientSoldier* soldier : team.Soldiers) soldier->ShowAsWaiting(true);
    views().HomeKingdom()->PullTeamSoldier(team.TeamID);
    _PendingClientTeamList.push_back({team, _PendingClientCount++, kWaitForHost});
    if (ITutorialSteps* tutorial = ITutorialSteps::current()) tutorial->DoneTutStep();
    return true;
}

void SpawnController::ClearSpawnningSoldier() {
    if (!CurrentActiveFingerID) return;
    if (ghost_) views().HomeKingdom()->RemoveTeamFromKingdom(ghost_->TeamID);
    if (card_) card_->Reset();
    DeployTxtObject->HideDeployText(false);
    endDrag();
}

void SpawnController::endDrag() {
    CurrentActiveFingerID.reset();
    untilDrop_.reset();
    ghost_.reset();
    isInField_ = _CanDeploy = false;
    LandingPlace->object().setActive(false);
    FieldGUI_GC->HideRedArea();
    AlertObjectManager_GC->Clean();
    GUIController::Instance->HideConsumedAreaGUIStamina(GameManagerController::Instance->GetClientID());
}

// ---- dropped teams ----

ClientTeamSoldier* SpawnController::PullPendingClientTeam(int pendingID) {
    auto found = std::find_if(_PendingClientTeamList.begin(), _PendingClientTeamList.end(),
                              [&](const PendingClientTeam& pending) { return pending.ID == pendingID; });
    if (found == _PendingClientTeamList.end()) return nullptr;
    ClientTeamSoldier* team = found->PendingTeam.get();
    _PendingClientTeamList.erase(found);
    return team;
}

void SpawnController::updatePending(float updateTime) {
    std::erase_if(_PendingClientTeamList, [&](PendingClientTeam& pending) {
        pending.TimeToEnd -= updateTime;
        if (pending.TimeToEnd > 0) return false;
        if (pending.PendingTeam) pending.PendingTeam->DestroyTeamImediate();
        return true;
    });
}

COMPONENT(SpawnController) { NEEDS(AlertObjectManager_GC, DeployTxtObject, FieldGUI_GC, LandingPlace); }
