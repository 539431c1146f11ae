#pragma once
// What a player does with his kingdom.
#include <string_view>

#include "engine/base/Random.h"
#include "profile/PlayerData.h"

// One of all that he may do in the menu; its name, or nothing where he can't.
std::string_view doSomething(PlayerData& player, engine::Random& dice);

void beginBattle(PlayerData& player);
void endBattle(PlayerData& player, engine::Random& dice);
