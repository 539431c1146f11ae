#pragma once
// Root of the scene "Menu": its start, what every visit brings, and every way out of it.
//
// A start leads to the first battle, to the menu's first lesson, or into the menu.
#include "menu/shell/DailyCountdownManager.h"
#include "menu/shell/MatchSearch.h"
#include "menu/shell/MenuGUIController.h"
#include "menu/shell/SaveFileComparison.h"
#include "menu/shell/StaminaBattleController.h"
#include "menu/shell/VertifyFirebaseController.h"

class MenuController : public VornGameObject, public IMenuScene {
public:
    void created() override;
    void started() override;
    void destroyed() override;

    static void PrepareTutorialBattle();  // the first one; its scene comes next

    engine::Checked<IMenuScreen> screen() override { return MenuGUI; }

    void StartFindingMatchProcessing() override { Search_GC->StartFindingMatchProcessing(); }
    void ConnectToServer() override { Search_GC->ConnectToServer(); }
    void CancelFindingMatch() override { Search_GC->CancelFindingMatch(); }
    void PlayOfflineMode() override { Search_GC->PlayOfflineMode(); }
    void PlayPreviousVideo(int replayIndex) override;

    void VertifyFirebaseProcessing() override;
    void DoneShowLevelUpProcess(const CharacterSoldierKind& kind) override;
    bool CheckEnoughStaminaForBattle() const override { return StaminaBattle_GC->CheckEnoughStaminaForBattle(); }
    void StopDailyCountdown() override { DailyCountdownManager_GO->StopCountdown(); }
    void StartDailyCountdown() override { DailyCountdownManager_GO->StartCountDown(); }

    MenuGUIController* MenuGUI = nullptr;
    StaminaBattleController* StaminaBattle_GC = nullptr;
    DailyCountdownManager* DailyCountdownManager_GO = nullptr;
    VertifyFirebaseController* VertifyFirebaseController_GO = nullptr;
    SaveFileComparison* Comparison_GC = nullptr;
    MatchSearch* Search_GC = nullptr;

private:
    void tellWhyBattleEnded();
    void OnVertifyFirebaseProcessingComplete();
    bool showLevelUp();                    // false when there is nothing to choose
    void UpdateRotationUnitsFromServer();  // units that everybody may use for a time
    void askForRating();
    engine::Routine AutoDisplayBattleLog();  // after a replay that was started there

    void GotoTutorialGameScene();
};
