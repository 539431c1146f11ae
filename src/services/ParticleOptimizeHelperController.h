#pragma once
// Thins particle effects for old phones: half the particles on the Android API levels 22 and 23, none on those before.
// Every call thins anew what it finds, so call it once for each effect.
#include "engine/pictures/Particles.h"
#include "services/VornGameObject.h"

class ParticleOptimizeHelperController : public VornGameObject {
public:
    static inline engine::Singleton<ParticleOptimizeHelperController> Instance;
    // The last levels without effects, and with half of them.
    static constexpr int ANDROID_VERSION_NO_PARTICLE_EFFECT = 21, ANDROID_VERSION_HALF_PARTICLE_EFFECT = 23;

    void created() override;

    int AndroidVersion = 0;  // API level of the device; 0 on everything that is no Android
    void OptimizeParticleEffect(engine::ParticleSystem& ps) const;
    void OptimizeParticleEffectAndChilds(engine::ParticleSystem& ps) const;
    // Thins the one system and starts it anew, on a screen control with all below it.
    void PlayOptimizeParticleEffect(engine::ParticleSystem& ps, bool isGUI = false) const;
};

// Thins the effects of the object it is put on.
class ParticleOptimizeComponent : public VornGameObject {
public:
    void started() override;
};
