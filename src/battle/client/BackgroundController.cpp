/*
 * Dresses each half of the field in the pictures of its player's land and keeps the fences' looks
 * in step with level and damage. CreateHomeMap and CreateEnemyMap remember the land, exchange the
 * sprites and let BGSpawner settle its animals, so Initialize has to come before them. Each
 * fence's level and broken flag live in fences_, and showFence derives the picture from these and
 * the remembered land. A side's map must therefore be set before its fence is shown, or the fence
 * gets the look of HOLLY.
 */
#include "battle/client/BackgroundController.h"

#include "battle/client/BackgroundSpawner.h"
#include "battle/client/HitFlash.h"
#include "battle/client/LevelUpLooks.h"
#include "battle/client/PillarDamageEffectController.h"
#include "engine/pictures/Particles.h"
#include "engine/scene/ComponentTable.h"
#include "engine/templates/Template.h"
#include "names/AssetNames.h"
#include "names/BattlePositions.h"

namespace {

// The same picture in the look of another land.
void dress(engine::SpriteRenderer& piece, std::string_view drawing, MINI_MAP map) {
    // Without a picture for that land, the piece keeps the one it has.
    if (const engine::Sprite* sprite = LevelUpLooks::inLand(drawing, piece.sprite->name, map)) piece.sprite = sprite;
}

void dress(const std::array<engine::SpriteRenderer*, 2>& land, engine::SpriteRenderer& light,
           engine::SceneObject& decorations, engine::SceneObject& life, MINI_MAP map) {
    for (engine::SpriteRenderer* piece : land) dress(*piece, "scenery/field", map);
    dress(light, "scenery/daylight", map);
    // The children must stand in the order of MINI_MAP: a land of value 2 leaves only the third
    // one active.
    for (int i = 0; i < life.childCount(); ++i) life.child(i)->setActive(i == static_cast<int>(map));
    for (auto* piece : decorations.findAll<engine::SpriteRenderer>()) dress(*piece, "scenery/things", map);
}

}  // namespace

void BackgroundController::Initialize() { BGSpawner->Initialize(); }
void BackgroundController::UpdateBackgroundController(float updateTime) {
    BGSpawner->UpdateBackgroundSpawner(updateTime);
}

void BackgroundController::CreateHomeMap(MINI_MAP map) {
    homeMap_ = map;
    dress(HomeLand, *HomeLight, *HomeDecorations, *HomeLife, map);
    BGSpawner->Populate(map, true);
}

void BackgroundController::CreateEnemyMap(MINI_MAP map) {
    enemyMap_ = map;
    dress(EnemyLand, *EnemyLight, *EnemyDecorations, *EnemyLife, map);
    BGSpawner->Populate(map, false);
}

void BackgroundController::CreateWeather(MINI_MAP homeMap, MINI_MAP enemyMap) {
    const bool isSunny = world().cosmetic.chance(50), hasIce = homeMap == MINI_MAP::ICE || enemyMap == MINI_MAP::ICE;
    // Half of all battles are sunny, in ice lands too. Of the others, one side with ICE is enough
    // for snow.
    const auto weather = engine::load<engine::Template>(isSunny  ? "Prefabs/Weather/Sunshine"
                                                        : hasIce ? "Prefabs/Weather/Snow"
                                                                 : "Prefabs/Weather/Rain");
    if (weather) weather->spawn(&object()).setLocalPosition({0, 0, PRE_DEFINE_POSITION::WEATHER_POS_Z});
}

std::span<engine::SpriteRenderer* const, 2> BackgroundController::fence(bool isHome) const {
    return isHome ? std::span(FenceParts).first<2>() : std::span(FenceParts).last<2>();
}

void BackgroundController::LevelUpFenceAnim(int level, bool isHome) {
    // As an index, isHome puts the home side second, the reverse of the order in FenceParts.
    fences_[isHome].level = level;
    showFence(isHome, true);
}

void BackgroundController::showFence(bool isHome, bool isAnim) {
    const auto& [level, isBroken] = fences_[isHome];
    for (bool isTop : {true, false}) {
        engine::SpriteRenderer& part = *fence(isHome)[isTop ? 0 : 1];
        engine::tween::cancel(part.object());  // an upgrade that is still on its way, or a flash
        // A cancelled tween leaves its value where it was, so the fill of an unfinished flash has
        // to be cleared by hand.
        part.fillPhase = 0;
        const MINI_MAP map = isHome ? homeMap_ : enemyMap_;
        LevelUpLooks::change(part, LevelUpLooks::fence(isHome, isTop, isBroken, level, map), isAnim);
    }
}

void BackgroundController::FlashFence(bool isHome) {
    for (engine::SpriteRenderer* part : fence(isHome)) flashHit(*part, isHome);
}

void BackgroundController::PlayFenceDamageEffect(bool isHome) {
    (isHome ? LeftFenceDamageEffect : RightFenceDamageEffect)->ShowDamageEffect(false, true);
}

// Soot leaves enough of the side's colour to tell whose wall it was.
void BackgroundController::SetFenceColorBreak(bool isHome, bool isBroken) {
    constexpr float kSoot = 0.33f;
    // Breaking goes one way: nothing here clears the flag, so a later LevelUpFenceAnim still asks
    // for the broken picture, at its new level. With false, only the colour changes.
    if (isBroken) {
        fences_[isHome].isBroken = true;
        showFence(isHome, false);
    }
    const engine::Color burnt = isBroken ? CUSTOME_COLOR::FenceBreak : CUSTOME_COLOR::FenceWallSmoking;
    for (engine::SpriteRenderer* part : fence(isHome)) part->setColor(engine::lerp({}, burnt, kSoot));
}

void BackgroundDecorationRandomController::created() {
    VornGameObject::created();
    // Each child gets its own draw, and whatever hangs below it comes or goes with it.
    for (int i = 0; i < object().childCount(); ++i)
        if (engine::SceneObject& thing = *object().child(i); thing.component<engine::SpriteRenderer>())
            thing.setActive(world().cosmetic.chance(50));
}

COMPONENT(BackgroundController) {
    NEEDS(HomeLand, EnemyLand, HomeLight, EnemyLight, HomeDecorations, EnemyDecorations, HomeLife, EnemyLife,
          FenceParts, LeftFenceDamageEffect, RightFenceDamageEffect, BGSpawner);
}
COMPONENT(BackgroundDecorationRandomController) {}
