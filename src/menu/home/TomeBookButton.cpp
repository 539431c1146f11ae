#include "menu/home/TomeBookButton.h"

#include "engine/scene/ComponentTable.h"
#include "menu/shell/Pulse.h"
#include "services/ExtensionHelper.h"

using namespace engine;

void TomeBookButton::created() {
    VornGameObject::created();
    ExtensionHelper::InitializeOptimize(*TrophySelectedEffect);
    pulse(TrophyNotificationCanvasGroup->object());
}

void TomeBookButton::SetTrophyDisplayInfo(const Sprite* book, const std::string& bonus) {
    SceneObject& icon = TrophyDisplayImg->object();
    tween::cancel(icon);
    icon.setLocalScale(1);
    TrophyDisplayImg->sprite = book ? book : TrophyDisplayNotSelectedSprite;
    TrophyDisplayInfoTxt->setText(book ? bonus : TomeBookNotUseText);
    if (!book) return TrophySelectedEffect->clear();
    tween::scale(icon, {1.2f, 1.2f, 1.2f}, 0.4f).thereAndBack(Tween::kForever);
    TrophySelectedEffect->restart();
}

COMPONENT(TomeBookButton) {
    NEEDS(TrophyDisplayImg, TrophyDisplayInfoTxt, TrophyNotificationCanvasGroup, TrophySelectedEffect);
    TAKES(TrophyDisplayNotSelectedSprite, TomeBookNotUseText);
}
