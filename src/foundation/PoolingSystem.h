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

#include "engine/Template.h"
#include "foundation/VornGameObject.h"

class PoolingSystem : public VornGameObject {
public:
    static inline engine::Singleton<PoolingSystem> Instance;
    static constexpr int kCopies = 10;  // of each kind at the start; more are made when they run out

    void created() override;

    // Before the battle: makes the copies of all kinds that it will need.
    void GeneratePooledItems(std::span<const std::string> nameIDs);

    // An inactive copy that nobody else has until it is given back; null when there is no such kind.
    engine::SceneObject* GetPooledItem(std::string_view nameID);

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
    };
    Kind& kind(std::string_view nameID);
    Copy& makeCopy(Kind& kind, std::string_view nameID);
    bool takeBack(engine::SceneObject& object);

    std::map<std::string, Kind, std::less<>> kinds_;
};
