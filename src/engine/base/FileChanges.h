#pragma once
#include "engine/base/Files.h"

namespace engine::files {

// Where set, told of every file that is written or renamed here and of every file and folder that is removed: for a
// platform whose files stay in memory. No thread but the game's may write then.
inline void (*onChange)(const Path& path) = nullptr;

}  // namespace engine::files
