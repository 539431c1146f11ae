/*
 * Gives runs of text a code each and makes their pictures. isOne() tells whether neighbouring
 * characters join, codeOf() numbers a finished run and textOf() leads back from the number to the
 * text. write() takes the picture from the machine's font or draws boxes, and spread() and
 * drawOut() make larger shapes from such a picture. The table of runs is shared by the whole
 * process and only grows, so a code stays valid once given.
 */
#include "engine/scene/Runs.h"

#include <algorithm>
#include <deque>
#include <map>

#include "engine/base/Characters.h"
#include "engine/base/Text.h"

namespace engine::runs {

namespace {

constexpr float kBeside = 0.95f;  // of the size: most fonts have higher letters than ours
constexpr float kBoxWidth = 0.5f, kBoxHeight = 0.66f, kBoxSpace = 0.08f, kBoxLine = 0.09f;  // in parts of the size

enum class Kind { LETTERS, FROM_RIGHT, DIGITS, ALONE };

Kind kindOf(std::string_view character) {
    const char32_t code = nextCodePoint(character);
    // Ideographs, kana, Hangul syllables and full-width forms: each makes a run of its own, as
    // pictographs do.
    const bool isEastern = (code >= 0x2E80 && code < 0xA000) || (code >= 0xAC00 && code < 0xD7B0) ||
                           (code >= 0xF900 && code < 0xFB00) || (code >= 0xFF00 && code < 0xFFF0) || code >= 0x20000;
    if (isEastern || isPictograph(code)) return Kind::ALONE;
    // Digits are asked for before the direction, so they form runs apart from the letters on
    // either side.
    return isDigit(code) ? Kind::DIGITS : isFromRight(code) ? Kind::FROM_RIGHT : Kind::LETTERS;
}

Writing boxes(int count, int size) {
    // At least one pixel, so that small sizes keep their edges. Size 20 gives boxes 10 wide and 13
    // high with lines of 2 and a step of 12, so three characters take 36 pixels.
    const auto pixels = [&](float part) { return std::max(1, roundToInt(part * static_cast<float>(size))); };
    const int wide = pixels(kBoxWidth), line = pixels(kBoxLine), step = wide + pixels(kBoxSpace);
    Writing all{static_cast<float>(count * step), 0, pixels(kBoxHeight), count * step, pixels(kBoxHeight), {}};
    for (int y = 0; y < all.height; ++y)
        for (int x = 0; x < all.width; ++x) {
            // The column within one box and its gap; from `wide` on it is the gap, which stays
            // clear.
            const int in = x % step;
            const bool isEdge = in < line || in >= wide - line || y < line || y >= all.height - line;
            all.pixels.push_back(in < wide && isEdge ? 0xffffffff : 0);
        }
    return all;
}

// A deque leaves its strings where they are when it grows at the end. The keys of `codes` are
// views into them and textOf() returns references to them, and a vector would break both.
std::deque<std::string> texts;  // by code
std::map<std::string_view, char32_t> codes;

}  // namespace

char32_t codeOf(std::string_view run) {
    if (const auto known = codes.find(run); known != codes.end()) return known->second;
    texts.emplace_back(run);
    // The key has to view the stored copy, as the caller's text may be gone later. The first run
    // gets kFirst, the second kFirst + 1.
    return codes[texts.back()] = kFirst + static_cast<char32_t>(texts.size()) - 1;
}

// Takes only codes that codeOf() has given; the index isn't checked.
const std::string& textOf(char32_t code) { return texts[code - kFirst]; }

bool isOne(std::string_view character, std::string_view next) {
    const Kind kind = kindOf(character);
    // Two characters that stand alone have the same kind and still don't join.
    return kind != Kind::ALONE && kind == kindOf(next);
}

Writing write(MachineFont* machine, const std::string& run, int size) {
    Writing written = machine ? machine->write(run, static_cast<float>(size) * kBeside) : Writing();
    // The top byte is the alpha. Without a machine the picture has no pixels, so it ends in boxes
    // just as a wholly clear one does.
    const bool isSeen = std::ranges::any_of(written.pixels, [](std::uint32_t pixel) { return pixel >> 24 > 0; });
    return isSeen ? written : boxes(countCharacters(run), size);
}

Writing spread(const Writing& writing, float radius) {
    // Rounded up to whole pixels on each side: a radius of 1.5 reaches 2, and a picture of 10 by 8
    // becomes 14 by 12.
    const int reach = static_cast<int>(std::ceil(radius));
    Writing shape = writing;
    shape.left -= reach;
    shape.top += reach;
    shape.width += 2 * reach;
    shape.height += 2 * reach;
    shape.pixels.assign(static_cast<std::size_t>(shape.width * shape.height), 0);
    // The lengths for the square of offsets around a pixel, row by row, so that no root is taken
    // in the inner loop. A reach of 2 makes 25 of them, with the middle at index 12.
    std::vector<float> distances;
    for (int y = -reach; y <= reach; ++y)
        for (int x = -reach; x <= reach; ++x)
            distances.push_back(Vec2{static_cast<float>(x), static_cast<float>(y)}.length());

    // Outside the picture nothing is covered, so a full pixel at its border counts as an edge.
    const auto cover = [&](int x, int y) -> std::uint32_t {
        const bool isInside = x >= 0 && y >= 0 && x < writing.width && y < writing.height;
        return isInside ? writing.pixels[static_cast<std::size_t>(y * writing.width + x)] >> 24 : 0;
    };
    for (int y = 0; y < writing.height; ++y)
        for (int x = 0; x < writing.width; ++x) {
            const std::uint32_t own = cover(x, y);
            if (own == 0) continue;
            // What lies inside the shape reaches no farther than its edge does.
            const bool isEdge =
                own < 255 || (cover(x - 1, y) & cover(x + 1, y) & cover(x, y - 1) & cover(x, y + 1)) < 255;
            // The four neighbours joined by & give 255 only when each is 255. Such an inner pixel
            // fills just its own place, which saves most of the work in large shapes.
            const int near = isEdge ? reach : 0;
            for (int down = -near; down <= near; ++down)
                for (int across = -near; across <= near; ++across) {
                    const float away =
                        distances[static_cast<std::size_t>((down + reach) * (2 * reach + 1) + across + reach)];
                    // With a radius of 1.5 a full pixel covers one at distance 1 wholly and one at
                    // distance 2 by half, which is stored as 128.
                    const float part = clamp01(static_cast<float>(own) / 255 + radius - away);
                    std::uint32_t& to =
                        shape.pixels[static_cast<std::size_t>((y + reach + down) * shape.width + x + reach + across)];
                    // The factor copies the byte into all four channels, so comparing whole pixels
                    // compares their cover.
                    to = std::max(to, static_cast<std::uint32_t>(part * 255 + 0.5f) * 0x01010101u);
                }
        }
    return shape;
}

Writing drawOut(const Writing& writing, int pixels) {
    Writing longer = writing;
    longer.height += pixels;
    longer.pixels.resize(static_cast<std::size_t>(longer.width * longer.height));
    const auto width = static_cast<std::size_t>(writing.width);
    // Reads from `writing`, not from `longer`: a row already drawn out would otherwise be drawn
    // out again, down to the bottom. The width is unchanged, so an index means the same place in
    // both.
    for (std::size_t at = 0; at < writing.pixels.size(); ++at)
        for (std::size_t down = 1; down <= static_cast<std::size_t>(pixels); ++down) {
            std::uint32_t& to = longer.pixels[at + down * width];
            to = std::max(to, writing.pixels[at]);
        }
    return longer;
}

bool isColored(const Writing& writing) {
    constexpr std::uint32_t kLeast = 24;  // that a colour is away from white
    return std::ranges::any_of(writing.pixels, [](std::uint32_t pixel) {
        // White has every channel as high as its alpha. With alpha 200, a lowest channel of 170
        // counts as coloured and one of 180 doesn't.
        const std::uint32_t least = std::min({pixel & 255, pixel >> 8 & 255, pixel >> 16 & 255});
        return pixel >> 24 > least + kLeast;
    });
}

}  // namespace engine::runs
