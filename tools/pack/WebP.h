#pragma once
#include <string>

#include "engine/base/Files.h"

// The picture of a baked sprite set as a browser reads it. Throws when the set is broken.
std::string webPOf(const engine::files::Path& sprites);
