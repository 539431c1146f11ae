#pragma once
// The whole game without a window, walked from scene to scene.
#include "app/Game.h"
#include "app/LoadingController.h"
#include "battle/ai/AIManager.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/session/GameManagerController.h"
#include "profile/PlayerData.h"
#include "support/Player.h"

using namespace engine;

class Road : public testing::Test {
protected:
    template <class Condition>
    testing::AssertionResult comes(Condition condition, float longest = 30) {
        for (double end = world.time() + longest; !condition(); world.step())
            if (world.time() > end) return testing::AssertionFailure() << "in scene " << world.sceneName();
        return testing::AssertionSuccess();
    }
    void begin(std::string_view scene = SCENE_NAME::MENU) {
        startGame(world, scene);
        SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
        profile.IsPassedGamePlayTutorial = profile.IsPassedMenuTutorial = true;
        profile.DailyDateDayBeginTimeData = world.clock().localNow().endOfDay();
    }
    bool isOpen(std::string_view scene) {
        return world.sceneName() == scene && LoadingController::Instance->CanvasGroup_CP->alpha() == 0;
    }
    GameManagerController& battle() { return *GameManagerController::Instance; }
    void destroyTheirCastle() {
        battle()
            .host()
            ->GetKingdom(AIManager::ClientID)
            ->GetMainPillar()
            .IBattleObjectInjure(1'000'000, false, SOLDIER_RACE::NONE, SOLDIER_CLASS::NONE, battle().GetClientID(), 0,
                                 0, 0);
    }

    World world;
    World::Use use{world};
};
