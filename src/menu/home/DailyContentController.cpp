/*
 * Chooses between the two faces of the daily tournament: Refresh hides both and shows the one that
 * fits IsJoining.
 */
#include "menu/home/DailyContentController.h"

#include "engine/scene/ComponentTable.h"
#include "profile/PlayerData.h"

void DailyContentController::Initialize() {
    ReviewContent->Initialize();
    ActiveContent->Initialize();
    Refresh();
}

void DailyContentController::Refresh() {
    Hide();
    if (!PlayerData::Instance->PlayerDataFile.TournamentDailyData.IsJoining) return ReviewContent->Show(false, nullptr);
    ActiveContent->Show(false, nullptr);
    ActiveContent->ProcessTimeOfEvent();
}

void DailyContentController::Hide() {
    ReviewContent->Hide(false, nullptr);
    ActiveContent->Hide(false, nullptr);
}

void DailyContentController::OnEventTouch() {
    // The second face comes only when the first has left. Its count starts last, since Hide had
    // stopped it.
    ReviewContent->Hide(true, [this] {
        ActiveContent->Show(true, nullptr);
        ActiveContent->ProcessTimeOfEvent();
    });
}

COMPONENT(DailyContentController) {
    NEEDS(ReviewContent, ActiveContent);
    HANDLES(OnEventTouch);
}
