#include "menu/shell/FreeBaseDialog.h"

#include "engine/scene/ComponentTable.h"
#include "names/GameSettings.h"

namespace {
constexpr float kOpenSeconds = 0.35f, kCloseSeconds = 0.3f;
constexpr int kNameStep = 5;  // of the menu's lesson: the player has entered a name

IMenuScreen* menu() { return IMenuScene::Instance ? IMenuScene::Instance->screen() : nullptr; }
}  // namespace

void FreeBaseDialog::Initialize() {
    CanvasGroupComponent = object().component<engine::CanvasGroup>();
    setBlocked(false);
}

void FreeBaseDialog::setBlocked(bool isBlocked) {
    if (DeactivePnl) setLocalY(DeactivePnl->object(), isBlocked ? 0 : SlideMotion::kHiddenY);
}

void FreeBaseDialog::SetActiveDialogGUI(bool isActive) {
    object().setActive(true);
    IsActive = isActive;
    isClosing_ = false;
    setLocalY(object(), isActive ? OriginPosition.y : SlideMotion::kHiddenY);
}

void FreeBaseDialog::ShowDialog(Action callback, bool isAnim) {
    motion_.cut();
    if (IMenuScreen* screen = menu()) {
        wasMenuBlocked_ = screen->IsDeActiveDialog();
        screen->DisplayDeActiveDialog(false);
    }
    SetActiveDialogGUI(true);
    setBlocked(false);
    if (isAnim) return motion_.rise(object(), *CanvasGroupComponent, kOpenSeconds, std::move(callback));
    CanvasGroupComponent->setAlpha(1);
    if (callback) callback();
}

void FreeBaseDialog::HideDialog(Action callback, bool isAnim) {
    IMenuScreen* screen = menu();
    if (ILesson* lesson = screen ? screen->lesson() : nullptr; lesson && lesson->IsInStep(kNameStep)) {
        GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
        lesson->CompleteTutStep();
    }
    if (screen) screen->DisplayDeActiveDialog(wasMenuBlocked_);
    auto end = [this, callback = std::move(callback)] {
        SetActiveDialogGUI(false);
        CanvasGroupComponent->setAlpha(1);
        setBlocked(false);
        if (callback) callback();
    };
    motion_.cut();
    if (!isAnim) return end();
    isClosing_ = true;
    motion_.sink(object(), *CanvasGroupComponent, kCloseSeconds, end);
}

COMPONENT(FreeBaseDialog) { TAKES(DeactivePnl, OriginPosition); }
