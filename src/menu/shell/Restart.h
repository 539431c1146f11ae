#pragma once
// The game from its first picture on, for when the player's files have been replaced or he is somebody else.
#include "battle/session/NetworkManager.h"
#include "names/GameSettings.h"
#include "services/ISceneLoader.h"

inline void restartGame() {
    if (NetworkManager* network = NetworkManager::Instance) network->DestroyGameObject();
    ISceneLoader::open(SCENE_NAME::SPLASH);
}
