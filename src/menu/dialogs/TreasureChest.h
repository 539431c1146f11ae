#pragma once
// What every treasure chest does, on the object of its skeleton: it rattles while it waits; opened, it leaps, lands
// hard and stays open. "open_treasure" is told when the lid flies up.
#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "services/VornGameObject.h"

class TreasureChest : public VornGameObject {
public:
    static constexpr float kUntilOpen = 0.6f;  // seconds from Open to the lid

    void created() override;
    void Wait();
    void Open() { skeleton->set("02_jump", false); }

    engine::Checked<engine::Skeleton> skeleton;
    engine::ParticleSystem *LandingEffect = nullptr, *OpenEffect = nullptr;

private:
    void land();
};
