/*
 * Lays out text as placed letters and paints them as quads from baked pictures. The constructor
 * first reads letters and breaks lines in the order they are written, then reorders lines with
 * letters that read from the right, and last measures the block and places its lines from the top
 * down. Painting chooses the baked size from the final size on the screen. The two functions at
 * the end measure a single line by themselves, without markup or spacing.
 */
#include "engine/pictures/Font.h"

#include <charconv>
#include <optional>
#include <utility>

#include "engine/base/Characters.h"
#include "engine/base/Text.h"
#include "engine/pictures/ReadingOrder.h"
#include "engine/scene/Glyphs.h"
#include "engine/scene/Screen.h"

namespace engine {

namespace {
constexpr float kBaseLine = 0.33f;  // height of the base line in its line, in parts of the text size

// What the tags have set so far; the innermost one counts.
struct Markup {
    // The first entry of each list is the style's own and is not popped, so back() stays valid
    // after a stray end tag.
    std::vector<Color> colors;
    std::vector<float> sizes;

    // Takes a tag off the front of the text; anything else stays as it is.
    bool take(std::string_view& text) {
        std::size_t end = text.find('>');
        if (text.front() != '<' || end == std::string_view::npos) return false;
        std::string_view tag = text.substr(1, end - 1);
        if (tag == "/color") {
            if (colors.size() > 1) colors.pop_back();
        } else if (tag == "/size") {
            if (sizes.size() > 1) sizes.pop_back();
        } else if (tag.starts_with("color=#")) {
            std::uint32_t hex = 0;
            // Seven characters of "color=#" and six digits make 13. A shorter value such as
            // "color=#FFF" or a wrong digit is refused, and the tag then shows as plain text.
            auto [stop, error] = std::from_chars(tag.data() + 7, tag.data() + tag.size(), hex, 16);
            if (error != std::errc() || tag.size() != 13 || stop != tag.data() + 13) return false;
            colors.push_back(Color::rgb(hex));
        } else if (tag.starts_with("size=")) {
            std::optional<float> size = parseFloat(tag.substr(5));
            if (!size || *size <= 0) return false;
            sizes.push_back(*size);
        } else {
            return false;
        }
        text.remove_prefix(end + 1);
        return true;
    }
};

// Letters are baked in whole pixels while small and in coarser steps above, so that growing texts stay cheap.
int bakedSize(float pixels) {
    // For example 37.4 becomes 37, 61 becomes 60 and 100 becomes 96.
    int step = pixels <= 40 ? 1 : pixels <= 80 ? 4 : 16;
    return std::clamp(roundToInt(pixels / static_cast<float>(step)) * step, 4, 320);
}
}  // namespace

TextBlock::TextBlock(std::string_view text, const TextStyle& style)
    : outline_(style.outline), outlineWidth_(style.outlineWidth) {
    struct Line {
        std::size_t first, last;
        float width, size;
    };
    std::vector<Line> lines;
    Markup markup{{style.color}, {style.size}};
    std::size_t lineStart = 0, wordStart = 0;  // letters; a word starts after a blank
    float x = 0, wordX = 0;
    bool turns = false;  // some of it reads from the right

    auto endLine = [&](std::size_t end, float width) {
        // An empty line has no letters to measure, so it takes the size that is set at that point.
        float size = end == lineStart ? markup.sizes.back() : 0;
        for (std::size_t i = lineStart; i < end; ++i) size = std::max(size, letters_[i].size);
        // Blanks at the end leave the line, and their advance leaves its width, so they don't
        // shift it when it is centred or set to the right.
        while (end > lineStart && letters_[end - 1].code == ' ')
            width -= glyphs::measures(' ').advance * letters_[--end].size;
        lines.push_back({lineStart, end, width, size});
    };
    while (!text.empty()) {
        if (style.markup && markup.take(text)) continue;
        const char32_t code = glyphs::take(text);
        if (code == 0) continue;
        turns |= isFromRight(glyphs::firstCodePoint(code));
        float size = markup.sizes.back();
        if (code == '\n') {
            endLine(letters_.size(), x);
            lineStart = wordStart = letters_.size();
            x = wordX = 0;
            continue;
        }
        if (letters_.size() > lineStart) x += (glyphs::kerning(letters_.back().code, code) + style.spacing) * size;
        float advance = glyphs::measures(code).advance * size;
        // Breaks before the current word, if it isn't the first in its line; a single word that is
        // too wide runs over. With a width of 100, a word begun at 70 and a letter that would
        // reach from 95 to 105, the line ends at 70, the word moves 70 to the left and the letter
        // goes to 25.
        if (style.width > 0 && code != ' ' && x + advance > style.width && wordStart > lineStart) {
            endLine(wordStart, wordX);
            for (std::size_t i = wordStart; i < letters_.size(); ++i) letters_[i].at.x -= wordX;
            x -= wordX;
            lineStart = wordStart;
            wordX = 0;
        }
        letters_.push_back({code, size, {x, 0}, markup.colors.back()});
        x += advance;
        if (code == ' ') {
            wordStart = letters_.size();
            wordX = x;
        }
    }
    endLine(letters_.size(), x);
    // Only now, because lines must be broken in the order in which the text is written.
    if (turns)
        for (const Line& line : lines) turn(line.first, line.last, style.spacing);

    for (const Line& line : lines) {
        size_.x = std::max(size_.x, line.width);
        size_.y += line.size * style.lineHeight;
    }
    // The given width counts even if all lines are shorter, so that they are aligned within it.
    if (style.width > 0) size_.x = style.width;
    lines_ = static_cast<int>(lines.size());

    float top = size_.y;
    bool first = true;
    for (const Line& line : lines) {
        top -= line.size * style.lineHeight;
        // The extra height is shared above and below the letters: size 20 with a line height of
        // 1.15 makes 23, and the base line lies 1.5 + 6.6 = 8.1 above the bottom.
        float base = top + line.size * (style.lineHeight - 1) / 2 + line.size * kBaseLine;
        float spare = size_.x - line.width;
        float left = style.align == TextAlign::LEFT ? 0 : style.align == TextAlign::CENTER ? spare / 2 : spare;
        for (std::size_t i = line.first; i < line.last; ++i) {
            Letter& letter = letters_[i];
            letter.at += Vec2{left, base};
            Rect ink = glyphs::measures(letter.code).ink;
            if (ink.empty()) continue;
            Vec2 low = letter.at + ink.min * letter.size, high = letter.at + ink.max * letter.size;
            // The first visible letter starts the box, which would otherwise take in the origin
            // too.
            if (std::exchange(first, false)) ink_ = {low, high};
            ink_.include(low);
            ink_.include(high);
        }
    }
    // Blanks were needed for breaking, kerning and reordering but draw nothing. This must come
    // last, since it invalidates the indices in `lines`.
    std::erase_if(letters_, [](const Letter& l) { return glyphs::measures(l.code).ink.empty(); });
}

// Places the letters afresh from x = 0, as their neighbours and thus the kerning change. Alignment
// is added later by the constructor.
void TextBlock::turn(std::size_t first, std::size_t last, float spacing) {
    std::vector<char32_t> line;
    for (std::size_t i = first; i < last; ++i) line.push_back(glyphs::firstCodePoint(letters_[i].code));
    std::vector<Letter> turned;
    float x = 0;
    for (const Standing& each : readingOrder(line)) {
        Letter letter = letters_[first + static_cast<std::size_t>(each.letter)];
        // Exchanged before kerning and advance are measured, so that both belong to the letter
        // that is shown.
        if (each.isFromRight) letter.code = mirrored(letter.code);
        if (!turned.empty()) x += (glyphs::kerning(turned.back().code, letter.code) + spacing) * letter.size;
        letter.at.x = x;
        x += glyphs::measures(letter.code).advance * letter.size;
        turned.push_back(letter);
    }
    std::ranges::copy(turned, letters_.begin() + static_cast<std::ptrdiff_t>(first));
}

void TextBlock::paint(DrawList& list, const Affine& place, Color tint) const {
    if (tint.a <= 0) return;
    float real = screen().scale, stretch = Vec2{place.a, place.b}.length();
    // Upright text of its own size lies on whole pixels, which keeps it crisp.
    bool crisp = place.b == 0 && place.c == 0 && place.a > 0;

    auto put = [&](const Letter& letter, float stroke, Color color) {
        int pixels = bakedSize(letter.size * stretch * real);
        const glyphs::Picture& picture = glyphs::picture(letter.code, pixels, stroke);
        if (picture.area.empty()) return;
        // Makes up for the coarse baked sizes: a letter of 15 at a scale of 3 needs 45 pixels, is
        // baked at 44 and is drawn with k = 15/44, so its size stays exact.
        float k = letter.size / static_cast<float>(pixels);
        Vec2 at = letter.at, shift;
        if (crisp) {
            // Rounds in real pixels and goes back to logical ones: at a scale of 2, a spot at 10.3
            // is shifted by -0.3 / 2 = -0.15.
            Vec2 spot = place.apply(at) * real;
            shift = Vec2{std::round(spot.x) - spot.x, std::round(spot.y) - spot.y} / real;
        }
        Rect area{at + picture.area.min * k, at + picture.area.max * k};
        Vec2 corners[4] = {place.apply(area.min), place.apply({area.max.x, area.min.y}), place.apply(area.max),
                           place.apply({area.min.x, area.max.y})};
        for (Vec2& c : corners) c += shift;
        const Rect& uv = picture.uv;
        // A picture with its own colours takes only the opacity.
        const Color shown = picture.hasOwnColors ? Color{1, 1, 1, color.a} : color;
        list.quad(picture.page, corners, {{uv.min.x, uv.max.y}, uv.max, {uv.max.x, uv.min.y}, uv.min},
                  {shown, shown, shown, shown});
    };
    // All outlines come before the first letter, so that none covers the letter beside it.
    if (outlineWidth_ > 0 && outline_.a > 0)
        for (const Letter& letter : letters_) put(letter, outlineWidth_, outline_.withAlpha(outline_.a * tint.a));
    for (const Letter& letter : letters_) put(letter, 0, letter.color * tint);
}

float textWidth(std::string_view text, float size) {
    float width = 0;
    // Kerning starts against a blank here and in caretPlace(), so that the two agree.
    for (char32_t before = ' '; !text.empty();) {
        const char32_t code = glyphs::take(text);
        if (code == 0) continue;
        width += (glyphs::kerning(before, code) + glyphs::measures(code).advance) * size;
        before = code;
    }
    return width;
}

float caretPlace(std::string_view text, float size, std::size_t typed) {
    std::vector<char32_t> codes, line;
    std::vector<std::size_t> ends;
    for (std::string_view rest = text; !rest.empty();) {
        const char32_t code = glyphs::take(rest);
        if (code == 0) continue;
        codes.push_back(code);
        line.push_back(glyphs::firstCodePoint(code));
        // Where each letter ends in bytes. Those of a skipped code fall to the letter after it.
        ends.push_back(text.size() - rest.size());
    }
    float x = 0;
    char32_t before = ' ';
    for (const Standing& each : readingOrder(line)) {
        const auto at = static_cast<std::size_t>(each.letter);
        const std::size_t begin = at == 0 ? 0 : ends[at - 1];
        const float advance = glyphs::measures(codes[at]).advance * size;
        x += glyphs::kerning(before, codes[at]) * size;
        // The caret belongs to the letter whose bytes end at or after it, so between two letters
        // it keeps to the earlier one. Only the first letter also accepts 0.
        if ((begin < typed || at == 0) && typed <= ends[at]) {
            // Inside a letter made of several code points, the part before the caret is measured
            // on its own.
            const float part = typed == ends[at] ? advance : textWidth(text.substr(begin, typed - begin), size);
            // In a letter read from the right the caret moves leftwards: with an advance of 12 it
            // stands at x + 12 before the letter and at x after it.
            return x + (each.isFromRight ? advance - part : part);
        }
        x += advance;
        before = codes[at];
    }
    // Reached for an empty text, which gives 0, or a count beyond its last letter, which gives the
    // whole width.
    return x;
}

}  // namespace engine
