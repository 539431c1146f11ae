/*
 * Turns fingers on cards into teams on the field. BeginSpawn adds a hand, and each
 * UpdateController call tracks all hands, releases those that have lifted and moves the single
 * ghost team. The ghost belongs to hands_[0]: hangOn keeps that true by rotating the list, and the
 * methods that move, test or drop the ghost read the card and the place from there. They use
 * ghost_ unchecked, so makeGhost must have run before them. A successful drop moves the team from
 * the home army to the pending list, where it stays until PullPendingClientTeam takes it or its
 * time runs out.
 */
#include "battle/screen/SpawnController.h"

#include <algorithm>
#include <ranges>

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

bool isOverField(Vec2 finger) {
    // Only the lower edge counts, so a finger beyond the other edges is still over the field. The
    // test in correctPlace is the exact opposite, and both agree on the edge itself.
    return Camera::main()->screenToWorld(finger).y > FieldController::Instance->BoxField().min.y;
}

// Above all their heads.
float labelHeight(const ClientTeamSoldier& team) {
    // Starts from the team's own height, so a team without soldiers still gets a label, 0.08 above
    // it.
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
    if (!hands_.empty()) drag(updateTime);
    // No host answers any more.
    if (GameManagerController::Instance->IsCompleteBattle) updateTime = kWaitForHost;
    // No wait is longer than 15 s, so a step of 15 brings each to zero or below and empties the
    // list in this call.
    updatePending(updateTime);
}

// ---- fingers ----

bool SpawnController::BeginSpawn(GUISlot& card, int finger) {
    const GameManagerController& battle = *GameManagerController::Instance;
    const BattleSide* home = battle.Sides.home();
    if (battle.IsCompleteBattle || battle.kind().isReplay() || !home) return false;
    // Zero is still a value in the optional: the next track takes it as run out, and the hand is
    // released there.
    for (Hand& hand : hands_)
        if (hand.untilDrop) hand.untilDrop = 0;  // who plays on does not turn his phone
    const int cost = home->design(card.Kind.SoldierRace, card.Kind.SoldierClass).Cost;
    // Only compares; nothing is paid here. The stamina can shrink during the drag, which is why
    // drop can still be refused.
    if (home->StaminaManager.GetCurrentStamina() < static_cast<float>(cost)) return false;
    hands_.push_back({finger, card});
    // Until one is over the field the last that came has the team: the others may only rest on their cards.
    if (!hands_.front().isInField) hangOn(hands_.size() - 1);
    FieldGUI_GC->DisplayRedArea();
    return true;
}

void SpawnController::drag(float updateTime) {
    const GameManagerController& battle = *GameManagerController::Instance;
    if (world().system<Input>().wasTurned() || battle.IsCompleteBattle) return ClearSpawnningSoldier();
    // hands_ is not empty here, as makeGhost requires, and the home side exists because BeginSpawn
    // turns a finger away without it.
    if (level_ != battle.Sides.home()->Level) makeGhost();  // a new level can bring one unit more
    // The index stays after a release, because the next hand has moved up to it. This holds even
    // though release may rotate the list: with three hands and i = 1 the second goes to the front
    // and is erased, which leaves the first and the third, and index 1 is the third.
    for (std::size_t i = 0; i < hands_.size();)
        if (track(hands_[i], updateTime))
            ++i;
        else
            release(i);
    if (hands_.empty()) return;

    // With no finger over the field the front hand keeps the team. If the front hand has just been
    // released, its successor gets a new ghost here, before follow needs one.
    const auto first = std::ranges::find_if(hands_, isOverField, &Hand::place);
    hangOn(first == hands_.end() ? 0 : static_cast<std::size_t>(first - hands_.begin()));
    follow(updateTime);
    // Of two fingers on one card the first has its face.
    for (const Hand& hand : std::views::reverse(hands_))
        if (hand.hasMoved) hand.card->follow(hand.place, &hand != &hands_.front());
}

// False when the finger has lifted.
bool SpawnController::track(Hand& hand, float updateTime) {
    // Once the countdown runs, the touch is no longer looked up and the hand keeps its last place.
    if (hand.untilDrop) return (*hand.untilDrop -= updateTime) > 0;
    const auto& touches = world().system<Input>().touches();
    const auto touch = std::ranges::find(touches, hand.finger, &Touch::finger);
    if (touch == touches.end() || touch->phase == Touch::Phase::CANCELED) {
        // A touch that vanishes over the field may mean that the phone is being turned. The hand
        // then waits half a second: if the turn is reported in that time, drag clears everything,
        // otherwise the team is dropped at the last place. Over the cards there is nothing to
        // drop, so the hand ends at once.
        if (!isOverField(hand.place)) return false;
        hand.untilDrop = kTurning;
        // Otherwise drag would pull the face off the card again in this very frame.
        hand.hasMoved = false;
        hand.card->returnFace();
        return true;
    }
    hand.place = touch->position;
    hand.hasMoved |= touch->phase == Touch::Phase::MOVED;
    // A lifted finger has handed over its final place above, and release works with that one.
    return touch->phase != Touch::Phase::ENDED;
}

void SpawnController::release(std::size_t number) {
    hands_[number].card->returnFace();
    bool isDropped = false;
    if (isOverField(hands_[number].place)) {
        // The lifted hand must be in front, since follow and drop act on hands_[0]. From here on
        // number is 0, so the lines below take away the right ghost and the right hand.
        hangOn(std::exchange(number, 0));
        // A step of zero leaves the ghost where it was but still works out _SpawnDesPosition and
        // _CanDeploy for the last place. The next line then puts the team there without a glide.
        follow(0);
        standAt(_SpawnDesPosition);
        isDropped = _CanDeploy && drop();
    }
    // After a successful drop ghost_ is already empty and this does nothing. A hand further back
    // that lifts over the cards leaves the front hand's ghost alone.
    if (number == 0) removeGhost();
    hands_.erase(hands_.begin() + static_cast<std::ptrdiff_t>(number));
    if (const ITutorialSteps* lesson = ITutorialSteps::current(); isDropped && lesson && !lesson->IsInCompleteStep())
        ClearSpawnningSoldier();  // it asks for another card now
    if (hands_.empty()) endDrag();
}

void SpawnController::hangOn(std::size_t number) {
    if (number == 0 && ghost_) return;
    const auto hand = hands_.begin() + static_cast<std::ptrdiff_t>(number);
    // Brings the chosen hand to the front and keeps the order of the others: of three hands,
    // number 2 gives third, first, second.
    std::rotate(hands_.begin(), hand, hand + 1);
    // A hand that was in the field earlier may have gone back to the cards while another had the
    // team. Its new ghost must then start hidden, so that enterField can let it grow.
    hands_[0].isInField &= isOverField(hands_[0].place);
    // Set before makeGhost, which places the new team there.
    _SpawnDesPosition = Camera::main()->screenToWorld(hands_[0].place).xy();
    makeGhost();
}

void SpawnController::ClearSpawnningSoldier() {
    if (hands_.empty()) return;
    for (const Hand& hand : hands_)
        if (hand.card) hand.card->Reset();
    hands_.clear();
    removeGhost();
    endDrag();
}

void SpawnController::endDrag() {
    LandingPlace->object().setActive(false);
    FieldGUI_GC->HideRedArea();
    AlertObjectManager_GC->Clean();
    GUIController::Instance->HideConsumedAreaGUIStamina(GameManagerController::Instance->GetClientID());
}

// ---- the team ----

void SpawnController::makeGhost() {
    removeGhost();
    const BattleSide& home = *GameManagerController::Instance->Sides.home();
    const CharacterSoldierKind& kind = hands_[0].card->Kind;
    // Remembered so that drag notices a new level and builds the ghost again.
    level_ = home.Level;
    cost_ = home.design(kind.SoldierRace, kind.SoldierClass).Cost;
    ClientTeamSoldier& team =
        views().HomeKingdom()->AddNewTeam(kind.SoldierRace, kind.SoldierClass, level_, _SpawnDesPosition);
    // Measured before the soldiers are shrunk below; afterwards their bounds would give a label
    // that sits far too low.
    DeployTxtPositionOffset = {0, labelHeight(team), -0.1f};
    if (!hands_[0].isInField)
        for (ClientSoldier* soldier : team.Soldiers)
            soldier->object().setLocalScale(scaled(soldier->object(), kHiddenScale));
    setAlpha(team, kDimmed);
    ghost_ = team;
    DeployTxtObject->AssignData(join(team.GetTeamName(), "\nLv.", level_));
    if (hands_[0].isInField)
        DeployTxtObject->DisplayDeployText(false);
    else
        DeployTxtObject->HideDeployText(false);  // the last one may still be going
}

void SpawnController::removeGhost() {
    if (!ghost_) return;
    views().HomeKingdom()->RemoveTeamFromKingdom(ghost_->TeamID);
    ghost_.reset();
    DeployTxtObject->HideDeployText(false);
}

void SpawnController::follow(float updateTime) {
    ClientTeamSoldier& team = *ghost_.get();
    SceneObject& ghost = team.object();
    for (ClientSoldier* soldier : team.Soldiers) {
        Vec3 scale = soldier->object().localScale();
        // Changes the side a unit looks to and keeps the size its tween has reached: -1.2 with a
        // flip of 1 becomes 1.2.
        scale.x = std::abs(scale.x) * GameManagerController::Instance->GetFlipFromWorld().x;
        soldier->object().setLocalScale(scale);
    }

    const Vec2 finger = Camera::main()->screenToWorld(hands_[0].place).xy();
    // Read before correctPlace, which moves the ghost while it tests places and may change
    // isInField. A team that comes from the cards starts at the finger, so it does not glide in
    // from an old place.
    const Vec2 before = hands_[0].isInField ? ghost.position().xy() : finger;
    _SpawnDesPosition = correctPlace(finger);
    // In a step of 0.02 s a pushed team covers 10 * 0.02 = 0.2 of the way that is left, while a
    // free one reaches the factor 1 after only 0.01 s.
    float speed = isPushed_ ? kPushSpeed : kFollowSpeed;
    standAt(lerp(before, _SpawnDesPosition, speed * updateTime));
    LandingPlace->object().setActive(hands_[0].isInField);
    // The mark lies behind the team where a drop is allowed and in front of it where it is not.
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
    // Each check below reads the team's position, so the ghost has to stand at a candidate place
    // before the next check is made. The caller sets its final position afterwards.
    standAt(finger);
    std::optional<Vec2> place = field.CheckDeployInField(team);
    showAllowed(place && isWanted(*place));
    // The drop is already forbidden by the line above, and the team simply stays with the finger.
    if (!place) return finger;

    standAt(*place);
    float width = team.GetSizeBound().x;
    if (const CircleArea* castle = field.CheckDeployOnCastle(team)) {
        place = pushOffCastle(*place, width, castle->center().xy(), castle->worldRadius(), field.BoxField());
        // Without this the fence check would still see the place inside the castle.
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
    // Acts only on the change from outside to inside, so the growing is not started anew in each
    // frame.
    if (std::exchange(hands_[0].isInField, true)) return;
    for (ClientSoldier* soldier : ghost_->Soldiers) {
        SceneObject& unit = soldier->object();
        // A shrinking begun by leaveField may still run and would work against the growing.
        tween::cancel(unit);
        tween::scale(unit, scaled(unit, 1.5f), 0.25f).ease(Ease::OUT_CUBIC).then([&unit] {
            tween::scale(unit, scaled(unit, 1), 0.15f);
        });
    }
    DeployTxtObject->DisplayDeployText(true);
}

void SpawnController::leaveField() {
    // Stands before the early return, so that a team which has never been in the field cannot be
    // dropped either.
    _CanDeploy = false;
    if (!std::exchange(hands_[0].isInField, false)) return;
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

bool SpawnController::drop() {
    ClientTeamSoldier& team = *ghost_.get();
    GUISlot& card = *hands_[0].card.get();
    // The id sent here is the one stored below. It rises only after success, so a refused drop
    // leaves it for the next.
    if (!deployArmy(*GameManagerController::Instance, card.Kind.SoldierRace, card.Kind.SoldierClass, _SpawnDesPosition,
                    _PendingClientCount)) {
        card.refuse();  // the stamina has gone since it was touched
        return false;
    }
    for (ClientSoldier* soldier : team.Soldiers) soldier->ShowAsWaiting(true);
    // The team leaves the army but lives on, as the pending list still needs it.
    views().HomeKingdom()->PullTeamSoldier(team.TeamID);
    _PendingClientTeamList.push_back({team, _PendingClientCount++, kWaitForHost});
    // Lets go of the team without removing it, so that removeGhost in release finds nothing to
    // take away.
    ghost_.reset();
    DeployTxtObject->DisplayDeployText(false);
    DeployTxtObject->HideDeployText(true);
    if (ITutorialSteps* tutorial = ITutorialSteps::current()) tutorial->DoneTutStep();
    return true;
}

// ---- dropped teams ----

ClientTeamSoldier* SpawnController::PullPendingClientTeam(int pendingID) {
    auto found = std::find_if(_PendingClientTeamList.begin(), _PendingClientTeamList.end(),
                              [&](const PendingClientTeam& pending) { return pending.ID == pendingID; });
    if (found == _PendingClientTeamList.end()) return nullptr;
    ClientTeamSoldier* team = found->PendingTeam.get();
    // Without its entry the team is no longer counted down or destroyed by updatePending; from
    // here on it is the caller's.
    _PendingClientTeamList.erase(found);
    return team;
}

void SpawnController::updatePending(float updateTime) {
    std::erase_if(_PendingClientTeamList, [&](PendingClientTeam& pending) {
        pending.TimeToEnd -= updateTime;
        if (pending.TimeToEnd > 0) return false;
        // The reference is tested first, as the entry can outlast its team. The entry goes in
        // either case.
        if (pending.PendingTeam) pending.PendingTeam->DestroyTeamImediate();
        return true;
    });
}

COMPONENT(SpawnController) { NEEDS(AlertObjectManager_GC, DeployTxtObject, FieldGUI_GC, LandingPlace); }
