/*
 * Leads the player through the first battle as a chain of steps held in _CurrentStep. update()
 * starts the chain when the battle clock runs, and keeps the hints in line with dragging and
 * window size. For the steps that ask for a team, askFor() opens the touches and shows mark and
 * hand, DoneTutStep() takes them away again, and onTeamLanded() or an outside call to
 * ShowNextTutStep() moves on. The flags for marching, fighting and upgrading do not stop anything
 * here; they are answers the battle can ask for through ITutorialSteps.
 */
#include "battle/screen/TutorialGameplayController.h"

#include "battle/ai/RivurazeAI_Tut.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/screen/GUIController.h"
#include "battle/screen/SpawnController.h"
#include "battle/session/GameManagerController.h"
#include "engine/scene/Camera.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Screen.h"
#include "services/Analytics.h"

using namespace engine;

namespace {
constexpr float kMarkRadius = 0.5f;  // world units from the mark within which a team may be dropped
}

void TutorialGameplayController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, false, false);
    // GameManagerController must exist by now, since the battle reaches the tutorial through this
    // pointer.
    GameManagerController::Instance->Tutorial_GC = this;
}

void TutorialGameplayController::started() {
    // Touches are taken from the start and given back when askFor() runs for the first team.
    PauseTutTouch(true);
    for (SceneObject* object : {CastleWarning, WallGateWarning, DeployMark}) object->setActive(false);
}

void TutorialGameplayController::update(float) {
    const GameManagerController& battle = *GameManagerController::Instance;
    // Happens once: the routine it starts sets _CurrentStep to STEP_1, and the step never goes
    // below zero again.
    if (_CurrentStep < 0 && battle.Pace.BattleTimeManager.Running) DisplayTutorial();
    if (battle.IsCompleteBattle) {  // a castle can fall before all is taught
        StopTutHandAndHighlight();
        DeployMark->setActive(false);
        PauseTutTouch(false);
        return;
    }
    // The hint goes while the player holds a card, and comes back when he lets go of it.
    const bool isDragging = SpawnController::Instance->GetDraggingSelectedTeam();
    const Vec2 size = screen().visible().size();
    const bool hasMoved = std::exchange(shownOn_, size) != size;  // what the hand points at, with the window's size
    // The hint should be visible exactly when no card is dragged, so equal flags mean it is out of
    // date: shown while dragging hides it, hidden without dragging shows it. This is also where a
    // hint first appears, as askFor() merely sets isHinting_. A new window size places it afresh.
    if (isHinting_ && (isHintShown_ == isDragging || hasMoved)) showHint(!isDragging);
    if (isHeldForUpgrade_ && hasMoved) GUIController::Instance->ShowUpgradeTutHandAnim(true);
}

// ---- the steps ----

void TutorialGameplayController::DisplayTutorial() {
    start(ShowTutorial());
    IAnalytics::get().LogEventFirstBattleStart();
}

Routine TutorialGameplayController::ShowTutorial() {
    _CurrentStep = STEP_1;
    isMarchingHeld_ = true;
    co_await seconds(2);
    // If the opponent is not found, nothing is spawned but the steps still go on.
    if (SceneObject* opponent = world().find("FFAI")) opponent->component<RivurazeAI_Tut>()->SpawnTutorialUnit();
    co_await seconds(0.15f);
    CastleWarning->setActive(true);
    WallGateWarning->setActive(true);
    co_await seconds(3);
    CastleWarning->setActive(false);
    WallGateWarning->setActive(false);
    // Ends STEP_1, which leads straight into STEP_2 and the first request for a team.
    DoneTutStep();
}

void TutorialGameplayController::ShowNextTutStep() {
    // Keeps the counter at COMPLETE however often this is called.
    if (_CurrentStep >= COMPLETE) return;
    switch (++_CurrentStep) {
        case STEP_2: return askFor(SOLDIER_CLASS::GIANT);
        case STEP_3: return askFor(SOLDIER_CLASS::SWORDMAN);
        case STEP_4:
            askFor(SOLDIER_CLASS::HUNTRESS);
            // Both armies are held and their animations stopped while the huntresses are placed.
            // The flags stay set through STEP_5 until the second one lands, which is why that step
            // does not set them again.
            isMarchingHeld_ = isFightHeld_ = true;
            return PauseSpineAnimation(true);
        case STEP_5: return askFor(SOLDIER_CLASS::HUNTRESS);
        case STEP_6:
            class_ = SOLDIER_CLASS::NONE;
            // The holds of the earlier steps are cleared, and the upgrade hold takes over. Touches
            // are opened because the player has to reach the upgrade himself.
            isMarchingHeld_ = isFightHeld_ = isSecondHuntressLanded_ = false;
            isHeldForUpgrade_ = true;
            GUIController::Instance->ShowUpgradeTutHandAnim(true);
            PauseTutTouch(false);
            return PauseSpineAnimation(true);
        default: return;
    }
}

void TutorialGameplayController::askFor(SOLDIER_CLASS soldierClass) {
    class_ = soldierClass;
    // Reads _CurrentStep to find its mark, so the step must be raised before askFor() is called.
    DisplayTutMarkAnimation(true);
    PlayTutHandAndHighlight();
    PauseTutTouch(false);
}

void TutorialGameplayController::DoneTutStep() {
    switch (_CurrentStep) {
        case STEP_1: return ShowNextTutStep();
        case STEP_2:
        case STEP_3:
        case STEP_4:
        case STEP_5:
            // Clears the hints and blocks touches, but stays in the same step: the team is still
            // on its way, and the next step comes when it has landed or later.
            DisplayTutMarkAnimation(false);
            StopTutHandAndHighlight();
            return PauseTutTouch(true);
        case STEP_6:
            GUIController::Instance->ShowUpgradeTutHandAnim(false);
            isHeldForUpgrade_ = false;
            // Goes from STEP_6 to COMPLETE, where no further case applies, and then lets the
            // animations run again.
            ShowNextTutStep();
            IAnalytics::get().LogEventFirstBattleComplete();
            return PauseSpineAnimation(false);
        default: return;
    }
}

void TutorialGameplayController::onTeamLanded() {
    // In STEP_2 and STEP_4 the landing itself brings the next step. In STEP_3 and STEP_5 it just
    // releases the armies, and the step lasts until ShowNextTutStep() is called from outside.
    if (!IsInTutDeploySwordman() && !IsInTutDeploySecoundHuntress()) return ShowNextTutStep();
    isMarchingHeld_ = false;
    if (!IsInTutDeploySecoundHuntress()) return;
    isFightHeld_ = false;
    isSecondHuntressLanded_ = true;
    PauseSpineAnimation(false);
}

// ---- hints ----

void TutorialGameplayController::DisplayTutMarkAnimation(bool isDisplay) {
    // There is one position for each step that asks for a team, starting with STEP_2: step value 1
    // takes index 0, and STEP_5 with value 4 takes index 3. Showing the mark in another step would
    // make at() throw.
    DeployMark->setActive(isDisplay);
    if (isDisplay)
        DeployMark->setPosition(DeployMarkPositions.at(static_cast<std::size_t>(_CurrentStep - 1))->position());
}

void TutorialGameplayController::PlayTutHandAndHighlight() { isHinting_ = true; }

void TutorialGameplayController::StopTutHandAndHighlight() {
    // Does nothing when no hint is due, so update() can call it each frame after the battle has
    // ended.
    if (std::exchange(isHinting_, false)) showHint(false);
}

void TutorialGameplayController::showHint(bool isShown) {
    isHintShown_ = isShown;
    // The class is passed on at each call, so the hand follows the card of the present step, and a
    // changed window size is taken into account.
    GUIController::Instance->InitTutHandOriginPositionClass(class_);
    GUIController::Instance->DisplayHighlightCardTutorial(isShown);
    GUIController::Instance->DisplayTutHandAnimation(isShown);
}

bool TutorialGameplayController::CheckSpawnTutBaseOnTutMark(Vec2 place) const {
    // Measured on the field in x and y, with the edge itself excluded: 0.3 off on both axes is
    // about 0.42 away and accepted, 0.4 on both is about 0.57 and refused.
    return distance(place, DeployMark->position().xy()) < kMarkRadius;
}

Vec2 TutorialGameplayController::GetGUIDeployMarkPostion() const {
    return Camera::main()->worldToScreen(DeployMark->position());
}

void TutorialGameplayController::PauseSpineAnimation(bool isPaused) {
    // Reaches the soldiers standing in either army at this moment. One that joins later is not
    // touched, so the call has to be made again to stop it too.
    const KingdomManagerClient& views = *KingdomManagerClient::current();
    for (const ClientKingdom* kingdom : {views.HomeKingdom(), views.EnemyKingdom()})
        for (const ClientTeamSoldier* team : kingdom->Army)
            for (const ClientSoldier* soldier : team->Soldiers)
                soldier->GetSpineSkeleton().timeScale = isPaused ? 0.0f : 1.0f;
}

COMPONENT(TutorialGameplayGUIController) { NEEDS(ParentPnl); }
COMPONENT(TutorialGameplayController) {
    NEEDS(TutorialGUI_GC, CastleWarning, WallGateWarning, DeployMark, DeployMarkPositions);
}
