#pragma once

namespace engine {

class World;

// Lays the pictures that are loaded now on a few common pages, the smallest first, as many as they hold, so that a
// scene of many drawings is painted in few calls. For the moment when a scene has loaded all it needs; a later call
// packs anew.
void packSprites(World& world);

}  // namespace engine
