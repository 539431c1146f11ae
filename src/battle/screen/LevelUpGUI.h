#pragma once
// Celebrates a new kingdom level of one side: a crown pops up and flies to the side's flag, which becomes that of the
// new level.
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "services/VornGameObject.h"

class LevelUpGUI : public VornGameObject {
public:
    void ShowLevelUpAnimation(int level);
    void ShowLevel(int level);  // on its flag alone
    void SetFlagSkeletonAlpha(float alpha) { CrownDestination->setColor({1, 1, 1, alpha}); }
    void SetFlagSkeletonActive(bool active) { CrownDestination->object().setActive(active); }

    engine::SceneObject* ParentPanel = nullptr;  // active only while it plays
    engine::CanvasGroup* LevelUpPnl = nullptr;
    engine::Image* CrownIconImg = nullptr;
    engine::Skeleton* CrownDestination = nullptr;  // the flag
    engine::ParticleSystem* LevelUpEff = nullptr;

private:
    void prepare();
    void fly(int level);
    void land(int level);
    engine::Vec3 crownPlace_;
};
