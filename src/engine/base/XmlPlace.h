#pragma once
#include <algorithm>
#include <string>
#include <string_view>

#include "engine/base/Text.h"

namespace engine {

// "menu.xml:12" for an offset into the text of a file.
inline std::string xmlPlace(std::string_view file, std::string_view text, std::ptrdiff_t offset) {
    auto end = text.begin() + std::clamp<std::ptrdiff_t>(offset, 0, static_cast<std::ptrdiff_t>(text.size()));
    return join(file, ":", 1 + std::count(text.begin(), end, '\n'));
}

}  // namespace engine
