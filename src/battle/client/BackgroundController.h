#pragma once
// The scenery of a battle: each side's half of the field in the land that its player chose, the fences, weather, and
// small life.
#include <array>

#include "battle/client/FieldController.h"
#include "engine/SpriteRenderer.h"

class BackgroundSpawner;
class PillarDamageEffectController;

class BackgroundController : public VornGameObject, public IBattleBackground {
public:
    void Initialize() override;
    void UpdateBackgroundController(float updateTime) override;
    void CreateHomeMap(MINI_MAP map) override;
    void CreateEnemyMap(MINI_MAP map) override;
    void CreateWeather(MINI_MAP homeMap, MINI_MAP enemyMap) override;
    void LevelUpFenceAnim(int level, bool isHome) override;
    void PlayFenceDamageEffect(bool isHome) override;
    void SetFenceColorBreak(bool isHome, bool isBroken) override;

    engine::SceneObject *HomeMapHolder = nullptr, *EnemyMapHolder = nullptr;
    std::array<engine::SpriteRenderer*, 4> FenceParts{};  // top and bottom, home then enemy
    PillarDamageEffectController *LeftFenceDamageEffect = nullptr, *RightFenceDamageEffect = nullptr;
    BackgroundSpawner* BGSpawner = nullptr;

private:
    MINI_MAP homeMap_ = MINI_MAP::HOLLY, enemyMap_ = MINI_MAP::HOLLY;
};
