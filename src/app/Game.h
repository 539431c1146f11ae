#pragma once
// The road from a new world to a game that can be played.
#include <string_view>

#include "engine/scene/World.h"
#include "names/GameSettings.h"

// The objects that outlive every scene, with the player's profile; then the first scene.
void startGame(engine::World& world, std::string_view scene = SCENE_NAME::MENU);
