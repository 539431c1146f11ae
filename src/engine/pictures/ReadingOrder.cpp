#include "engine/pictures/ReadingOrder.h"

#include <algorithm>
#include <string_view>

#include "engine/base/Characters.h"

namespace engine {

namespace {

enum class Way { LEFT, RIGHT, NUMBER, ANY };

Way wayOf(char32_t code) {
    if (isDigit(code)) return Way::NUMBER;
    if (isFromRight(code)) return Way::RIGHT;
    const bool isLetter = code >= 0xC0 || (code >= 'a' && code <= 'z') || (code >= 'A' && code <= 'Z');
    const bool isSign = isPictograph(code) || (code >= 0x2000 && code < 0x2C00) || (code >= 0x3000 && code < 0x3040);
    return isLetter && !isSign ? Way::LEFT : Way::ANY;
}

}  // namespace

std::vector<Standing> readingOrder(const std::vector<char32_t>& line) {
    std::vector<Way> ways;
    for (char32_t code : line) ways.push_back(wayOf(code));
    const int count = static_cast<int>(ways.size());
    const auto way = [&](int at) -> Way& { return ways[static_cast<std::size_t>(at)]; };
    const auto first = std::ranges::find_if(ways, [](Way w) { return w == Way::LEFT || w == Way::RIGHT; });
    const Way whole = first == ways.end() ? Way::LEFT : *first;

    // One sign between two digits belongs to the number, which belongs to the word before it.
    for (int i = 1; i + 1 < count; ++i)
        if (way(i) == Way::ANY && way(i - 1) == Way::NUMBER && way(i + 1) == Way::NUMBER &&
            std::u32string_view(U".,:/").find(line[static_cast<std::size_t>(i)]) != std::u32string_view::npos)
            way(i) = Way::NUMBER;
    Way before = whole;
    for (Way& each : ways) {
        if (each == Way::LEFT || each == Way::RIGHT) before = each;
        if (each == Way::NUMBER && before == Way::LEFT) each = Way::LEFT;
    }
    // Blanks and signs go with the words on both sides of them, or else with the line.
    const auto side = [&](int at) {
        return at < 0 || at >= count ? whole : way(at) == Way::NUMBER ? Way::RIGHT : way(at);
    };
    for (int i = 0, end; i < count; i = std::max(end, i + 1)) {
        for (end = i; end < count && way(end) == Way::ANY;) ++end;
        const Way joined = side(i - 1) == side(end) ? side(end) : whole;
        std::fill(ways.begin() + i, ways.begin() + end, joined);
    }

    std::vector<Standing> order;
    std::vector<int> depths;  // how often its place is turned round
    for (int i = 0; i < count; ++i) {
        order.push_back({i, way(i) == Way::RIGHT});
        depths.push_back(way(i) == Way::RIGHT ? 1 : way(i) == Way::NUMBER || whole == Way::RIGHT ? 2 : 0);
    }
    for (int depth = 2; depth > 0; --depth)
        for (int i = 0, end; i < count; i = end + 1) {
            for (end = i; end < count && depths[static_cast<std::size_t>(end)] >= depth;) ++end;
            std::reverse(order.begin() + i, order.begin() + end);
            std::reverse(depths.begin() + i, depths.begin() + end);
        }
    return order;
}

char32_t mirrored(char32_t bracket) {
    constexpr std::u32string_view kPairs = U"()[]{}<>«»";
    const std::size_t at = kPairs.find(bracket);
    return at == std::u32string_view::npos ? bracket : kPairs[at ^ 1];
}

}  // namespace engine
