#pragma once
// What steers a replay: pause, double speed, and the way out, which asks first while the battle goes on.
#include "engine/controls/Button.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "services/VornGameObject.h"

class GUIButtonReviewController : public VornGameObject {
public:
    void started() override;

    void OnPauseBtnTouch();
    void OnPlayBtnTouch();
    void OnSpeedBtnTouch();
    void OnCloseBtnTouch() { OpenConfirmExitDialog(true); }
    void OnReviewDialogExitCancelTouch() { CloseConfirmExitDialog(true); }
    void OnReviewDialogExitOkTouch();

    void OpenConfirmExitDialog(bool isAnim) { moveDialog(true, isAnim); }
    void CloseConfirmExitDialog(bool isAnim) { moveDialog(false, isAnim); }

    engine::Button *PlayBtn = nullptr, *PauseBtn = nullptr;
    engine::Image *SpeedX1Img = nullptr, *SpeedX2Img = nullptr;
    engine::CanvasGroup* ReviewDialog = nullptr;
    engine::Button *ReviewDialogCancelBtn = nullptr, *ReviewDialogOkBtn = nullptr;

private:
    void setSpeed(float speed);  // and what the buttons say of it
    void moveDialog(bool isIn, bool isAnim);
};
