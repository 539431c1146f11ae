#include "menu/shell/ConnectionDialogs.h"

#include "engine/scene/Browser.h"
#include "engine/scene/ComponentTable.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/RemoteConfigController.h"

namespace tween = engine::tween;

namespace {
constexpr float kUnseen = 0.5f, kAppear = 0.35f;  // seconds
}

void VertifyDialog::ShowDialog(Action callback, bool isAnim) {
    tween::cancel(*Look);
    setLocalY(*Look, SlideMotion::below(*Look));
    tween::moveLocalY(*Look, 0, kAppear).delay(kUnseen).ease(engine::Ease::OUT_BACK);
    dimsAfter_ = kUnseen;
    FreeBaseDialog::ShowDialog(std::move(callback), isAnim);
}

void VertifyDialog::HideDialog(Action callback, bool isAnim) {
    tween::cancel(*Look);
    FreeBaseDialog::HideDialog(std::move(callback), isAnim);
}

void VertifyDialog::ShowRefreshDialog(Action callback, bool isAnim) {
    if (!IsActive || isClosing()) return ShowDialog(std::move(callback), isAnim);
    if (callback) callback();
}

void FrontDialog::ShowDialog(Action callback, bool isAnim) {
    FreeBaseDialog::ShowDialog(std::move(callback), isAnim);
    for (VertifyDialog* below : object().parent()->findAll<VertifyDialog>())
        if (below->IsActive) below->CanvasGroupComponent->setAlpha(0);
    object().setLastSibling();
}

void FrontDialog::HideDialog(Action callback, bool isAnim) {
    FreeBaseDialog::HideDialog(std::move(callback), isAnim);
    for (VertifyDialog* below : object().parent()->findAll<VertifyDialog>()) {
        if (below->IsActive) below->CanvasGroupComponent->setAlpha(1);
        below->object().setLastSibling();
    }
}

void LostConnectionDialog::OnRetryBtnTouch() {
    HideDialog([] { IMenuScene::Instance->VertifyFirebaseProcessing(); }, true);
}

void VersionUpdateDialog::ShowDialog(Action callback, bool isAnim) {
    FrontDialog::ShowDialog(std::move(callback), isAnim);
    ConnectTxt->setAlpha(0);
    const std::string place = FirebaseModuleManagerController::Instance->RemoteConfig_GC->GetUpdateVersionUrl();
    UpdateBtn->object().setActive(!place.empty());
    if (!place.empty()) PlaceTxt->setText(place);
}

void VersionUpdateDialog::OnUpdateBtnTouch() {
    world().part<engine::Browser>().open(
        FirebaseModuleManagerController::Instance->RemoteConfig_GC->GetUpdateVersionUrl());
}

COMPONENT(VertifyDialog) {
    EXTENDS(FreeBaseDialog);
    NEEDS(Look);
}
COMPONENT(LostConnectionDialog) {
    EXTENDS(FreeBaseDialog);
    HANDLES(OnRetryBtnTouch);
}
COMPONENT(VersionUpdateDialog) {
    EXTENDS(FreeBaseDialog);
    NEEDS(ConnectTxt, PlaceTxt, UpdateBtn);
    HANDLES(OnUpdateBtnTouch);
}
