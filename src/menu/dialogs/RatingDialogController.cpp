/*
 * Lets the player touch one to five stars and send them off. OnStarTouch keeps the score and
 * paints the row, OnYesBtnnTouch saves that the game was rated, opens the store at the best score
 * and starts HideDialogCoroutine, which shows the goodbye and closes the dialog after a pause.
 */
#include "menu/dialogs/RatingDialogController.h"

#include "engine/scene/Browser.h"
#include "engine/scene/ComponentTable.h"
#include "profile/PlayerData.h"
#include "services/ChangingSettings.h"

using namespace engine;

namespace {
constexpr float kPop = 0.125f, kLarge = 1.35f, kFade = 0.3f;  // seconds, size, seconds
constexpr int kBestScore = 5;
}  // namespace

void RatingDialogController::Initialize() {
    IDialogGUIPanel::Initialize();
    GoodbyeTxt->setAlpha(0);
    for (Image* star : Stars) star->setAlpha(0);
}

// An empty star is the dark place behind it. The touched one pops first, then those left of it, one after the other.
void RatingDialogController::OnStarTouch(int index) {
    _RatingStarScore = index + 1;
    float delay = 0;
    // Runs from the right, so the delay grows to the left. A touch on index 2 empties stars 4 and
    // 3, then star 2 pops at once, star 1 after 0.125 s and star 0 after 0.25 s.
    for (int i = static_cast<int>(Stars.size()) - 1; i >= 0; --i) {
        Image& star = *Stars[static_cast<std::size_t>(i)];
        // A quick second touch can meet a star in the middle of its pop. Without the cancel and
        // the reset of the scale it could stay too large, or be faded in again after it was
        // emptied.
        tween::cancel(star.object());
        star.object().setLocalScale(1);
        if (i > index) {
            star.setAlpha(0);
            continue;
        }
        tween::scale(star.object(), {kLarge, kLarge, 1}, kPop).delay(delay).thereAndBack();
        tween::fade(star.object(), star, 1, 2 * kPop).delay(delay);
        delay += kPop;
    }
}

void RatingDialogController::OnYesBtnnTouch() {
    // Set at any score, and saved before the browser may take the player out of the game.
    PlayerData::Instance->PlayerDataFile.IsRatedGame = true;
    PlayerData::Instance->SavePlayerFileData();
    if (_RatingStarScore >= kBestScore) world().part<Browser>().open(GAME_SETTING::PLAY_STORE_URL);
    start(HideDialogCoroutine());
}

Routine RatingDialogController::HideDialogCoroutine() {
    // The content stays in place while it fades, so it is closed to touches first; otherwise the
    // button could start this routine again.
    ContentRatingCG->isInteractable = ContentRatingCG->blocksTouches = false;
    tween::fade(ContentRatingCG->object(), *ContentRatingCG, 0, kFade);
    tween::fade(GoodbyeTxt->object(), *GoodbyeTxt, 1, kFade);
    co_await seconds(kFade + 1);
    IMenuScreen& screen = menuScreen();
    // HideDialog isn't told which dialog to close, so after 1.3 s this one must still be open, or
    // another could be closed instead.
    if (screen.dialogs()->CheckIDialogActive(DialogID)) screen.HideDialog(true);  // else the player was faster
}

void RatingDialogController::OnLateBtnTouch() { menuScreen().HideDialog(true); }

COMPONENT(RatingDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(ContentRatingCG, GoodbyeTxt, Stars);
    HANDLES(OnStarTouch, OnYesBtnnTouch, OnLateBtnTouch);
}
