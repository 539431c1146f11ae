#pragma once
#include "engine/scene/World.h"

// Tells the page's script when the game can be played, and when the first battle can.
void addMarks(engine::World& world);
