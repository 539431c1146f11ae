#include "online/wire/Key.h"

#include <algorithm>
#include <random>

namespace online {

std::string newKey() {
    std::random_device source;
    std::string key(64, '0');
    for (std::size_t i = 0; i < key.size(); i += 8) {
        auto bits = source();
        for (std::size_t digit = 0; digit < 8; ++digit, bits >>= 4) key[i + digit] = "0123456789abcdef"[bits & 15];
    }
    return key;
}

bool isKey(std::string_view text) {
    return text.size() == 64 &&
           std::ranges::all_of(text, [](char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f'); });
}

}  // namespace online
