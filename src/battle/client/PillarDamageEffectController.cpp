/*
 * Starts and stops the smoke and fire at all spots of a damaged building together, with one flag
 * that keeps a running effect from being started or rescaled again.
 */
#include "battle/client/PillarDamageEffectController.h"

#include "engine/scene/ComponentTable.h"

// The fire hangs below the smoke.
void FireOnPillarController::PlaySmokeAndFire() { Smoke->play(); }
// LEAVE keeps the call from the fire below, which stays as it is.
void FireOnPillarController::PlaySmokeOnly() { Smoke->play(engine::Below::LEAVE); }
void FireOnPillarController::StopEffect() { Smoke->stop(); }

void PillarDamageEffectController::ShowDamageEffect(bool showSmokeOnly, bool isRandomScale) {
    if (isPlaying_) return;
    isPlaying_ = true;
    for (FireOnPillarController* spot : EffectList) {
        // Drawn anew for each spot, so that they differ in size.
        if (isRandomScale) spot->object().setLocalScale(world().cosmetic.real(0.75f, 2));
        if (showSmokeOnly)
            spot->PlaySmokeOnly();
        else
            spot->PlaySmokeAndFire();
    }
}

void PillarDamageEffectController::StopDamageEffect() {
    for (FireOnPillarController* spot : EffectList) spot->StopEffect();
    isPlaying_ = false;
}

COMPONENT(FireOnPillarController) { NEEDS(Smoke, Fire); }
COMPONENT(PillarDamageEffectController) { NEEDS(EffectList); }
