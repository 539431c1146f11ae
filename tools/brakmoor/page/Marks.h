#pragma once
#include "engine/scene/World.h"

// Tells the page's script when the game can be played, and when the first battle can; and the game when all its files are
// there.
void addMarks(engine::World& world);
