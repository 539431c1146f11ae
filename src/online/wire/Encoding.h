#pragma once
// How addresses and tokens write bytes as text.
#include <optional>
#include <string>
#include <string_view>

namespace online {

std::string base64(std::string_view bytes);
std::string base64Url(std::string_view bytes);  // without padding
std::optional<std::string> fromBase64Url(std::string_view text);
std::string forAddress(std::string_view text);  // "a b" is "a%20b"
std::string fromAddress(std::string_view text);

}  // namespace online
