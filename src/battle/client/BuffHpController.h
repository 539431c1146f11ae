#pragma once
// The sparkle of a unit that got hit points back.
#include <string_view>

#include "engine/pictures/Particles.h"
#include "services/VornGameObject.h"

class BuffHpController : public VornGameObject {
public:
    static constexpr std::string_view HEALING_PREFAB_NAME = "HealingHpEff";

    void PlayHealingEffect();  // once, and then it is gone

    engine::ParticleSystem* Sparkle = nullptr;
};
