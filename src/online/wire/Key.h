#pragma once
// Keys and secrets of the online service: 32 random bytes as 64 hexadecimal digits. Whoever has a device's key is its
// player, so it stands in no address and no log, and in files only their owner can read.
#include <string>
#include <string_view>

namespace online {

std::string newKey();
bool isKey(std::string_view text);

}  // namespace online
