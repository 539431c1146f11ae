#pragma once
// What buildings look like at each level of their kingdom, in the land that its player fights from. The paths lead to
// the drawings by the maker "building" of assets/index.xml.
#include <string>

#include "engine/pictures/Particles.h"
#include "engine/pictures/Skeleton.h"
#include "engine/pictures/SpriteRenderer.h"
#include "names/Enumerations.h"

namespace LevelUpLooks {

std::string GetCastlePath(bool isHome, int level, MINI_MAP map);
std::string GetWallPath(bool isHome, int level, MINI_MAP map);  // of both columns
std::string GetCannonPath(int level);                           // the same for all sides and lands
std::string GetQueenPath(bool isHome, MINI_MAP map);
std::string GetFenceSpriteName(bool isHome, bool isTop, int level, MINI_MAP map);

// Gives a building its new look. With isAnim the old one fades out, and the new one rises. It goes on with whatever it
// does, and keeps its old look when there is none at that path.
void change(engine::Skeleton& figure, const std::string& path, bool isAnim);
void change(engine::SpriteRenderer& fence, const engine::Sprite* sprite, bool isAnim);

// Has the pictures of a kingdom's level ready before it rises; asked for one part in a frame, so that none is late.
constexpr int kParts = 5;
void prepare(bool isHome, int level, MINI_MAP map, int part);

// A picture of the drawing ("scenery/things") as it looks in that land; null when there is none.
const engine::Sprite* inLand(std::string_view drawing, std::string_view name, MINI_MAP map);

// A side's wall beyond the gate (isTop) or before it; null when there is no such picture.
const engine::Sprite* fence(bool isHome, bool isTop, bool isBroken, int level, MINI_MAP map);

// The pieces that fly when a building breaks are of its side's colour.
void dressDebris(engine::SceneObject& effect, bool isHome);

}  // namespace LevelUpLooks
