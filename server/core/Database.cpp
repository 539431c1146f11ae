#include "server/core/Database.h"

#include "engine/base/Text.h"

namespace server {

bool isText(std::string_view text) {
    while (!text.empty()) {
        const std::size_t before = text.size();
        const char32_t point = engine::nextCodePoint(text);
        const std::size_t length = before - text.size();
        const char32_t least[] = {0, 1, 0x80, 0x800, 0x10000};
        if (point < least[length] || point > 0x10FFFF || (point >= 0xD800 && point < 0xE000) ||
            (point == 0xFFFD && length != 3))
            return false;
    }
    return true;
}

std::int64_t Row::number(std::size_t column) const {
    const auto* number = std::get_if<std::int64_t>(&values_.at(column));
    return number ? *number : 0;
}

const std::string& Row::text(std::size_t column) const {
    static const std::string none;
    const Value& value = values_.at(column);
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    if (const auto* bytes = std::get_if<Bytes>(&value)) return bytes->data;
    return none;
}

}  // namespace server
