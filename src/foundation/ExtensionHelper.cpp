/*
 * Lowers the particle load on old Android phones by changing the effects' own settings, for one
 * effect and those below it or for a whole object.
 */
#include "foundation/ExtensionHelper.h"

#include "engine/ComponentTable.h"

namespace {

void thin(engine::ParticleSystem& particles) {
    int version = ExtensionHelper::AndroidVersion;
    engine::ParticleEffect& effect = particles.effect;
    // Level 0 means no Android phone, so nothing is changed there.
    if (version <= 0 || version >= 24) return;
    if (version <= 21) {
        particles.stop();
        effect.rate = 0;
        effect.bursts.clear();
        return;
    }
    // A rate of 40 becomes 20, and 10 if the effect is thinned twice.
    effect.max /= 2;
    effect.rate *= 0.5f;
    for (engine::ParticleEffect::Burst& burst : effect.bursts) burst.count /= 2;
}

void thinAll(engine::SceneObject& object) {
    for (engine::ParticleSystem* particles : object.findAll<engine::ParticleSystem>()) thin(*particles);
}

}  // namespace

void ExtensionHelper::InitializeOptimize(engine::ParticleSystem& effect) {
    thin(effect);  // the one on top is thinned twice: it is the largest
    thinAll(effect.object());
}

// The object itself may have no effect; those below it are thinned all the same.
void ParticleOptimizeComponent::started() {
    if (auto* own = object().component<engine::ParticleSystem>()) thin(*own);
    thinAll(object());
}

COMPONENT(ParticleOptimizeComponent) {}
