#pragma once
// The battle's front to the object pool: which objects a unit class needs there, and how they are called.
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/SceneObject.h"
#include "foundation/CharacterSoldierKind.h"

class ClientSoldier;

// Shots and effects. Units are called like their template (UnitClasses.def) and always have a colour.
struct POOLING_NAME {
    using Name = std::string_view;
    // In the colours of both sides: see GetPoolingString.
    static constexpr Name HUNTRESS_ARROW = "HuntressArrow", CENTAURUS_WINDCUTTER = "WinCutterSlash",
                          DRUID_ROPE = "DruidMagicRope", ANGEL_ATTACK_EFFECT = "AngelAttackEff",
                          NECROMANCER_SIGIL = "NecomancerSummonEff";

    static constexpr Name BOWMAN_ARROW = "Arrow", CANNON_BALL = "CannonBall", BALLOON_BOOM = "Bomb",
                          DRUID_MAGIC = "DruidMagic", PRIEST_ATTACK_EFFECT = "PriestAttackEff",
                          SHAMAN_MAGIC = "ShamanAttackEff", SPEARMAN_AXE_THROWER_WINDCUTTER = "ThrowerAxeWithIllusion",
                          FLETCHER_ARROW = "FletcherArrow", FLETCHER_ARROW_FLAME = "FletcherFireArrow",
                          FLETCHER_FLAME_ON_ARROW = "FletcherFlameOnBow", DRAGON_BULLET_EFFECT = "DragonFireBullet",
                          HORDE_HARPOON = "HarpoonSmall", WINGS_RIDER_HARPOON = "HarpoonSmall";

    static constexpr Name BALLOON_EXPLOSION = "balloon_explosion", BALLOON_BOOM_EXPLOSION = "castle_shot_explosion",
                          DRAGON_BREATH_EXPLOSION = "castle_shot_explosion",
                          DRAGON_BREATH_AIR_EXPLOSION = "DragonFireBulletExplosion",
                          BOMB_SHIP_LASER_EXPLOSION = "BombShipEMPExplosion",
                          BOMB_SHIP_DEATH_EXPLOSION = "BombShipEMPExplosion",
                          BOMB_BAT_DEATH_EXPLOSION = "BombShipEMPExplosion";

    static constexpr Name BOMB_SLOW_EFFECT = "BombSlowEffect", SHAMAN_ATTACK_DOWN = "AttackDownBuffAvatar";
};

namespace PoolingSystemHelper {

// What a class needs in the pool, its unit first; nothing for what is no unit. A summoner needs its minions too.
std::vector<std::string> GetPrefabNameForUnit(SOLDIER_CLASS soldierClass, bool isHome);
// "Giant_BLUE" at home, "Giant_RED" for the other side.
std::string GetPoolingString(std::string_view name, bool isHome);

// Once a battle, when both sides have joined: makes ready what their classes need, and what any battle does.
void SetUpPoolingSystem(std::span<const SOLDIER_CLASS> home, std::span<const SOLDIER_CLASS> enemy);

// Active and nobody else's until it is given back; null and a line in the log when the pool has no such kind.
engine::SceneObject* GetGameObjectFromPool(std::string_view nameID);
ClientSoldier* GetSoldierObjectFromPool(SOLDIER_CLASS soldierClass, bool isHome);
void ReturnToPool(engine::SceneObject& object);

}  // namespace PoolingSystemHelper
