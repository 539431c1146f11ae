/*
 * Steers a replay through the world's time scale, which is the only record of the state: 0 is
 * paused, 1 and 2 are the speeds. The touch handlers read it to decide whether they apply, and
 * setSpeed writes it and matches the buttons to it. The exit dialog moves independently of that
 * scale.
 */
#include "battle/screen/GUIButtonReviewController.h"

#include "battle/screen/ReplayBattleController.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"

using namespace engine;

namespace {
constexpr float kMove = 0.25f, kWay = 3;  // seconds, and times the dialog's height
}

void GUIButtonReviewController::started() {
    setSpeed(1);
    CloseConfirmExitDialog(false);
}

void GUIButtonReviewController::setSpeed(float speed) {
    world().setTimeScale(speed);
    PauseBtn->object().setActive(speed > 0);
    PlayBtn->object().setActive(speed == 0);
    // A pause leaves the speed pictures as they were.
    if (speed == 0) return;
    SpeedX1Img->setAlpha(speed == 1 ? 1 : 0);
    SpeedX2Img->setAlpha(speed == 1 ? 0 : 1);
}

void GUIButtonReviewController::OnPauseBtnTouch() {
    if (world().timeScale() > 0) setSpeed(0);
}

void GUIButtonReviewController::OnPlayBtnTouch() {
    // Play resumes at single speed, even if the replay ran at double speed before the pause.
    if (world().timeScale() == 0) setSpeed(1);
}

void GUIButtonReviewController::OnSpeedBtnTouch() {
    if (world().timeScale() > 0) setSpeed(world().timeScale() == 1 ? 2 : 1);
}

void GUIButtonReviewController::OnReviewDialogExitOkTouch() {
    // Both buttons are locked first, so a second touch can't ask for the exit again or cancel it.
    ReviewDialogCancelBtn->isInteractable = ReviewDialogOkBtn->isInteractable = false;
    if (ReplayBattleController* replay = ReplayBattleController::Instance) replay->ExitScene();
}

// Also while the battle stands still.
void GUIButtonReviewController::moveDialog(bool isIn, bool isAnim) {
    SceneObject& dialog = ReviewDialog->object();
    // A dialog 200 high hides at y -600.
    const float hidden = -kWay * dialog.rectangle()->size().y;
    const float from = isIn ? hidden : 0, to = isIn ? 0 : hidden;
    tween::cancel(dialog);
    dialog.setLocalPosition({dialog.localPosition().x, isAnim ? from : to, dialog.localPosition().z});
    // This is the alpha at the start: 1 when shown at once or about to leave, 0 when hidden at
    // once or about to enter.
    ReviewDialog->setAlpha((isIn != isAnim) ? 1 : 0);
    if (!isAnim) return;
    // Unscaled time keeps both tweens running at time scale 0.
    tween::fade(dialog, *ReviewDialog, isIn ? 1 : 0, kMove).unscaled();
    tween::moveLocalY(dialog, to, kMove).ease(isIn ? Ease::OUT_BACK : Ease::IN_BACK).unscaled();
}

COMPONENT(GUIButtonReviewController) {
    NEEDS(PlayBtn, PauseBtn, SpeedX1Img, SpeedX2Img, ReviewDialog, ReviewDialogCancelBtn, ReviewDialogOkBtn);
    HANDLES(OnPauseBtnTouch, OnPlayBtnTouch, OnSpeedBtnTouch, OnCloseBtnTouch, OnReviewDialogExitCancelTouch,
            OnReviewDialogExitOkTouch);
}
