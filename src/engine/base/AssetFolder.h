#pragma once
#include "engine/base/Files.h"

namespace engine {

// The folder that holds the game's text assets, and the one with what the build baked from them. Both are found by
// walking up from the program, so they work from a build tree, from an installed copy and whatever the working folder.
const files::Path& assetFolder();
const files::Path& bakedFolder();
// Whether baked files may still be on their way into it: who misses one asks again later.
bool& bakedFilesCome();

}  // namespace engine
