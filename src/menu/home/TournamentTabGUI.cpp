#include "menu/home/TournamentTabGUI.h"

#include "engine/scene/ComponentTable.h"
#include "profile/PlayerData.h"

using namespace engine;

namespace {
constexpr float kMoveSeconds = 0.35f, kBetweenSeconds = 0.1f, kWay = 40;
}

void TournamentTabGUI::Initialize() {
    TabGUI::Initialize();
    const bool isOpen = PlayerData::Instance->PlayerDataFile.Level >= GAME_SETTING::REQUIRE_LEVEL_TOURNAMENT;
    RequireLevelPanel->setActive(!isOpen);
    ContentPanel->setActive(isOpen);
    WeeklyCanvasGroup->object().setActive(false);
    if (isOpen) DailyController->Initialize();
}

void TournamentTabGUI::ChangeState(TOURNAMENT_DIALOG_STATE nextState) {
    if (nextState == State || changing_.isRunning()) return;
    State = nextState;
    const bool isDaily = State == DAILY;
    std::swap(DailyBtn->sprite, WeeklyBtn->sprite);
    SceneObject& header = isDaily ? *DailyHeaderTxt : *WeeklyHeaderTxt;
    tween::scale(header, {1.5f, 1.5f, 1.5f}, 0.2f).thereAndBack();
    changing_ =
        start(isDaily ? change(WeeklyCanvasGroup, DailyCanvasGroup) : change(DailyCanvasGroup, WeeklyCanvasGroup));
}

// The old panel sinks and fades, then the new one comes down into its place.
Routine TournamentTabGUI::change(CanvasGroup* from, CanvasGroup* to) {
    SceneObject &old = from->object(), &next = to->object();
    tween::fade(old, *from, 0, kMoveSeconds);
    co_await tween::moveLocalY(old, -kWay, kMoveSeconds).ease(Ease::IN_BACK);
    old.setActive(false);
    setLocalY(old, 0);
    co_await seconds(kBetweenSeconds);

    next.setActive(true);
    to->setAlpha(0);
    setLocalY(next, kWay);
    if (to == DailyCanvasGroup) DailyController->Refresh();
    tween::fade(next, *to, 1, kMoveSeconds);
    co_await tween::moveLocalY(next, 0, kMoveSeconds).ease(Ease::OUT_BACK);
}

COMPONENT(TournamentTabGUI) {
    EXTENDS(TabGUI);
    NEEDS(DailyController, DailyCanvasGroup, WeeklyCanvasGroup, DailyBtn, WeeklyBtn, DailyHeaderTxt, WeeklyHeaderTxt,
          RequireLevelPanel, ContentPanel);
    HANDLES(OnBtnDailyBtnTouch, OnBtnWeeklyBtnTouch);
}
