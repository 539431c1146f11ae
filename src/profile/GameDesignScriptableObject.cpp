#include "profile/GameDesignScriptableObject.h"

#include "engine/scene/ComponentTable.h"

static const bool kHearsOfTables = [] {
    onDesignTableUsed = [](std::size_t number) {
        if (engine::World::hasCurrent()) designTablesInUse->set(number);
    };
    return true;
}();

void GameDesignScriptableObject::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
}

void GameDesignDataController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
}

void GameDesignDataController::UnloadAllDesignScriptableObject() const {
    if (GameDesignScriptableObject::Instance) GameDesignScriptableObject::Instance->UnloadAllDesignScriptableObject();
}

COMPONENT(GameDesignScriptableObject) {}
COMPONENT(GameDesignDataController) {}
