#pragma once
#include <initializer_list>
#include <string_view>

namespace engine {

class World;

// Lays the pictures of these folders that are loaded now on a few common pages, the smallest first, as many as they
// hold, so that a scene of many drawings is painted in few calls. For the moment when a scene has loaded all it needs;
// a later call packs anew.
void packSprites(World& world, std::initializer_list<std::string_view> folders);
// Every picture is back on the page of its own set, as for the next scene.
void unpackSprites(World& world);

}  // namespace engine
