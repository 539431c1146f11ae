/*
 * Turns text into flags, numbers, vectors and colours; the result says whether the text could be
 * read. A flag, number or colour that fails leaves its value untouched, but a vector may already
 * hold the numbers before the bad one. Paths of missing assets gather in a list for each thread
 * until they are taken.
 */
#include "engine/scene/ReadValue.h"

#include <charconv>
#include <utility>

namespace engine {

namespace {
// Between `least` and `most` numbers with blanks between; the others keep their value.
bool readNumbers(std::string_view text, int least, std::initializer_list<float*> numbers) {
    int count = 0;
    for (const std::string& part : split(text, ' ')) {
        // Several blanks in a row give empty parts, which don't count.
        if (part.empty()) continue;
        // One number too many fails as well: "1 2 3" for a Vec2 sets x and y, then returns false.
        if (count == static_cast<int>(numbers.size()) || !readValue(part, **(numbers.begin() + count))) return false;
        ++count;
    }
    return count >= least;
}

std::vector<std::string>& missing() {
    thread_local std::vector<std::string> paths;
    return paths;
}
}  // namespace

bool readValue(std::string_view text, bool& value) {
    auto flag = parseBool(text);
    // The comma makes the result true also when the flag read is false.
    return flag && (value = *flag, true);
}

bool readValue(std::string_view text, float& value) {
    auto number = parseFloat(text);
    return number && (value = *number, true);
}

bool readValue(std::string_view text, Vec2& value) { return readNumbers(text, 2, {&value.x, &value.y}); }
// Two numbers are enough: "1 2" leaves z as it was.
bool readValue(std::string_view text, Vec3& value) { return readNumbers(text, 2, {&value.x, &value.y, &value.z}); }

bool readValue(std::string_view text, Color& value) {
    if (text.empty() || text[0] != '#' || (text.size() != 7 && text.size() != 9)) return false;
    std::uint32_t hex = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), hex, 16);
    // Reading stops at the first character that isn't a hex digit, so all must have been used.
    if (error != std::errc() || end != text.data() + text.size()) return false;
    bool withAlpha = text.size() == 9;
    // "#FF000080" gives the colour FF0000 and an alpha of 128 / 255.
    value = Color::rgb(withAlpha ? hex >> 8 : hex);
    if (withAlpha) value.a = static_cast<float>(hex & 255) / 255;
    return true;
}

void noteMissingAsset(std::string_view path) { missing().emplace_back(path); }
std::vector<std::string> takeMissingAssets() { return std::exchange(missing(), {}); }

}  // namespace engine
