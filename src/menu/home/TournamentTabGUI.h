#pragma once
// The tournament tab: a daily and a weekly panel behind two headers, or the level that it needs.
#include "engine/controls/Image.h"
#include "menu/home/DailyContentController.h"
#include "menu/shell/TabGUI.h"

class TournamentTabGUI : public TabGUI {
public:
    void Initialize() override;
    void OnBtnDailyBtnTouch() { ChangeState(DAILY); }
    void OnBtnWeeklyBtnTouch() { ChangeState(WEEKLY); }

    DailyContentController* DailyController = nullptr;
    engine::CanvasGroup *DailyCanvasGroup = nullptr, *WeeklyCanvasGroup = nullptr;
    engine::Image *DailyBtn = nullptr, *WeeklyBtn = nullptr;  // the chosen one has the bright plate
    engine::SceneObject *DailyHeaderTxt = nullptr, *WeeklyHeaderTxt = nullptr;
    engine::SceneObject *RequireLevelPanel = nullptr, *ContentPanel = nullptr;  // one of them is shown

private:
    enum TOURNAMENT_DIALOG_STATE { DAILY, WEEKLY };
    void ChangeState(TOURNAMENT_DIALOG_STATE nextState);
    engine::Routine change(engine::CanvasGroup* from, engine::CanvasGroup* to);

    TOURNAMENT_DIALOG_STATE State = DAILY;
    engine::RoutineHandle changing_;
};
