#pragma once
#include "engine/pictures/Particles.h"
#include "engine/templates/Template.h"

// Sparks burst from a button that has done its work. Without an effect nothing happens.
inline void playReleaseEffect(const engine::Template* prefab, engine::SceneObject& button) {
    if (!prefab) return;
    engine::SceneObject& burst = prefab->spawn(&button);
    const engine::ParticleEffect& effect = burst.find<engine::ParticleSystem>()->effect;
    burst.destroy(effect.duration + effect.lifetimes.to + 0.2f);
}
