#pragma once
// What buildings look like at each level of their kingdom. All levels of a building share its bones; the looks are
// found by composed paths (see "building" in assets/index.xml).
#include <string>

#include "engine/Skeleton.h"
#include "engine/SpriteRenderer.h"
#include "foundation/Enumerations.h"
#include "foundation/VornGameObject.h"

namespace LevelUpLooks {
std::string GetCastlePath(bool isHome, int level, MINI_MAP map);
std::string GetWallPath(bool isHome, int level, MINI_MAP map);
std::string GetCannonPath(int level);
std::string GetFenceSpriteName(bool isHome, bool isTop, int level, MINI_MAP map);
}  // namespace LevelUpLooks

// Gives a figure another look, then lets it stand. With isAnim it fades out before and in after. A look that is missing
// is logged, and the figure keeps its old one.
engine::Routine changeLook(engine::Ref<engine::Skeleton> figure, std::string path, std::string standAnimation,
                           bool isAnim);
