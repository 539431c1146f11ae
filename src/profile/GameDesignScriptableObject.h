#pragma once
// Which design tables the running scene uses, by their list types, such as DesignRows::SwordmanItemList. Every query of
// DesignHelper brings its tables here; a change of scene drops them all.
//
// What was read stays in memory, so that no table is read from its file twice.
#include <bitset>
#include <exception>

#include "design/tables/DesignTable.h"
#include "engine/scene/World.h"
#include "services/VornGameObject.h"

// The tables that the scene has asked for, by their numbers.
inline engine::WorldValue<std::bitset<DesignRows::kTables>> designTablesInUse;

class GameDesignScriptableObject : public VornGameObject {
public:
    static inline engine::Singleton<GameDesignScriptableObject> Instance;
    void created() override;

    // The table, loaded when need be; null when it is missing or broken.
    template <class List>
    const List* GetAndLoadDesignScriptableObject() const {
        return LoadDesignScriptableObject<List>() ? GetDesignScriptableObject<List>() : nullptr;
    }
    // Only if this scene has asked for it before.
    template <class List>
    const List* GetDesignScriptableObject() const {
        return designTablesInUse->test(numberOf<List>()) ? &designTable<RowOf<List>>() : nullptr;
    }
    template <class List>
    bool LoadDesignScriptableObject() const {
        try {
            designTable<RowOf<List>>();
            return true;
        } catch (const std::exception&) {  // has said so in the log
            return false;
        }
    }
    template <class List>
    void UnloadDesignScriptableObject() const {
        designTablesInUse->reset(numberOf<List>());
    }
    void UnloadAllDesignScriptableObject() const { designTablesInUse->reset(); }

private:
    template <class List>
    using RowOf = typename decltype(List::itemList)::value_type;
    template <class List>
    static constexpr std::size_t numberOf() {
        return RowOf<List>::kNumber;
    }
};

// The side of the loading screen, which calls it at every change of scene.
class GameDesignDataController : public VornGameObject {
public:
    static inline engine::Singleton<GameDesignDataController> Instance;
    void created() override;
    void UnloadAllDesignScriptableObject() const;
};
