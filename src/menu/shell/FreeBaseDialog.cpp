#include "menu/shell/FreeBaseDialog.h"

#include "engine/scene/ComponentTable.h"

namespace {
constexpr float kOpenSeconds = 0.35f, kCloseSeconds = 0.3f;
}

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
    SetActiveDialogGUI(true);
    setBlocked(false);
    if (isAnim) return motion_.rise(object(), *CanvasGroupComponent, kOpenSeconds, std::move(callback));
    CanvasGroupComponent->setAlpha(1);
    if (callback) callback();
}

void FreeBaseDialog::HideDialog(Action callback, bool isAnim) {
    auto end = [this, callback = std::move(callback)] {
        SetActiveDialogGUI(false);
        CanvasGroupComponent->setAlpha(1);
        setBlocked(false);
        if (callback) callback();
    };
    motion_.cut();
    if (!isAnim) return end();
    isClosing_ = true;
    setBlocked(true);  // no second press
    motion_.sink(object(), *CanvasGroupComponent, kCloseSeconds, end);
}

COMPONENT(FreeBaseDialog) { TAKES(DeactivePnl, OriginPosition); }
