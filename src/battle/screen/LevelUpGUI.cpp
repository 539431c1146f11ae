/*
 * Plays the new level as a chain of tweens: prepare resets the parts, ShowLevelUpAnimation pops up
 * panel and crown, fly sends the crown to the flag, and land changes the flag and closes the
 * panel.
 */
#include "battle/screen/LevelUpGUI.h"

#include "engine/scene/ComponentTable.h"

using namespace engine;

namespace {
constexpr float kHidden = 0.001f;
}

void LevelUpGUI::prepare() {
    SceneObject &panel = LevelUpPnl->object(), &crown = CrownIconImg->object();
    // The parent is switched off at the end of land, so an active one means that the crown may be
    // in mid-flight; its stored place is then put back instead of being overwritten.
    if (ParentPanel->isActiveSelf())
        crown.setLocalPosition(crownPlace_);  // the last one still plays
    else
        crownPlace_ = crown.localPosition();
    for (SceneObject* part : {&panel, &crown, &CrownDestination->object()}) tween::cancel(*part);
    ParentPanel->setActive(true);
    LevelUpPnl->setAlpha(1);
    CrownIconImg->setColor({});
    panel.setLocalScale(kHidden);
    crown.setLocalScale(kHidden);
}

void LevelUpGUI::ShowLevelUpAnimation(int level) {
    prepare();
    SceneObject &panel = LevelUpPnl->object(), &crown = CrownIconImg->object();
    tween::sequence(panel)
        .wait(0.25f)
        .append(tween::scale(panel, {1, 1, 1}, 0.1f))
        .append(tween::scale(crown, {1, 1, 1}, 0.2f))
        .wait(0.75f)
        .append(tween::scale(crown, {1.2f, 1.2f, 1}, 0.2f).then([this, level] { fly(level); }))
        .join(tween::scale(panel, {kHidden, kHidden, 1}, 0.3f))
        .join(tween::fade(panel, *LevelUpPnl, 0, 0.3f));
}

void LevelUpGUI::ShowLevel(int level) {
    // Levels other than 2 and 3 share the plain animation.
    CrownDestination->set(level == 2 ? "animation2" : level == 3 ? "animation3" : "animation", true);
}

void LevelUpGUI::fly(int level) {
    SceneObject& crown = CrownIconImg->object();
    tween::scale(crown, {0.5f, 0.5f, 1}, 0.4f);
    // Lasts 0.01 s longer than the scaling above, which is thus due to end before land scales the
    // crown again.
    tween::move(crown, CrownDestination->object().position(), 0.41f).then([this, level] { land(level); });
}

void LevelUpGUI::land(int level) {
    SceneObject &crown = CrownIconImg->object(), &flag = CrownDestination->object();
    LevelUpEff->restart();
    ShowLevel(level);
    tween::scale(flag, {1.5f, 1.5f, 1}, 0.15f).thereAndBack();
    tween::fade(crown, *CrownIconImg, 0, 0.2f);
    tween::scale(crown, {1.5f, 1.5f, 1}, 0.2f).then([this] {
        CrownIconImg->object().setLocalPosition(crownPlace_);
        ParentPanel->setActive(false);
    });
}

COMPONENT(LevelUpGUI) { NEEDS(ParentPanel, LevelUpPnl, CrownIconImg, CrownDestination, LevelUpEff); }
