#pragma once
#include <initializer_list>
#include <span>
#include <string_view>

namespace engine {

struct Sprite;
class World;

// Lays the pictures of these folders that are loaded now, and some more, on a few common pages, the smallest first, as
// many as they hold, so that a scene of many drawings is painted in few calls. For the moment when a scene has loaded
// all it needs; a later call packs anew.
void packSprites(World& world, std::initializer_list<std::string_view> folders,
                 std::span<const Sprite* const> more = {});
// Every picture is back on the page of its own set, as for the next scene.
void unpackSprites(World& world);

}  // namespace engine
