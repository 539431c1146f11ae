#pragma once
// Celebrates a new kingdom level of one side: a crown pops up and flies to the side's flag, which becomes that of the
// new level.
#include <vector>

#include "engine/CanvasGroup.h"
#include "engine/Image.h"
#include "engine/Particles.h"
#include "foundation/VornGameObject.h"

class LevelUpGUI : public VornGameObject {
public:
    void ShowLevelUpAnimation(int level);

    engine::SceneObject* ParentPanel = nullptr;  // active only while it plays
    engine::CanvasGroup* LevelUpPnl = nullptr;
    engine::Image* CrownIconImg = nullptr;
    engine::Image* CrownDestination = nullptr;  // the flag
    engine::ParticleSystem* LevelUpEff = nullptr;
    std::vector<const engine::Sprite*> FlagSprites;  // by level

private:
    void prepare();
    void fly(int level);
    void land(int level);
    engine::Vec3 crownPlace_;
};
