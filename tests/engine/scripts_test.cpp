// Texts in scripts that the game's own font lacks.
#include <gtest/gtest.h>

#include "engine/base/Characters.h"
#include "engine/base/Text.h"
#include "engine/pictures/Font.h"
#include "engine/pictures/ReadingOrder.h"
#include "engine/scene/Glyphs.h"
#include "engine/scene/World.h"

using namespace engine;

// Each typed name goes through plainLine, and the counting then works on the cleaned text. Of
// seven marks stacked on one "e" four stay, and the "e" with its marks is one character, so with
// the "!" the count is 2. A name made of nothing but invisible signs becomes empty, with a count
// of 0 and an empty first character.
TEST(Scripts, aNameHoldsWhatItsReadersSee) {
    struct {
        const char *typed, *seen;
        int characters;
        const char* first;
    } const names[] = {
        {"Zoë Ångström", "Zoë Ångström", 12, "Z"},
        {"👨‍👩‍👧‍👦 Ann", "👨‍👩‍👧‍👦 Ann", 5, "👨‍👩‍👧‍👦"},
        {"👍🏽🇺🇦🇩🇪1️⃣🏴󠁧󠁢󠁥󠁮󠁧󠁿",
         "👍🏽🇺🇦🇩🇪1️⃣🏴󠁧󠁢󠁥󠁮󠁧󠁿", 5, "👍🏽"},
        {"क्षत्रिय", "क्षत्रिय", 3, "क्ष"},
        {"می‌خواهم", "می‌خواهم", 7, "م"},
        {"e\u0301\u0302\u0303\u0304\u0305\u0306\u0307!", "e\u0301\u0302\u0303\u0304!", 2, "e\u0301\u0302\u0303\u0304"},
        {"\u202EBo\u2066b\u200B\t\n\u00AD", "Bob", 3, "B"},
        {"A\u200D\uFE0F\u3000B\xC3", "A B", 3, "A"},
        {"\u200B\u200D\u2060\u3164\u2800\u202E\U000E0041\u0301\uE000\xFF", "", 0, ""},
    };
    for (const auto& [typed, seen, characters, first] : names) {
        EXPECT_EQ(plainLine(typed), seen);
        EXPECT_EQ(countCharacters(seen), characters) << seen;
        EXPECT_EQ(firstCharacters(seen, 1), first);
    }
    // No heap of joined signs is one character without end.
    std::string chain = "👨";
    // Each round adds a joiner and another man, 1001 men in all. A count above 100 means that a
    // character holds fewer than ten of them on average.
    for (int i = 0; i < 1000; ++i) chain += "‍👨";
    EXPECT_GT(countCharacters(chain), 100);
}

// The expected strings hold the letters from left to right as drawn, so an editor that orders
// Hebrew itself may show them differently. The first letter with a direction decides the line's:
// "אבג Ann!" runs from the right, which puts the "!" leftmost, while "Ann" and numbers keep their
// own order.
TEST(Scripts, aLineStandsAsItIsRead) {
    constexpr std::pair<const char32_t*, const char32_t*> lines[] = {
        {U"Ann 12:30", U"Ann 12:30"},
        {U"Ann אבג דה", U"Ann הד גבא"},
        {U"אבג Ann!", U"!Ann גבא"},
        {U"אבג 12.5 (ד)", U"(ד) 12.5 גבא"},
    };
    for (const auto& [text, expected] : lines) {
        const std::u32string line(text);
        std::u32string seen;
        for (const Standing& each : readingOrder({line.begin(), line.end()})) {
            const char32_t letter = line[static_cast<std::size_t>(each.letter)];
            // In a run from the right, the closing bracket comes first from the left and must be
            // drawn as an opening one.
            seen += each.isFromRight ? mirrored(letter) : letter;
        }
        EXPECT_TRUE(seen == expected) << countCharacters("") << line.size();
    }
}

namespace {
// Writes a bar as wide as the size for each letter.
class Bars final : public MachineFont {
public:
    explicit Bars(std::vector<std::string>& asked) : asked_(asked) {}
    Writing write(std::string_view run, float size) override {
        asked_.emplace_back(run);
        // The width follows characters, not bytes: "Жук" at size 20 is 60 wide, though it takes
        // six bytes.
        const int side = roundToInt(size), width = side * countCharacters(run);
        const bool isSmile = run == "😀";
        return {static_cast<float>(width),
                0,
                side,
                width,
                side,
                Pixels(static_cast<std::size_t>(width * side), isSmile ? 0xff00ffff : 0xffffffff)};
    }

private:
    // Belongs to the test, so the list must live as long as this font is in use.
    std::vector<std::string>& asked_;
};
}  // namespace

TEST(Scripts, theMachineWritesWhatTheGamesFontLacks) {
    std::vector<std::string> asked;
    // Measured before a machine's font is set, to compare with the letter's width afterwards.
    const float box = textWidth("Ж", 100);
    EXPECT_GT(TextBlock("Ж", {.size = 100}).ink().size().x, 20) << "without a machine's font there is a box";

    glyphs::setMachineFont(std::make_unique<Bars>(asked));
    // Accents, a letter with a separate mark, an invisible direction sign and the ellipsis must
    // all do without the machine's font.
    textWidth("Ann Äpfel e\u0301 \u202E…", 100);
    EXPECT_TRUE(asked.empty()) << asked.front();
    const float letter = textWidth("Ж", 100);
    EXPECT_NE(letter, box);
    EXPECT_NEAR(textWidth("Ann Жук 7", 100), textWidth("Ann  7", 100) + 3 * letter, 1);
    EXPECT_EQ(asked, (std::vector<std::string>{"Ж", "Жук"})) << "a word at a time, and once";

    // The caret stands behind what was typed, on whichever side that is.
    EXPECT_NEAR(caretPlace("Жук", 100, std::string("Жу").size()), 2 * letter, 1);
    // The offset counts bytes, and the text runs from the right: with one of three letters typed,
    // the caret has moved one letter left from the right edge, to 2 letters.
    EXPECT_NEAR(caretPlace("אבג", 100, std::string("א").size()), 2 * letter, 1);
    EXPECT_NEAR(caretPlace("אבג", 100, 0), 3 * letter, 1);

    // Letters take the text's colour, emoji have their own; both have the outline.
    World world;
    const auto colorsOf = [](const char* text) {
        DrawList list;
        list.clear({{0, 0}, {100, 100}});
        TextBlock(text, {.size = 20, .color = {1, 0, 0, 1}}).paint(list, {});
        return list.vertices();
    };
    const auto word = colorsOf("Жук"), smile = colorsOf("😀");
    // Eight vertices are two quads for the whole word, the outline first and the letters over it.
    // The sizes are asserted because front() and back() need a vertex to look at.
    ASSERT_EQ(word.size(), 8);
    ASSERT_EQ(smile.size(), 8);
    EXPECT_EQ(word.front().tint, smile.front().tint);
    EXPECT_NE(word.back().tint, smile.back().tint);
    // The font is set for the whole program and writes into this test's list, so it has to go
    // before the list does.
    glyphs::setMachineFont(nullptr);
}
