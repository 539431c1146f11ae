#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace platform {

// Pixels as r, g, b, a from the lowest byte, first row on top. False when the file cannot be written.
bool writePng(const std::string& path, const std::vector<std::uint32_t>& pixels, int width, int height);

}  // namespace platform
