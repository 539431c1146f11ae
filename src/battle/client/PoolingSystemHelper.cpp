#include "battle/client/PoolingSystemHelper.h"

#include "battle/client/ClientSoldier.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "foundation/PoolingSystem.h"
#include "foundation/UnitClass.h"

using P = POOLING_NAME;

namespace {

// What a class needs besides its unit.
struct Needs {
    SOLDIER_CLASS soldierClass;
    std::vector<std::string_view> sided, plain;
    SOLDIER_CLASS minion = SOLDIER_CLASS::NONE;
};

const std::vector<Needs>& allNeeds() {
    using enum SOLDIER_CLASS;
    static const std::vector<Needs> all = {
        {BOW_MAN, {}, {P::BOWMAN_ARROW}},
        {PRIEST, {}, {P::PRIEST_ATTACK_EFFECT}},
        {BALLOON, {}, {P::BALLOON_EXPLOSION, P::BALLOON_BOOM, P::BALLOON_BOOM_EXPLOSION}},
        {HUNTRESS, {P::HUNTRESS_ARROW}, {}},
        {CENTAURUS, {P::CENTAURUS_WINDCUTTER}, {}},
        {TREANT, {}, {}, TREANT_MINION},
        {DRUID, {P::DRUID_ROPE}, {P::DRUID_MAGIC}},
        {ANGEL, {P::ANGEL_ATTACK_EFFECT}, {}},
        {SPEARMAN, {}, {P::SPEARMAN_AXE_THROWER_WINDCUTTER}},
        {SHAMAN, {}, {P::SHAMAN_MAGIC, P::SHAMAN_ATTACK_DOWN}},
        {HORDE, {}, {P::HORDE_HARPOON}},
        {WINGS_RIDER, {}, {P::WINGS_RIDER_HARPOON}},
        {FLETCHER, {}, {P::FLETCHER_ARROW, P::FLETCHER_FLAME_ON_ARROW, P::FLETCHER_ARROW_FLAME}},
        {NECROMANCER, {P::NECROMANCER_SIGIL}, {}, NECROMANCER_MINION},
        {DRAGON, {}, {P::DRAGON_BREATH_EXPLOSION, P::DRAGON_BREATH_AIR_EXPLOSION, P::DRAGON_BULLET_EFFECT}},
        {BOMB_BAT, {}, {P::BOMB_BAT_DEATH_EXPLOSION, P::BOMB_SLOW_EFFECT}},
        {BOMB_SHIP, {}, {P::BOMB_SHIP_LASER_EXPLOSION, P::BOMB_SLOW_EFFECT}, BOMB_SHIP_MINION},
        {BOMB_SHIP_MINION, {}, {P::BOMB_BAT_DEATH_EXPLOSION, P::BOMB_SLOW_EFFECT}},
    };
    return all;
}

}  // namespace

std::string PoolingSystemHelper::GetPoolingString(std::string_view name, bool isHome) {
    return engine::join(name, isHome ? "_BLUE" : "_RED");
}

std::vector<std::string> PoolingSystemHelper::GetPrefabNameForUnit(SOLDIER_CLASS soldierClass, bool isHome) {
    const std::string_view unit = unitClass(soldierClass).Prefab;
    if (unit.empty()) return {};
    std::vector<std::string> names{GetPoolingString(unit, isHome)};
    for (const Needs& needs : allNeeds()) {
        if (needs.soldierClass != soldierClass) continue;
        names.insert(names.end(), needs.plain.begin(), needs.plain.end());
        for (std::string_view name : needs.sided) names.push_back(GetPoolingString(name, isHome));
        if (needs.minion != SOLDIER_CLASS::NONE)
            names.push_back(GetPoolingString(unitClass(needs.minion).Prefab, isHome));
    }
    return names;
}

void PoolingSystemHelper::SetUpPoolingSystem(std::span<const SOLDIER_CLASS> home,
                                             std::span<const SOLDIER_CLASS> enemy) {
    // Talents give debuffs that no card of the two decks needs to have.
    std::vector<std::string> names{std::string(P::BOWMAN_ARROW), std::string(P::CANNON_BALL),
                                   std::string(P::BOMB_SLOW_EFFECT), std::string(P::SHAMAN_ATTACK_DOWN)};
    for (bool isHome : {true, false}) {
        names.push_back(GetPoolingString(P::DRUID_ROPE, isHome));
        for (SOLDIER_CLASS soldierClass : isHome ? home : enemy)
            for (std::string& name : GetPrefabNameForUnit(soldierClass, isHome)) names.push_back(std::move(name));
    }
    if (PoolingSystem::Instance) PoolingSystem::Instance->GeneratePooledItems(names);
}

engine::SceneObject* PoolingSystemHelper::GetGameObjectFromPool(std::string_view nameID) {
    engine::SceneObject* object = PoolingSystem::Instance ? PoolingSystem::Instance->GetPooledItem(nameID) : nullptr;
    if (object)
        object->setActive(true);
    else
        engine::log::error("<>----Pooling Error Get Game Object: ", nameID);
    return object;
}

ClientSoldier* PoolingSystemHelper::GetSoldierObjectFromPool(SOLDIER_CLASS soldierClass, bool isHome) {
    engine::SceneObject* object = GetGameObjectFromPool(GetPoolingString(unitClass(soldierClass).Prefab, isHome));
    return object ? object->component<ClientSoldier>() : nullptr;
}

void PoolingSystemHelper::ReturnToPool(engine::SceneObject& object) { PoolingSystem::DestroyAPS(object); }
