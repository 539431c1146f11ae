#pragma once
#include <string>

#include "engine/base/Files.h"

// Names how they are made; other settings, other name.
inline constexpr const char* kWebPForm = "webp-85";

// The picture of a baked sprite set as a browser reads it. Throws when the set is broken.
std::string webPOf(const engine::files::Path& sprites);
