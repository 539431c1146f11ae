/*
 * Turns unit classes into the names of pooled objects, and fetches and returns those objects.
 * SetUpPoolingSystem comes first: it gathers the names for both decks and has the pool generate
 * the items. Later requests must spell a name in just the same way, which is why the side's suffix
 * comes from GetPoolingString alone.
 */
#include "battle/client/PoolingSystemHelper.h"

#include "battle/client/ClientSoldier.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "names/AssetNames.h"
#include "names/UnitClass.h"
#include "services/PoolingSystem.h"

std::string PoolingSystemHelper::GetPoolingString(std::string_view name, bool isHome) {
    return engine::join(name, isHome ? "_BLUE" : "_RED");
}

std::vector<std::string> PoolingSystemHelper::GetPrefabNameForUnit(SOLDIER_CLASS soldierClass, bool isHome) {
    const UnitClass& unit = unitClass(soldierClass);
    std::vector<std::string> names;
    // Leaves out empty names, so a class without a shot or an effect adds nothing for it. A sided
    // name gets the colour of this side, any other is shared by both.
    auto add = [&](std::string_view name, bool isSided) {
        if (!name.empty()) names.push_back(isSided ? GetPoolingString(name, isHome) : std::string(name));
    };
    add(unit.Prefab, true);
    add(unit.Shot.Name, unit.Shot.IsSided);
    add(unit.Effect, unit.IsEffectSided);
    // Goes one step only: the minion's own shot and effect are not added.
    add(unitClass(unit.Minion).Prefab, true);
    return names;
}

// Names may occur more than once, for example when both decks hold a class whose shot is not
// sided; the list goes to the pool as it is.
void PoolingSystemHelper::SetUpPoolingSystem(std::span<const SOLDIER_CLASS> home,
                                             std::span<const SOLDIER_CLASS> enemy) {
    // Talents give debuffs that no card of the two decks needs to have.
    std::vector<std::string> names{std::string(unitClass(SOLDIER_CLASS::BOW_MAN).Shot.Name),
                                   std::string(POOLING_NAME::CANNON_BALL),
                                   std::string(POOLING_NAME::BLOW),
                                   std::string(POOLING_NAME::SWING),
                                   std::string(POOLING_NAME::THRUST),
                                   std::string(BUFF_EFFECT_PREFAB_NAME::SLOW_DOWN_DEBUFF_NAME),
                                   std::string(BUFF_EFFECT_PREFAB_NAME::ATTACK_DOWN_DEBUFF_NAME)};
    for (bool isHome : {true, false}) {
        names.push_back(GetPoolingString(POOLING_NAME::DRUID_ROPE, isHome));
        for (SOLDIER_CLASS soldierClass : isHome ? home : enemy)
            for (std::string& name : GetPrefabNameForUnit(soldierClass, isHome)) names.push_back(std::move(name));
    }
    PoolingSystem* pool = PoolingSystem::Instance;
    // Without a pool nothing is made ready and nothing is logged here; the later requests log it.
    if (!pool) return;
    pool->SetUpPooling(names);
    pool->GeneratePooledItems();
    pool->UnloadUselessPoolObject();
}

engine::SceneObject* PoolingSystemHelper::GetGameObjectFromPool(std::string_view nameID) {
    // A missing pool and a pool that gives no object end alike, in null and a line in the log.
    engine::SceneObject* object = PoolingSystem::Instance ? PoolingSystem::Instance->GetPooledItem(nameID) : nullptr;
    if (object)
        object->setActive(true);
    else
        engine::log::error("<>----Pooling Error Get Game Object: ", nameID);
    return object;
}

ClientSoldier* PoolingSystemHelper::GetSoldierObjectFromPool(SOLDIER_CLASS soldierClass, bool isHome) {
    // Builds the same name that GetPrefabNameForUnit puts first, such as "Giant_RED", so the two
    // must change together.
    engine::SceneObject* object = GetGameObjectFromPool(GetPoolingString(unitClass(soldierClass).Prefab, isHome));
    return object ? object->component<ClientSoldier>() : nullptr;
}

void PoolingSystemHelper::ReturnToPool(engine::SceneObject& object) { PoolingSystem::DestroyAPS(object); }
