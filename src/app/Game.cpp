#include "app/Game.h"

#include "engine/scene/Resources.h"
#include "engine/templates/Template.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/IdentityProvider.h"
#include "profile/AchievementManagerController.h"
#include "profile/Decks.h"
#include "profile/GameDesignScriptableObject.h"
#include "profile/IAPManagerController.h"
#include "profile/LocalizationManager.h"
#include "profile/PlayerData.h"
#include "services/AudioController.h"
#include "services/ChangingSettings.h"
#include "services/ParticleOptimizeHelperController.h"
#include "services/SetScreenSizeController.h"

void startGame(engine::World& world, std::string_view scene) {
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
    services.add<IAPManagerController>();
    if (scene != SCENE_NAME::SPLASH) {  // which does it itself, at every start anew
        player.LoadPlayerData();
        player.InitializePlayerDeckData();
    }
    services.add<FacebookManagerController>();
    services.add<GoogleplayGameServiceController>();
    services.add<FirebaseModuleManagerController>();

    GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
    if (scene == SCENE_NAME::TUT_GAMEPLAY) chooseTutorialBattle();
    for (const char* overlay : {"Prefabs/GUI/Loading", "Prefabs/GUI/SaveNotice"})
        if (const auto prefab = engine::load<engine::Template>(overlay)) prefab->spawn();
    world.loadScene(std::string(scene));
}
