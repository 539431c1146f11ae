#pragma once
// Smoke and fire on a damaged building: one controller for all its spots, which are children of its template.
#include <vector>

#include "engine/pictures/Particles.h"
#include "services/VornGameObject.h"

class FireOnPillarController : public VornGameObject {
public:
    void PlaySmokeAndFire();
    void PlaySmokeOnly();
    void StopEffect();

    engine::ParticleSystem *Smoke = nullptr, *Fire = nullptr;
};

class PillarDamageEffectController : public VornGameObject {
public:
    // Once, until it is stopped: later calls change nothing, whatever they ask for.
    void ShowDamageEffect(bool showSmokeOnly, bool isRandomScale);
    void StopDamageEffect();
    bool IsPlaying() const { return isPlaying_; }

    std::vector<FireOnPillarController*> EffectList;

private:
    bool isPlaying_ = false;
};
