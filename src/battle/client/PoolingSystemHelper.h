#pragma once
// The battle's front to the object pool: which objects a unit class needs there, and how they are called.
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "names/CharacterSoldierKind.h"

class ClientSoldier;

// What the pool's kinds are called. Some come in the colours of both sides, see GetPoolingString.
struct POOLING_NAME {
    using Text = std::string_view;

    // The units: SWORDMAN is "Swordman".
#define UNIT(class, race, table, row, design, talent, name, description, prefab, ...) \
    static constexpr Text class = #prefab;
#include "names/UnitClasses.def"
    static constexpr Text BOWMAN = BOW_MAN;

    static constexpr Text CANNON_BALL = "CannonBall", BALLOON_EXPLOSION = "balloon_explosion",
                          DRUID_ROPE = "DruidMagicRope", BOMB_BAT_DEATH_EXPLOSION = "BombShipEMPExplosion",
                          BOMB_SHIP_DEATH_EXPLOSION = BOMB_BAT_DEATH_EXPLOSION, BLOW = "BlowSparks",
                          SWING = "BlowSwing", THRUST = "BlowThrust";  // of every close fighter

    // What units shoot; their rows in UnitClasses.def ask for it.
    static constexpr Text BOWMAN_ARROW = "Arrow", PRIEST_ATTACK_EFFECT = "PriestAttackEff", BALLOON_BOOM = "Bomb",
                          HUNTRESS_ARROW = "HuntressArrow", DRUID_MAGIC = "DruidMagic",
                          ANGEL_ATTACK_EFFECT = "AngelAttackEff",
                          SPEARMAN_AXE_THROWER_WINDCUTTER = "ThrowerAxeWithIllusion", SHAMAN_MAGIC = "ShamanAttackEff",
                          HORDE_HARPOON = "HarpoonSmall", WINGS_RIDER_HARPOON = HORDE_HARPOON,
                          FLETCHER_ARROW = "FletcherArrow", DRAGON_BULLET_EFFECT = "DragonFireBullet",
                          BOMB_SHIP_LASER_EXPLOSION = "BombShipEMPExplosion";

    // Unread: shown by the shot or the unit itself, without the pool.
    static constexpr Text SOLDIER_HEALTH = "HealthSoldierBar", BALLOON_BOOM_EXPLOSION = "castle_shot_explosion",
                          CENTAURUS_WINDCUTTER = "WinCutterSlash", SHAMAN_ATTACK_DOWN = "AttackDownBuffAvatar",
                          FLETCHER_ARROW_FLAME = "FletcherFireArrow", FLETCHER_FLAME_ON_ARROW = "FletcherFlameOnBow",
                          NECROMANCER_SIGIL = "NecomancerSummonEff", DRAGON_BREATH_EXPLOSION = BALLOON_BOOM_EXPLOSION,
                          DRAGON_BREATH_AIR_EXPLOSION = "DragonFireBulletExplosion",
                          BOMB_SLOW_EFFECT = "BombSlowEffect";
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
