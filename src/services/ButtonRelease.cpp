/*
 * Spawns the burst below the button and destroys it after its longest-lived particle can have
 * faded, plus 0.2 seconds.
 */
#include "services/ButtonRelease.h"

#include "engine/pictures/Particles.h"

void playButtonRelease(const engine::Template* burst, engine::SceneObject& button) {
    if (!burst) return;
    engine::SceneObject& made = burst->spawn(&button);
    const engine::ParticleEffect& effect = made.find<engine::ParticleSystem>()->effect;
    made.destroy(effect.duration + effect.lifetimes.to + 0.2f);
}
