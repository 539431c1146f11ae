#include "battle/client/BuffHpController.h"

#include "engine/scene/ComponentTable.h"

void BuffHpController::PlayHealingEffect() {
    constexpr float kSeconds = 1.3f;  // until the last one has faded
    Sparkle->restart();
    DestroyVornGameObject(kSeconds);
}

COMPONENT(BuffHpController) { NEEDS(Sparkle); }
