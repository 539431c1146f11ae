#include "battle/client/BackgroundController.h"

#include "battle/client/BackgroundSpawner.h"
#include "battle/client/LevelUpLooks.h"
#include "battle/client/PillarDamageEffectController.h"
#include "engine/pictures/Particles.h"
#include "engine/scene/ComponentTable.h"
#include "engine/templates/Template.h"
#include "names/AssetNames.h"
#include "names/BattlePositions.h"
#include "services/ResourceManager.h"

namespace {

// The same picture in the look of another land.
void dress(engine::SpriteRenderer& piece, std::string_view drawing, MINI_MAP map) {
    if (const engine::Sprite* sprite = LevelUpLooks::inLand(drawing, piece.sprite->name, map)) piece.sprite = sprite;
}

void dress(engine::SpriteRenderer& land, engine::SceneObject& decorations, engine::SceneObject& life, MINI_MAP map) {
    dress(land, "scenery/field", map);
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
    dress(*HomeLand, *HomeDecorations, *HomeLife, map);
    BGSpawner->Populate(map, true);
}

void BackgroundController::CreateEnemyMap(MINI_MAP map) {
    enemyMap_ = map;
    dress(*EnemyLand, *EnemyDecorations, *EnemyLife, map);
    BGSpawner->Populate(map, false);
}

void BackgroundController::CreateWeather(MINI_MAP homeMap, MINI_MAP enemyMap) {
    const bool isSunny = world().cosmetic.chance(50), hasIce = homeMap == MINI_MAP::ICE || enemyMap == MINI_MAP::ICE;
    const auto* weather = engine::load<engine::Template>(isSunny  ? "Prefabs/Weather/Sunshine"
                                                         : hasIce ? "Prefabs/Weather/Snow"
                                                                  : "Prefabs/Weather/Rain");
    if (weather) weather->spawn(&object()).setLocalPosition({0, 0, PRE_DEFINE_POSITION::WEATHER_POS_Z});
}

void BackgroundController::LevelUpFenceAnim(int level, bool isHome) {
    for (bool isTop : {true, false}) {
        const std::string name = LevelUpLooks::GetFenceSpriteName(isHome, isTop, level, isHome ? homeMap_ : enemyMap_);
        LevelUpLooks::change(*FenceParts[(isHome ? 0 : 2) + (isTop ? 0 : 1)], ResourceManager::GetFenceSprite(name),
                             true);
    }
}

void BackgroundController::PlayFenceDamageEffect(bool isHome) {
    (isHome ? LeftFenceDamageEffect : RightFenceDamageEffect)->ShowDamageEffect(false, true);
}

// A fallen one lies in rubble, its awnings and roofs in shreds; they go on telling whose wall it is.
void BackgroundController::SetFenceColorBreak(bool isHome, bool isBroken) {
    constexpr float kSoot = 0.35f;
    const engine::Color burnt = isBroken ? CUSTOME_COLOR::FenceBreak : CUSTOME_COLOR::FenceWallSmoking;
    for (std::size_t i : {0, 1}) {
        const engine::SpriteRenderer& fence = *FenceParts[(isHome ? 0 : 2) + i];
        for (auto* part : fence.object().findAll<engine::SpriteRenderer>())
            part->setColor(part == &fence ? burnt : engine::lerp(engine::Color{}, burnt, kSoot));
        fence.object().child("Whole")->setActive(!isBroken);
        fence.object().child("Ruin")->setActive(isBroken);
    }
}

void BackgroundDecorationRandomController::created() {
    VornGameObject::created();
    for (int i = 0; i < object().childCount(); ++i) object().child(i)->setActive(world().cosmetic.chance(50));
}

COMPONENT(BackgroundController) {
    NEEDS(HomeLand, EnemyLand, HomeDecorations, EnemyDecorations, HomeLife, EnemyLife, FenceParts,
          LeftFenceDamageEffect, RightFenceDamageEffect, BGSpawner);
}
COMPONENT(BackgroundDecorationRandomController) {}
