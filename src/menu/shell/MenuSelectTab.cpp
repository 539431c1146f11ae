#include "menu/shell/MenuSelectTab.h"

#include "engine/scene/ComponentTable.h"
#include "menu/shell/Pulse.h"

using namespace engine;

void MenuSelectTab::created() {
    VornGameObject::created();
    plain_ = {object().localPosition(), ContentGUI->localPosition(), TabImg->object().localPosition(),
              TabImg->object().localScale(), BackgroundPlateImg->object().localScale()};
    TitleTxt->object().setLocalScale(0);
}

void MenuSelectTab::Open(bool isAnim) {
    change({plain_.place + AnimOffset, plain_.contentPlace + AnimContentOffset, plain_.iconPlace + AnimIconOffset,
            AnimIconScale, AnimPlateScale, 1},
           true, isAnim);
}

void MenuSelectTab::Close(bool isAnim) { change(plain_, false, isAnim); }

void MenuSelectTab::Nod() { tween::scale(*ContentGUI, {1.25f, 1.25f, 1}, 0.1f).from(1).thereAndBack(); }

void MenuSelectTab::change(const Look& look, bool isOpen, bool isAnim) {
    SceneObject &icon = TabImg->object(), &title = TitleTxt->object(), &plate = BackgroundPlateImg->object(),
                &chosen = ChosenPlateImg->object();
    for (SceneObject* part : {&object(), ContentGUI, &icon, &title, &plate, &chosen}) tween::cancel(*part);
    ChosenPlateImg->setAlpha(isOpen ? 1 : 0);
    ContentGUI->setLocalScale(1);
    const float all = isAnim ? AnimTime : 0, iconTime = isAnim ? IconAnimTime : 0;
    if (!isAnim) {
        object().setLocalPosition(look.place);
        ContentGUI->setLocalPosition(look.contentPlace);
        icon.setLocalScale(look.iconScale);
        icon.setLocalPosition(look.iconPlace);
        title.setLocalScale(look.titleScale);
        plate.setLocalScale(look.plateScale);
        chosen.setLocalScale(look.plateScale);
        return;
    }
    const Ease iconEase = isOpen ? Ease::OUT_CUBIC : Ease::IN_CUBIC;
    tween::moveLocal(object(), look.place, all).ease(Ease::OUT_CIRC);
    tween::moveLocal(*ContentGUI, look.contentPlace, all).ease(Ease::OUT_CIRC);
    tween::scale(icon, look.iconScale, iconTime).ease(iconEase);
    tween::moveLocal(icon, look.iconPlace, iconTime).ease(iconEase);
    tween::scale(title, {look.titleScale, look.titleScale, look.titleScale}, TextAnimTime)
        .ease(isOpen ? Ease::OUT_BACK : Ease::IN_BACK);
    tween::scale(plate, look.plateScale, all).ease(Ease::OUT_CIRC);
    tween::scale(chosen, look.plateScale, all).ease(Ease::OUT_CIRC);
}

void MenuSelectTab::ShowNotification() {
    if (!NotificationCanvasGroup) return;
    NotificationCanvasGroup->setAlpha(1);
    pulse(NotificationCanvasGroup->object());
}

void MenuSelectTab::StopNotification() {
    if (!NotificationCanvasGroup) return;
    tween::cancel(NotificationCanvasGroup->object());
    NotificationCanvasGroup->setAlpha(0);
}

COMPONENT(MenuSelectTab) {
    NEEDS(BackgroundPlateImg, ChosenPlateImg, TabImg, ContentGUI, TitleTxt);
    TAKES(NotificationCanvasGroup, AnimOffset, AnimContentOffset, AnimIconOffset, AnimIconScale, AnimPlateScale,
          AnimTime, IconAnimTime, TextAnimTime);
}
