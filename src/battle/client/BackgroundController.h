#pragma once
// The scenery of a battle: each side's half of the field in the land that its player chose, the fences, the weather,
// and small life. Each device draws its own, so two players may see different weather.
#include <array>
#include <span>

#include "battle/client/FieldController.h"
#include "engine/pictures/SpriteRenderer.h"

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
    void FlashFence(bool isHome) override;
    void PlayFenceDamageEffect(bool isHome) override;
    void SetFenceColorBreak(bool isHome, bool isBroken) override;

    std::array<engine::SpriteRenderer*, 2> HomeLand{}, EnemyLand{};               // the ground, and what lies beyond
    engine::SpriteRenderer *HomeLight = nullptr, *EnemyLight = nullptr;           // what the sun makes of it
    engine::SceneObject *HomeDecorations = nullptr, *EnemyDecorations = nullptr;  // what stands on it
    engine::SceneObject *HomeLife = nullptr, *EnemyLife = nullptr;  // what drifts over it, a child for each MINI_MAP
    std::array<engine::SpriteRenderer*, 4> FenceParts{};            // top and bottom, home then enemy
    PillarDamageEffectController *LeftFenceDamageEffect = nullptr, *RightFenceDamageEffect = nullptr;
    BackgroundSpawner* BGSpawner = nullptr;

private:
    struct Fence {
        int level = 1;
        bool isBroken = false;
    };
    std::span<engine::SpriteRenderer* const, 2> fence(bool isHome) const;  // the half beyond the gate, and the other
    void showFence(bool isHome, bool isAnim);

    std::array<Fence, 2> fences_;  // the enemy's, the home side's
    MINI_MAP homeMap_ = MINI_MAP::HOLLY, enemyMap_ = MINI_MAP::HOLLY;
};

// Leaves out about half of its things, so that no two battles look alike. A group among them always stays.
class BackgroundDecorationRandomController : public VornGameObject {
public:
    void created() override;
};
