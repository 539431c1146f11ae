#include "app/Game.h"

#include "battle/units/UnitFactory.h"
#include "design/AchievementManagerController.h"
#include "design/GameDesignScriptableObject.h"
#include "design/LocalizationManager.h"
#include "design/PlayerData.h"
#include "engine/Resources.h"
#include "engine/Template.h"
#include "foundation/AudioController.h"
#include "foundation/ParticleOptimizeHelperController.h"
#include "foundation/SetScreenSizeController.h"

void startGame(engine::World& world, std::string_view scene) {
    installUnits();
    engine::useSceneFiles(world);
    engine::SceneObject& services = world.create("Services");
    services.keep();
    auto& player = services.add<PlayerData>();
    services.add<GameDesignScriptableObject>();
    services.add<GameDesignDataController>();
    services.add<ParticleOptimizeHelperController>();
    services.add<SetScreenSizeController>();
    services.add<AudioController>();
    services.add<AchievementManagerController>();
    services.add<LocalizationManager>();
    player.LoadPlayerData();
    player.InitializePlayerDeckData();

    GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
    if (const auto* loading = engine::load<engine::Template>("Prefabs/GUI/Loading")) loading->spawn();
    world.loadScene(std::string(scene));
}
