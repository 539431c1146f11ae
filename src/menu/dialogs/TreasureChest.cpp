/*
 * Plays the chest's animations in turn: Wait sets the idle one and Open the jump, and the
 * callbacks made in created lead on to the open chest, the landing and the effect of the lid.
 */
#include "menu/dialogs/TreasureChest.h"

#include "engine/scene/ComponentTable.h"
#include "services/AudioController.h"

using namespace engine;

void TreasureChest::created() {
    VornGameObject::created();
    skeleton = object().component<Skeleton>();
    skeleton->onEnd(*this, [this](const SkeletonEntryPtr& entry, bool isReplaced) {
        // A jump cut short by another animation also ends, but as replaced; without the check, a
        // Wait during the jump would be followed by an open chest.
        if (entry->name == "02_jump" && !isReplaced) skeleton->set("03_open", true);
    });
    skeleton->onEvent(*this, [this](const std::string& event, const SkeletonEntryPtr&) {
        if (event == "land") land();
        if (event == "open_treasure") OpenEffect->play();
    });
}

void TreasureChest::Wait() {
    // Takes away any tint or fade left on the skeleton.
    skeleton->setColor({1, 1, 1, 1});
    skeleton->set("01_idle", true);
}

// The stage gives way under it.
void TreasureChest::land() {
    constexpr float kDip = 9, kSeconds = 0.07f;
    SceneObject& stage = *object().parent();
    tween::moveLocalY(stage, stage.localPosition().y - kDip, kSeconds).thereAndBack();
    LandingEffect->play();
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_CHEST_LANDS);
}

COMPONENT(TreasureChest) { NEEDS(LandingEffect, OpenEffect); }
