#pragma once
#include "engine/scene/World.h"

// Lets a script beside the game see what a player sees: window.game.see("BattleButton") tells where that control stands
// on the page, from 0 to 1, what is written on it, and whether a touch there reaches it; null when it is not there.
void letScriptsSee(engine::World& world);
