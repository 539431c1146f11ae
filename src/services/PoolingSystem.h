#pragma once
// Ready-made copies of units, projectiles and short effects, so that a battle creates and destroys nothing while it
// runs. The pool belongs to the battle scene.
//
// A kind is called by a name such as "Swordman_BLUE" or "Arrow"; its template is Prefabs/Pool/<name>. A copy is created
// once and used many times: whoever takes it sets it up anew. References to it and its routines, tweens and waiting
// notices end when it is given back.
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/templates/Template.h"
#include "services/VornGameObject.h"

class PoolingSystem : public VornGameObject {
public:
    static inline engine::Singleton<PoolingSystem> Instance;
    int defaultPoolAmount = 10;  // copies of each kind at the start
    bool poolExpand = true;      // makes one more when they run out

    void created() override;

    // Before the battle, in this order: says which kinds it will need, makes their copies, and drops the free
    // ones of all others. A kind that was not foreseen is still made when it is asked for.
    void SetUpPooling(std::span<const std::string> nameIDs);
    void GeneratePooledItems();
    void UnloadUselessPoolObject();

    // An inactive copy that nobody else has until it is given back; null when there is no such kind.
    engine::SceneObject* GetPooledItem(std::string_view nameID);
    // The same, active at once; a place and a turn in degrees are the world's.
    engine::SceneObject* InstantiateAPS(std::string_view nameID);
    engine::SceneObject* InstantiateAPS(std::string_view nameID, engine::Vec3 position, engine::Vec3 rotation,
                                        engine::SceneObject* parent = nullptr);

    // The kind's template, for reading its values; null when there is none.
    const engine::Template* GetReferencePrefabPooledItem(std::string_view nameID);

    // Gives a copy back. An object that is of no pool is destroyed, so callers need not know where it came from.
    static void DestroyAPS(engine::SceneObject& object);

private:
    struct Copy {
        engine::Ref<engine::SceneObject> object;
        bool isFree = true;
    };
    struct Kind {
        const engine::Template* prefab = nullptr;
        std::vector<Copy> copies;
        bool isNeeded = false;
    };
    Kind& kind(std::string_view nameID);
    Copy& makeCopy(Kind& kind, std::string_view nameID);
    bool takeBack(engine::SceneObject& object);

    std::map<std::string, Kind, std::less<>> kinds_;
};

namespace PoolingSystemExtensions {
inline void DestroyAPS(engine::SceneObject& object) { PoolingSystem::DestroyAPS(object); }
}  // namespace PoolingSystemExtensions
