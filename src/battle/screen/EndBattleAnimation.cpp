/*
 * Plays a title in two stages: an appearance that runs once, then a loop. The end of the first
 * stage starts the loop and informs the end screen. Initialize must come before PlayAnimation, as
 * it sets both the listener and the screen. The losing and winning variants add their effects
 * around these same steps.
 */
#include "battle/screen/EndBattleAnimation.h"

#include "battle/screen/GUIEndBattle.h"
#include "engine/scene/ComponentTable.h"

using namespace engine;

void EndBattleAnimation::Initialize(GUIEndBattle& screen) {
    GUIEndBattle_Controller = screen;
    SkeletonGraphicSpine->setColor({1, 1, 1, 0});
    SkeletonGraphicSpine->onEnd(*this, [this](const SkeletonEntryPtr& entry, bool) {
        // The listener hears of other animations too, and only the appearance may trigger the next
        // stage.
        if (entry->name == AppearanceAimationName) OnAnimationAppreanceEnd();
    });
}

void EndBattleAnimation::PlayAnimation() {
    SkeletonGraphicSpine->setColor({1, 1, 1, 1});
    SkeletonGraphicSpine->setToSetupPose();
    // Without that animation there is nothing to wait for.
    if (SkeletonGraphicSpine->set(AppearanceAimationName, false)->isEnded) OnAnimationAppreanceEnd();
}

void EndBattleAnimation::OnAnimationAppreanceEnd() {
    SkeletonGraphicSpine->set(StayingAimationName, true);
    // The screen is held by a reference that may have become empty, in which case only the loop
    // starts.
    if (GUIEndBattle* screen = GUIEndBattle_Controller.get()) screen->OnEndAnimationAppearance();
}

void LoseEndBattleAnimation::PlayAnimation() {
    EndBattleAnimation::PlayAnimation();
    StatuePanel->object().setActive(true);
    // The panel starts out transparent, so that switching it on doesn't show it before the fade.
    StatuePanel->setAlpha(0);
    tween::fade(StatuePanel->object(), *StatuePanel, 1, 0.3f);
    for (Skeleton* statue : Statues) statue->set("break", false);
}

void WinEndBattleAnimation::OnAnimationAppreanceEnd() {
    // The base step comes first, so the loop runs and the screen is told before any effect starts.
    EndBattleAnimation::OnAnimationAppreanceEnd();
    if (FireflyParticle) FireflyParticle->play();
    if (WinFireworkParticlePrefab) start(fireworks());
}

Routine WinEndBattleAnimation::fireworks() {
    Random& random = world().cosmetic;
    co_await seconds(0.5f);
    // Each firework lives 3 s and a new one comes every 0.15 to 0.5 s, so roughly 6 to 20 exist at
    // a time.
    while (true) {
        SceneObject& firework = WinFireworkParticlePrefab->spawn(&object());
        firework.setLocalPosition({random.real(-450, 450), random.real(-150, 250), 0});
        firework.destroy(3);
        co_await seconds(random.real(0.15f, 0.5f));
    }
}

COMPONENT(EndBattleAnimation) {
    NEEDS(SkeletonGraphicSpine);
    TAKES(AppearanceAimationName, StayingAimationName);
}
COMPONENT(LoseEndBattleAnimation) {
    EXTENDS(EndBattleAnimation);
    NEEDS(StatuePanel, Statues);
}
COMPONENT(WinEndBattleAnimation) {
    EXTENDS(EndBattleAnimation);
    TAKES(FireflyParticle, WinFireworkParticlePrefab);
}
