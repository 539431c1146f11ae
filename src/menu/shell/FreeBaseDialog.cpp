#include "menu/shell/FreeBaseDialog.h"

#include "engine/scene/ComponentTable.h"

namespace tween = engine::tween;
using engine::Ease;

namespace {
constexpr float kOpenSeconds = 0.35f, kCloseSeconds = 0.3f, kDimSeconds = 0.15f;
}

void FreeBaseDialog::Initialize() {
    CanvasGroupComponent = object().component<engine::CanvasGroup>();
    dark_ = BackgroundPnl->color().a;
    BackgroundPnl->setAlpha(0);
    setBlocked(false);
}

void FreeBaseDialog::dim(bool isDark) {
    tween::cancel(BackgroundPnl->object());
    tween::fade(BackgroundPnl->object(), *BackgroundPnl, isDark ? dark_ : 0, kDimSeconds)
        .delay(isDark ? dimsAfter_ : 0);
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
    CanvasGroupComponent->setAlpha(1);
    dim(true);
    if (!isAnim) {
        if (callback) callback();
        return;
    }
    motion_.play(object(), *CanvasGroupComponent,
                 {SlideMotion::below(object()), OriginPosition.y, kOpenSeconds, Ease::OUT_BACK}, std::move(callback));
}

void FreeBaseDialog::HideDialog(Action callback, bool isAnim) {
    auto end = [this, callback = std::move(callback)] {
        SetActiveDialogGUI(false);
        setBlocked(false);
        if (callback) callback();
    };
    motion_.cut();
    dim(false);
    if (!isAnim) return end();
    isClosing_ = true;
    setBlocked(true);  // no second press
    motion_.play(object(), *CanvasGroupComponent,
                 {object().localPosition().y, SlideMotion::below(object()), kCloseSeconds, Ease::IN_BACK}, end);
}

COMPONENT(FreeBaseDialog) {
    NEEDS(BackgroundPnl);
    TAKES(DeactivePnl, OriginPosition);
}
