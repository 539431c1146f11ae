#pragma once
// The battle's front to the object pool: which objects a unit class needs there, and how they are called.
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/SceneObject.h"
#include "foundation/CharacterSoldierKind.h"

class ClientSoldier;

// What no row of UnitClasses.def names: it knows the units and what they shoot.
struct POOLING_NAME {
    static constexpr std::string_view CANNON_BALL = "CannonBall", BALLOON_EXPLOSION = "balloon_explosion",
                                      BOMB_BAT_DEATH_EXPLOSION = "BombShipEMPExplosion";
    static constexpr std::string_view DRUID_ROPE = "DruidMagicRope";  // in the colours of both sides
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
