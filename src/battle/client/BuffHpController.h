#pragma once
// The sparkle of a unit that got hit points back.
#include <string_view>

#include "engine/Particles.h"
#include "foundation/VornGameObject.h"

class BuffHpController : public VornGameObject {
public:
    static constexpr std::string_view HEALING_PREFAB_NAME = "HealingHpEff";

    void PlayHealingEffect();  // once, and then it is gone

    engine::ParticleSystem* Sparkle = nullptr;
};
