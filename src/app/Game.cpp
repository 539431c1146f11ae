#include "app/Game.h"

#include "battle/units/UnitFactory.h"
#include "design/AchievementManagerController.h"
#include "design/LocalizationManager.h"
#include "design/PlayerData.h"
#include "engine/Template.h"
#include "foundation/AudioController.h"
#include "foundation/GameSettings.h"

void startGame(engine::World& world) {
    installUnits();
    engine::useSceneFiles(world);
    engine::SceneObject& services = world.create("Services");
    services.keep();
    auto& player = services.add<PlayerData>();
    services.add<AudioController>();
    services.add<AchievementManagerController>();
    services.add<LocalizationManager>();
    player.LoadPlayerData();
    player.InitializePlayerDeckData();

    GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
    world.loadScene(std::string(SCENE_NAME::GAMEPLAY));
}
