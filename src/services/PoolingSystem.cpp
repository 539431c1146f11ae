/*
 * Keeps inactive copies of prefabs by name and lends them out instead of spawning and destroying
 * objects each time. SetUpPooling marks the names that are needed; GeneratePooledItems and
 * UnloadUselessPoolObject then go by these marks, so it has to run first. InstantiateAPS lends a
 * copy and wakes it, and DestroyAPS takes it back. A copy is found again by its object's name, so
 * nobody may rename it while it is out.
 */
#include "services/PoolingSystem.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/ComponentTable.h"

namespace {
engine::SceneObject* awaken(engine::SceneObject* item) {
    if (item)
        item->setActive(true);
    else
        engine::log::info("Warning: Pool is out of objects.\nTry enabling 'Pool Expand' option.");
    return item;
}
}  // namespace

void PoolingSystem::created() {
    VornGameObject::created();
    CreateSingleton(Instance, false, false);
}

PoolingSystem::Kind& PoolingSystem::kind(std::string_view nameID) {
    auto found = kinds_.find(nameID);
    // A name whose prefab came back null is kept too, so it isn't loaded again.
    if (found != kinds_.end()) return found->second;
    Kind& kind = kinds_[std::string(nameID)];
    kind.prefab = engine::load<engine::Template>(engine::join("Prefabs/Pool/", nameID));
    return kind;
}

PoolingSystem::Copy& PoolingSystem::makeCopy(Kind& kind, std::string_view nameID) {
    engine::SceneObject& object = kind.prefab->spawn(&this->object());
    object.setActive(false);
    object.setName(std::string(nameID));
    return kind.copies.emplace_back(Copy{object});
}

void PoolingSystem::SetUpPooling(std::span<const std::string> nameIDs) {
    for (auto& [name, each] : kinds_) each.isNeeded = false;
    for (const std::string& nameID : nameIDs) kind(nameID).isNeeded = true;
}

void PoolingSystem::GeneratePooledItems() {
    for (auto& [name, each] : kinds_)
        if (each.isNeeded && each.prefab)
            while (static_cast<int>(each.copies.size()) < defaultPoolAmount) makeCopy(each, name);
}

void PoolingSystem::UnloadUselessPoolObject() {
    for (auto& [name, each] : kinds_)
        if (!each.isNeeded)
            std::erase_if(each.copies, [](const Copy& copy) {
                if (copy.isFree && copy.object) copy.object->destroy();
                return copy.isFree;
            });
}

// Hands the copy out still inactive, so the caller has to wake it. Null means that the name has no
// prefab, or that no copy is free and the pool may not grow.
engine::SceneObject* PoolingSystem::GetPooledItem(std::string_view nameID) {
    Kind& wanted = kind(nameID);
    if (!wanted.prefab) return nullptr;
    auto copy =
        std::find_if(wanted.copies.begin(), wanted.copies.end(), [](const Copy& c) { return c.isFree && c.object; });
    if (copy == wanted.copies.end() && !poolExpand) return nullptr;
    Copy& taken = copy == wanted.copies.end() ? makeCopy(wanted, nameID) : *copy;
    taken.isFree = false;
    return taken.object.get();
}

engine::SceneObject* PoolingSystem::InstantiateAPS(std::string_view nameID) { return awaken(GetPooledItem(nameID)); }

engine::SceneObject* PoolingSystem::InstantiateAPS(std::string_view nameID, engine::Vec3 position,
                                                   engine::Vec3 rotation, engine::SceneObject* parent) {
    engine::SceneObject* item = GetPooledItem(nameID);
    if (item) {
        // Placed while it is still inactive, so that it wakes up where it belongs. Changing the
        // parent afterwards keeps that place in the world.
        item->setPosition(position);
        item->setEulerAngles(rotation);
        if (parent) item->setParent(parent, engine::Keep::WORLD);
    }
    return awaken(item);
}

const engine::Template* PoolingSystem::GetReferencePrefabPooledItem(std::string_view nameID) {
    return kind(nameID).prefab;
}

void PoolingSystem::DestroyAPS(engine::SceneObject& object) {
    // Objects that don't come from the pool, and all objects when there is no pool, are really
    // destroyed.
    if (!Instance || !Instance->takeBack(object)) object.destroy();
}

bool PoolingSystem::takeBack(engine::SceneObject& object) {
    auto found = kinds_.find(object.name());
    if (found == kinds_.end()) return false;
    for (Copy& copy : found->second.copies) {
        // An object that merely shares its name with a pooled kind matches no copy and ends up at
        // false, so the caller destroys it.
        if (copy.object != &object) continue;
        if (copy.isFree) return true;  // given back twice
        object.setParent(&this->object(), engine::Keep::WORLD);
        object.setPosition({0, 1000, 0});  // out of sight until it has its new place
        object.setActive(false);
        object.retire();
        // The new entry counts as free, like one from makeCopy, so the next GetPooledItem can lend
        // it.
        copy = {object};
        return true;
    }
    return false;
}

COMPONENT(PoolingSystem) { TAKES(defaultPoolAmount, poolExpand); }
