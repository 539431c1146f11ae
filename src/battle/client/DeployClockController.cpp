#include "battle/client/DeployClockController.h"

#include "battle/session/GameManagerController.h"
#include "engine/scene/ComponentTable.h"

using engine::Ease;
namespace tween = engine::tween;

void DeployClockController::Initialize(bool isHome) {
    ClockCoreImg = isHome ? ClockCoreBlueImg : ClockCoreRedImg;
    (isHome ? ClockCoreRedImg : ClockCoreBlueImg)->object().setActive(false);
    ClockCoreImg->fillAmount = 0;
    size_ = object().localScale();
    size_.x *= GameManagerController::Instance->GetFlipFromWorld().x;
    object().setLocalScale(size_);
}

void DeployClockController::Display(float popIn) {
    constexpr float kFirstSize = 0.15f;
    CanvasGroup_CG->setAlpha(0);
    object().setLocalScale(scaled(kFirstSize));
    tween::fade(object(), *CanvasGroup_CG, 1, popIn * 0.85f);
    tween::scale(object(), size_, popIn).ease(Ease::OUT_BACK);
}

void DeployClockController::Hide(bool isAnimated) {
    constexpr float kPopOut = 0.5f;
    tween::cancel(object());
    if (!isAnimated) return DestroyVornGameObject();
    tween::fade(object(), *CanvasGroup_CG, 0, kPopOut);
    tween::scale(object(), scaled(2), kPopOut).ease(Ease::IN_BACK);
    DestroyVornGameObject(kPopOut);
}

void DeployClockController::SetDeployClockProcess(float percent) {
    ClockCoreImg->fillAmount = percent;
    if (std::exchange(isPulsing_, true)) return;
    tween::scale(object(), scaled(1.2f), 0.4f).thereAndBack(engine::Tween::kForever);
}

COMPONENT(DeployClockController) { NEEDS(CanvasGroup_CG, ClockCoreBlueImg, ClockCoreRedImg); }
