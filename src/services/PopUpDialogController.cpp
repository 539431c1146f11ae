#include "services/PopUpDialogController.h"

#include "engine/base/Text.h"
#include "engine/scene/ComponentTable.h"
#include "engine/templates/Template.h"
#include "services/ExtensionHelper.h"

using namespace engine;

namespace {
constexpr float kBackground = 0.3f, kBox = 0.7f;  // parts of AnimDuration, one after the other
}  // namespace

void PopUpDialogController::Open(const std::string& contentText, Callback btnOkPressCallback) {
    const auto prefab = load<Template>("Prefabs/GUI/PopUpDialog");
    if (!prefab) return btnOkPressCallback ? btnOkPressCallback() : void();
    auto& dialog = *prefab->spawn().component<PopUpDialogController>();
    dialog.Initialize(contentText, std::move(btnOkPressCallback));
    dialog.PrepareDialog();
    dialog.ShowDialog(true, nullptr);
}

void PopUpDialogController::Initialize(const std::string& contentText, Callback btnOkPressCallback) {
    ContentTxt->setTagged(false);  // names of other players stand in it
    ContentTxt->setText(upperCase(contentText));
    _BtnOkPressCallback = std::move(btnOkPressCallback);
}

void PopUpDialogController::PrepareDialog() { object().setActive(false); }

void PopUpDialogController::ShowDialog(bool isAnim, Callback callback) {
    object().setActive(true);
    if (!isAnim) return;
    const Color shown = BgImg->color();
    SceneObject& box = ContentRectTransform->object();
    BgImg->setColor(shown.withAlpha(0));
    ExtensionHelper::SetLocalPositionY(box, hiddenY());
    tween::sequence(object())
        .append(tween::color(BgImg->object(), *BgImg, shown, kBackground * AnimDuration))
        .append(tween::moveLocalY(box, 0, kBox * AnimDuration).ease(Ease::OUT_BACK))
        .then(std::move(callback));
}

void PopUpDialogController::HideDialog(bool isAnim, Callback callback) {
    if (!isAnim) return DestroyVornGameObject();
    tween::sequence(object())
        .append(tween::moveLocalY(ContentRectTransform->object(), hiddenY(), kBox * AnimDuration).ease(Ease::IN_BACK))
        .append(tween::fade(BgImg->object(), *BgImg, 0, kBackground * AnimDuration))
        .then([this, callback = std::move(callback)] {
            if (callback) callback();
            DestroyVornGameObject();
        });
}

void PopUpDialogController::OnBtnOkPress() {
    if (std::exchange(isLeft_, true)) return;
    HideDialog(true, std::move(_BtnOkPressCallback));
}

COMPONENT(PopUpDialogController) {
    NEEDS(BgImg, ContentRectTransform, ContentTxt);
    TAKES(AnimDuration);
    HANDLES(OnBtnOkPress);
}
