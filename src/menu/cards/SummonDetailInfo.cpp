/*
 * Fills the bubble with a minion's values and moves it in at the info button and out again. Fade
 * and move both run on the bubble's object, so one cancel at the start of Show or Hide stops both.
 */
#include "menu/cards/SummonDetailInfo.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "menu/cards/UnitSheet.h"

using namespace engine;

namespace {
constexpr float kWay = 100;  // it comes from below and leaves upwards
constexpr float kComes = 0.52f, kGoes = 0.42f, kFadesIn = 0.5f, kFadesOut = 0.4f;  // seconds
}  // namespace

void SummonDetailInfo::AssignData(const CharacterSoldierKind& minion) {
    const MinionSheet sheet = GetMinionSheet(minion);
    NameTitleTxt->setText(sheet.Name);
    HitPointsTxt->setText(sheet.HitPoints);
    DamageTxt->setText(sheet.Damage);
    AtkSpeedTxt->setText(sheet.AtkSpeed);
    MoveSpeedTxt->setText(sheet.MoveSpeed);
}

void SummonDetailInfo::Show(const SceneObject& infoButton) {
    const Rect button = infoButton.rectangle()->worldBounds();
    // The middle of the button's upper edge. With that edge at y 300 the bubble starts at 200 and
    // rises to 300, and Hide takes it on to 400.
    const Vec3 place{button.center().x, button.max.y, 0};
    SceneObject& bubble = StatePnl->object();
    // Also stops a Hide under way, whose last step would switch off what is shown here.
    tween::cancel(bubble);
    object().setActive(true);
    object().component<Image>()->catchesTouches = true;
    bubble.setPosition(place - Vec3{0, kWay, 0});
    tween::moveY(bubble, place.y, kComes).ease(Ease::OUT_BACK);
    tween::fade(bubble, *StatePnl, 1, kFadesIn).from(0).ease(Ease::OUT_BACK);
}

void SummonDetailInfo::Hide(bool isAnim) {
    SceneObject& bubble = StatePnl->object();
    tween::cancel(bubble);
    // Off as soon as the fade starts, so that touches aren't held up by a bubble that is leaving.
    object().component<Image>()->catchesTouches = false;
    StatePnl->setAlpha(isAnim ? 1 : 0);
    if (!isAnim) return object().setActive(false);
    tween::fade(bubble, *StatePnl, 0, kFadesOut).ease(Ease::IN_BACK);
    tween::moveY(bubble, bubble.position().y + kWay, kGoes).ease(Ease::IN_BACK).then([this] {
        object().setActive(false);
    });
}

COMPONENT(SummonDetailInfo) {
    NEEDS(NameTitleTxt, MoveSpeedTxt, HitPointsTxt, DamageTxt, AtkSpeedTxt, StatePnl);
    HANDLES(OnTouchArea);
}
