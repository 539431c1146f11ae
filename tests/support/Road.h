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
using player::comes;

inline bool isOpen(std::string_view scene) {
    return World::current().sceneName() == scene && LoadingController::Instance->CanvasGroup_CP->alpha() == 0;
}

// A blow that brings it down at once, as if one of the other side's units had struck.
inline void destroy(const std::string& ownerID, ServerPillar& (ServerKingdom::*building)() const) {
    GameManagerController& battle = *GameManagerController::Instance;
    const std::string home = battle.GetClientID();
    (battle.host()->GetKingdom(ownerID)->*building)().IBattleObjectInjure(
        {.Power = 100'000, .Attacker = {ownerID == home ? AIManager::ClientID : home, 0, 0}});
}
inline void destroyTheirWall() { destroy(AIManager::ClientID, &ServerKingdom::GetWallPillar); }
inline void destroyTheirCastle() { destroy(AIManager::ClientID, &ServerKingdom::GetMainPillar); }
inline void destroyOwnCastle() {
    destroy(GameManagerController::Instance->GetClientID(), &ServerKingdom::GetMainPillar);
}

class Road : public testing::Test {
protected:
    void begin(std::string_view scene = SCENE_NAME::MENU) {
        startGame(world, scene);
        SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
        profile.IsPassedGamePlayTutorial = profile.IsPassedMenuTutorial = true;
        profile.DailyDateDayBeginTimeData = world.clock().localNow().endOfDay();
    }
    GameManagerController& battle() { return *GameManagerController::Instance; }

    World world;
    World::Use use{world};
};
