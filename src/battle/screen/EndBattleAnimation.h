#pragma once
// The title over the end of a battle. It appears, tells the end screen, and then moves for as long as the screen stays.
#include "engine/controls/CanvasGroup.h"
#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "engine/templates/Template.h"
#include "services/VornGameObject.h"

class GUIEndBattle;

class EndBattleAnimation : public VornGameObject {
public:
    virtual void Initialize(GUIEndBattle& screen);
    virtual void PlayAnimation();

    std::string AppearanceAimationName = "01_appear", StayingAimationName = "02_play";
    engine::Skeleton* SkeletonGraphicSpine = nullptr;

protected:
    virtual void OnAnimationAppreanceEnd();

private:
    engine::Ref<GUIEndBattle> GUIEndBattle_Controller;
};

// With two statues that fall to pieces.
class LoseEndBattleAnimation : public EndBattleAnimation {
public:
    engine::CanvasGroup* StatuePanel = nullptr;  // switched off until then
    std::vector<engine::Skeleton*> Statues;

    void PlayAnimation() override;
};

// With fireworks.
class WinEndBattleAnimation : public EndBattleAnimation {
public:
    engine::ParticleSystem* FireflyParticle = nullptr;
    engine::Checked<const engine::Template> WinFireworkParticlePrefab;

protected:
    void OnAnimationAppreanceEnd() override;

private:
    engine::Routine fireworks();
};
