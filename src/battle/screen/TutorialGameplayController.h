#pragma once
// A new player's first battle, told in steps: he watches the enemy come, drops a giant, a swordman and two huntresses
// on marked places, raises his kingdom, and then fights on as he likes.
//
// Each step shows a mark on the field, a hand and a light on the card it asks for. While the game plays out, a panel
// takes all touches and both armies may be held where they stand. A step is over when what it taught has happened: the
// team has landed, a fight has begun, the upgrade can be paid.
#include <array>

#include "battle/screen/ITutorialSteps.h"
#include "services/VornGameObject.h"

// The panel that takes all touches.
class TutorialGameplayGUIController : public VornGameObject {
public:
    void SetParentPnlActive(bool isActive) { ParentPnl->setActive(isActive); }
    engine::SceneObject* ParentPnl = nullptr;
};

class TutorialGameplayController : public VornGameObject, public ITutorialSteps {
public:
    static inline engine::Singleton<TutorialGameplayController> Instance;
    enum TUT_GAMEPLAY_STEP { STEP_1, STEP_2, STEP_3, STEP_4, STEP_5, STEP_6, COMPLETE };

    void created() override;
    void started() override;
    void update(float updateTime) override;

    void DisplayTutorial();  // once, when the battle's clock starts
    void ShowNextTutStep() override;
    void DoneTutStep() override;  // the player did what the step asks for
    void onTeamLanded() override;

    bool IsPauseUnitMarchingAfterDeploy() const override { return isMarchingHeld_; }
    bool IsPauseUnitFightAfterDeploy() const override { return isFightHeld_; }
    bool IsPauseUnitUpdateForWaitingForUpgrade() const override { return isHeldForUpgrade_; }

    int CurrentStep() const { return _CurrentStep; }  // -1 before it begins
    bool IsInTutDeploySwordman() const override { return _CurrentStep == STEP_3; }
    bool IsInTutDeploySecoundHuntress() const { return _CurrentStep == STEP_5; }
    bool IsInUpgradeStep() const override { return _CurrentStep == STEP_6; }
    bool IsInCompleteStep() const override { return _CurrentStep == COMPLETE; }
    bool IsDoneStepSecondHuntress() const override { return isSecondHuntressLanded_; }
    SOLDIER_CLASS DeployTutClass() const override { return class_; }

    bool CheckSpawnTutBaseOnTutMark(engine::Vec2 place) const override;
    engine::Vec2 GetGUIDeployMarkPostion() const override;

    TutorialGameplayGUIController* TutorialGUI_GC = nullptr;
    engine::SceneObject *CastleWarning = nullptr, *WallGateWarning = nullptr, *DeployMark = nullptr;
    std::array<engine::SceneObject*, 4> DeployMarkPositions{};  // of the steps that ask for a team

private:
    engine::Routine ShowTutorial();
    void askFor(SOLDIER_CLASS soldierClass);
    void DisplayTutMarkAnimation(bool isDisplay);
    void PlayTutHandAndHighlight();
    void StopTutHandAndHighlight();
    void showHint(bool isShown);
    void PauseTutTouch(bool isPaused) { TutorialGUI_GC->SetParentPnlActive(isPaused); }
    void PauseSpineAnimation(bool isPaused);

    int _CurrentStep = -1;
    SOLDIER_CLASS class_ = SOLDIER_CLASS::NONE;
    bool isMarchingHeld_ = false, isFightHeld_ = false, isHeldForUpgrade_ = false;
    bool isSecondHuntressLanded_ = false;
    bool isHinting_ = false, isHintShown_ = false;
    engine::Vec2 shownOn_;  // the size of the screen
};
