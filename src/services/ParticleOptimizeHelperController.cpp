/*
 * Reads the Android level once at creation and uses it to cut down the particle effects handed in.
 * The cuts are made in the system's own effect data, so they last and add up.
 * ParticleOptimizeComponent applies them when its object starts, and does nothing without a
 * controller.
 */
#include "services/ParticleOptimizeHelperController.h"

#include "engine/base/Log.h"
#include "engine/scene/ComponentTable.h"
#include "services/DeviceUtil.h"

using engine::ParticleSystem;

void ParticleOptimizeHelperController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
    AndroidVersion = VornUtil::GetAndroidSdkVersion();
    engine::log::info("<>==## Android Version: ", AndroidVersion);
}

void ParticleOptimizeHelperController::OptimizeParticleEffect(ParticleSystem& ps) const {
    // Level 0, which is no Android, and levels above 23 keep their effects whole.
    if (AndroidVersion <= 0 || AndroidVersion > ANDROID_VERSION_HALF_PARTICLE_EFFECT) return;
    engine::ParticleEffect& effect = ps.effect;
    if (AndroidVersion <= ANDROID_VERSION_NO_PARTICLE_EFFECT) {
        ps.stop();
        // Stopping alone wouldn't last: a later restart would emit again if the rate and the
        // bursts were still there.
        effect.rate = 0;
        effect.bursts.clear();
        return;
    }
    effect.max /= 2;
    effect.rate *= 0.5f;
    for (engine::ParticleEffect::Burst& burst : effect.bursts) burst.count /= 2;
}

void ParticleOptimizeHelperController::OptimizeParticleEffectAndChilds(ParticleSystem& ps) const {
    // On level 23 a maximum of 100 becomes 25 on top, but 50 in a system below.
    OptimizeParticleEffect(ps);  // the one on top is thinned twice: it is the largest
    for (ParticleSystem* each : ps.object().findAll<ParticleSystem>()) OptimizeParticleEffect(*each);
}

// Since the thinning stays, a second call on the same system halves it again: a rate of 8 plays at
// 4, then at 2.
void ParticleOptimizeHelperController::PlayOptimizeParticleEffect(ParticleSystem& ps, bool isGUI) const {
    OptimizeParticleEffect(ps);
    ps.restart(isGUI ? engine::Below::WITH : engine::Below::LEAVE);
}

void ParticleOptimizeComponent::started() {
    const ParticleOptimizeHelperController* controller = ParticleOptimizeHelperController::Instance;
    if (!controller) return;
    if (auto own = object().component<ParticleSystem>()) return controller->OptimizeParticleEffectAndChilds(*own);
    for (ParticleSystem* each : object().findAll<ParticleSystem>()) controller->OptimizeParticleEffect(*each);
}

COMPONENT(ParticleOptimizeHelperController) {}
COMPONENT(ParticleOptimizeComponent) {}
