#include <gtest/gtest.h>

#include "bake/Drawing.h"
#include "bake/Job.h"
#include "bake/StyleSheet.h"

using namespace engine;

namespace {

struct DrawingTest : testing::Test {
    files::TemporaryFolder folder;

    files::Path write(const std::string& name, const std::string& content) {
        files::write(folder.path() / name, content);
        return folder.path() / name;
    }
    std::string errorOf(const std::string& svg) {
        try {
            Drawing drawing(write("sword.svg", svg));
            return "";
        } catch (const BakeError& e) {
            return e.what();
        }
    }
};

const std::string kSheet =
    ".steel{fill:#808080}.steel-d{fill:#404040}.steel-l{fill:#c0c0c0}.gold{fill:#ffff00}"
    ".ol{fill:none;stroke:#000000;stroke-width:4}";

// r, g, b of a pixel of a picture, from its upper left corner.
std::uint32_t pixel(const SpriteFile& file, std::size_t picture, int x, int y) {
    const auto& place = file.pictures[picture].place;
    std::uint32_t p = file.pixels[static_cast<std::size_t>((place[1] + y) * file.width + place[0] + x)];
    return (p & 0xff) << 16 | (p & 0xff00) | (p >> 16 & 0xff);
}

}  // namespace

TEST_F(DrawingTest, PaintsFormsWithLightAndKeepsThemInPlace) {
    // 2 units a pixel and 2 texture pixels a pixel: one texture pixel is one unit here.
    Drawing drawing(write("sword.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="-10 0 100 100" per-pixel="2">
        <g id="blade"><f c="steel" d="M20 20H60V60H20Z" sh="10 -10" hi="10"><path class="gold" d="M38 38H99V42H38Z"/></f></g>
        <g id="knob"><f c="gold" e="70 80 8" sh="0 0" line="0"/></g>
        <g id="pivots"><circle id="blade-pivot" cx="20" cy="60" r="1"/><circle id="knob-pivot" cx="70" cy="80" r="1"/>
                       <circle id="foot-pivot" cx="40" cy="90" r="1"/></g></svg>)"));
    SpriteFile file = paint(drawing, kSheet + ".gold{fill:#ff0000}");

    // The blade's picture begins one clear pixel outside of its outline, at (17, 17).
    const int o = 20 - 17;
    EXPECT_EQ(file.pictures[0].place[2], 46);
    EXPECT_EQ(pixel(file, 0, o, o + 20), 0x000000u) << "outline";
    EXPECT_EQ(pixel(file, 0, o + 5, o + 35), 0x404040u) << "shade at the lower back";
    EXPECT_EQ(pixel(file, 0, o + 16, o + 14), 0x808080u) << "base tone";
    EXPECT_EQ(pixel(file, 0, o + 35, o + 10), 0xc0c0c0u) << "light at the upper front";
    EXPECT_EQ(pixel(file, 0, o + 25, o + 20), 0xff0000u) << "painted on it, and the later sheet wins";
    EXPECT_EQ(pixel(file, 0, 45, o + 20), 0u) << "what is painted on a form doesn't leave it";

    EXPECT_NEAR(file.pictures[0].pivot[0] * file.pictures[0].size[0], o / 2.0f, 1e-4f);
    EXPECT_EQ(file.joints[1].place, (std::array<float, 2>{15, 5})) << "logical pixels from the foot, y up";

    std::string error;
    auto back = SpriteFile::decode(file.encode(), error);
    ASSERT_TRUE(back) << error;
    EXPECT_EQ(back->pixels, file.pixels);
    std::string content = file.encode();
    EXPECT_FALSE(SpriteFile::decode(std::string_view(content).substr(0, content.size() - 3), error));
}

TEST_F(DrawingTest, WidensBodyPartsToARim) {
    // 1 unit a pixel: the part is 20 x 20 logical pixels.
    Drawing drawing(write("unit.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 60 60">
        <g id="body"><path class="gold" d="M20 20H40V40H20Z"/></g>
        <g id="pivots"><circle id="body-pivot" cx="30" cy="40" r="1"/><circle id="foot-pivot" cx="30" cy="40" r="1"/></g>
        </svg>)"));
    EXPECT_EQ(paint(drawing, kSheet).firstRim, -1);
    drawing.hasRim = true;
    const SpriteFile file = paint(drawing, kSheet);
    ASSERT_EQ(file.firstRim, 1);
    const auto& rim = file.pictures[1];
    auto at = [&](float x, float y) {  // of the drawing
        const int column = static_cast<int>(x - 30 + rim.pivot[0] * rim.size[0]);
        const int row = static_cast<int>(y - 40 + (1 - rim.pivot[1]) * rim.size[1]);
        return pixel(file, 1, column, row);
    };
    EXPECT_EQ(at(30.5f, 30.5f), 0xffffffu);
    EXPECT_EQ(at(17.5f, 30.5f), 0xffffffu) << "wider than the part";
    EXPECT_EQ(at(15.5f, 30.5f), 0u) << "by little";
    EXPECT_LT(at(17.5f, 17.5f), 0xffffffu) << "with round corners";
}

TEST_F(DrawingTest, NamesWhatIsWrong) {
    auto svg = [](const std::string& inside) { return "<svg viewBox=\"0 0 9 9\">" + inside + "</svg>"; };
    const std::string foot = "<circle id=\"foot-pivot\" cx=\"1\" cy=\"1\"/>";
    const std::pair<std::string, const char*> cases[] = {
        {"<svg viewBox=\"0 0 9 9\"><g>", "sword.svg"},
        {svg("<g id=\"arm\"/>" + foot), "\"arm\" has no arm-pivot"},
        {svg("<g id=\"arm\"/><g id=\"arm\"/>"), "two parts \"arm\""},
        {svg("<path d=\"M0 0\"/>"), "outside of the named groups"},
        {svg("<g id=\"arm\"><f c=\"steel\" limb=\"1 2 3 4 5\"/></g>"), "6 numbers"},
        {svg("<g id=\"arm\"><f c=\"steel\"/></g>"), "without a shape"},
        {svg("<g id=\"arm\"><f c=\"steel\" d=\"M0 0\" colour=\"red\"/></g>"), "\"colour\""},
        {"<svg><g id=\"arm\"/></svg>", "viewBox"},
    };
    for (const auto& [text, expected] : cases) {
        EXPECT_NE(errorOf(text).find(expected), std::string::npos) << errorOf(text) << " for " << text;
        EXPECT_NE(errorOf(text).find("sword.svg"), std::string::npos);
    }
    EXPECT_EQ(errorOf(svg("<g id=\"arm\"/>")), "");
}

TEST_F(DrawingTest, RefusesStyleSheetsThatWouldBeIgnored) {
    const char* broken[] = {".team{fill:#12345}", ".team{fil:#123456}", ".team{fill:#123456", "team,{fill:#123456}"};
    for (const char* sheet : broken) EXPECT_THROW(readStyleSheet(write("red.css", sheet)), BakeError) << sheet;
    std::string good = "/* the side */\n.team{fill:#e8423c}.icon .ol{stroke-width:5.5}";
    EXPECT_EQ(classesOf(readStyleSheet(write("red.css", good))), (std::set<std::string>{"team", "icon", "ol"}));
}
