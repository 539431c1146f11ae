// What the graphics card makes of a draw list, looked at pixel by pixel.
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/pictures/Font.h"
#include "engine/scene/TexturePages.h"
#include "engine/scene/World.h"
#include "platform/desktop/Window.h"

using namespace engine;

namespace {
constexpr int kSide = 64;

class Picture : public testing::Test {
protected:
    static void SetUpTestSuite() {
        window = std::make_unique<platform::Window>();
        std::string problem;
        ASSERT_TRUE(window->open("test", {.width = kSide, .height = kSide}, true, problem)) << problem;
    }
    static void TearDownTestSuite() { window.reset(); }

    void SetUp() override { list.clear({{0, 0}, {kSide, kSide}}); }
    void take() { pixels = window->renderer().picture(list, kSide, kSide); }

    // By logical place: y up.
    Color at(int x, int y) const {
        std::uint32_t p = pixels[static_cast<std::size_t>((kSide - 1 - y) * kSide + x)];
        auto part = [p](int shift) { return static_cast<float>((p >> shift) & 255) / 255; };
        return {part(0), part(8), part(16), part(24)};
    }
    void expect(int x, int y, Color wanted, const char* what) const {
        Color off = at(x, y) - wanted;
        float most = std::max({std::abs(off.r), std::abs(off.g), std::abs(off.b)});
        EXPECT_LT(most, 0.02f) << what << ": " << at(x, y).r << " " << at(x, y).g << " " << at(x, y).b;
    }

    static std::unique_ptr<platform::Window> window;
    DrawList list;
    std::vector<std::uint32_t> pixels;
};
std::unique_ptr<platform::Window> Picture::window;

constexpr Color kRed{1, 0, 0, 1}, kGreen{0, 1, 0, 1}, kBlue{0, 0, 1, 1}, kBlack{0, 0, 0, 1};

TEST_F(Picture, fillsTheWindowWithFewerPixels) {
    list.rectangle({{0, 0}, {32, 64}}, {}, kRed);
    list.rectangle({{32, 32}, {64, 64}}, {}, kGreen);
    pixels = window->renderer().picture(list, kSide, kSide, 0.25f);
    expect(1, 1, kRed, "lower left");
    expect(62, 62, kGreen, "upper right");
    expect(62, 1, kBlack, "lower right");
}

TEST_F(Picture, coversGlowsFlashesAndCuts) {
    auto field = [](int column, int row) {
        Vec2 corner{static_cast<float>(column) * 16, static_cast<float>(row) * 16};
        return Rect{corner, corner + Vec2{16, 16}};
    };
    list.rectangle(field(0, 0), {}, kRed);
    list.rectangle(field(1, 0), {}, kRed);
    list.rectangle(field(1, 0), {}, kBlue.withAlpha(0.5f));
    list.rectangle(field(2, 0), {}, kRed);
    list.setBlend(Blend::GLOW);
    list.rectangle(field(2, 0), {}, kBlue.withAlpha(0.5f));
    list.setBlend(Blend::NORMAL);
    list.setFill(kGreen, 0.75f);
    list.rectangle(field(3, 0), {}, Color{1, 1, 1, 1});
    list.rectangle(field(2, 1), {}, kBlack);
    list.setFill(kGreen, 1);
    list.rectangle(field(3, 1), {}, kBlack);
    list.setFill(kBlue, 0.5f);
    list.rectangle(field(1, 2), {}, {0.5f, 0.5f, 0.5f, 1});
    list.setFill({0.2f, 0.1f, 0.2f}, 0.5f);
    list.rectangle(field(2, 3), {}, {0.5f, 0.5f, 0.5f, 1});
    list.setFill({}, 0);
    list.pushClip({{0, 32}, {8, 64}});
    list.rectangle(field(0, 2), {}, kRed);
    list.popClip();
    list.rectangle(field(0, 3), {}, kGreen);
    take();
    expect(8, 8, kRed, "plain");
    expect(24, 8, {0.5f, 0, 0.5f, 1}, "half covered");
    expect(40, 8, {1, 0, 0.5f, 1}, "glowing");
    expect(56, 8, {0.5f, 1, 0.5f, 1}, "taking a colour on");
    expect(24, 40, {0.625f, 0.625f, 0.925f, 1}, "lit up by a hit");
    expect(40, 56, {0.365f, 0.335f, 0.365f, 1}, "shaded by a dark colour");
    expect(40, 24, kBlack, "lines stay lines");
    expect(56, 24, kGreen, "nothing but the shape");
    expect(4, 40, kRed, "inside the window");
    expect(12, 40, kBlack, "outside the window");
    expect(8, 60, kGreen, "after the window");
    expect(40, 40, kBlack, "nothing there");
}

TEST_F(Picture, aLayerFadesAsAWhole) {
    auto half = [&](float from, float to, Color color) {
        list.rectangle({{from, 0}, {to, 64}}, {}, color.withAlpha(0.5f));
    };
    list.beginLayer();
    half(0, 32, kRed);
    half(16, 48, kBlue);
    list.endLayer();
    list.beginLayer();
    half(40, 64, kGreen);
    list.endLayer();
    take();
    expect(24, 8, {0.5f, 0, 0, 1}, "what came first hides the rest");
    expect(36, 8, {0, 0, 0.5f, 1}, "beside it");
    expect(44, 8, {0, 0.5f, 0.25f, 1}, "layers cover each other");
}

TEST_F(Picture, showsEachPageUprightAndTakesUpItsChanges) {
    // More pages than one call reads, each red above and blue below.
    std::vector<PageId> pages;
    for (int i = 0; i < 12; ++i) {
        std::vector<std::uint32_t> rows(16 * 8, 0xff0000ff);
        rows.resize(16 * 16, 0xffff0000);
        pages.push_back(texturePages().add(16, 16, rows));
    }
    Sprite sprite;
    sprite.size = {16, 16};
    sprite.drawn = {{0, 0}, sprite.size};
    auto show = [&] {
        list.clear({{0, 0}, {kSide, kSide}});
        for (int i = 0; i < 12; ++i) {
            sprite.page = pages[static_cast<std::size_t>(i)];
            Vec2 middle{static_cast<float>(i % 4 * 16 + 8), static_cast<float>(i / 4 * 16 + 8)};
            list.sprite(sprite, Affine::of(middle, 0, {1, 1}), {});
        }
        take();
    };
    for (bool manyAtOnce : {false, true}) {
        window->renderer().setReadsManyPages(manyAtOnce);
        show();
        for (int i = 0; i < 12; ++i) {
            expect(i % 4 * 16 + 8, i / 4 * 16 + 13, kRed, "above");
            expect(i % 4 * 16 + 8, i / 4 * 16 + 3, kBlue, "below");
        }
    }

    TexturePage& changed = *texturePages().find(pages[11]);
    std::fill(changed.row(0), changed.row(0) + 16 * 8, 0xff00ff00);
    changed.markChanged(0, 8);
    texturePages().release(pages[0]);
    EXPECT_EQ(texturePages().add(4, 4, std::vector<std::uint32_t>(16, 0xff00ff00)), pages[0]);
    show();
    expect(56, 45, kGreen, "changed above");
    expect(56, 35, kBlue, "as before below");
    expect(8, 8, kGreen, "another page of the same number");
    for (PageId page : pages) texturePages().release(page);
}

// What lies below a loading screen may come late; the screen itself comes in one piece.
TEST_F(Picture, ofALoadingScreenWaitsForNothingOfItsOwn) {
    static std::atomic<bool> isHeld = true;
    const auto read = [](const std::string& name) {
        do std::this_thread::sleep_for(std::chrono::milliseconds(20));
        while (name == "covered" && isHeld);
        return Pixels(16 * 16, 0xff0000ff);
    };
    TexturePages& pages = texturePages();
    Sprite sprite;
    sprite.size = {16, 16};
    sprite.drawn = {{0, 0}, sprite.size};
    std::vector<PageId> ids;
    for (const char* name : {"covered", "seen"}) {
        const auto file = std::make_shared<const PictureFile>(PictureFile{name, 16, 16, read});
        ids.push_back(pages.add(16, 16, std::vector<PagePiece>{{file, 0, 0, 16, 16, 0, 0}}));
        sprite.page = ids.back();
        pages.coveredVertices = list.vertices().size();
        list.sprite(sprite, Affine::of({8, 8}, 0, {1, 1}), {});
    }
    pages.isCovered = true;
    window->renderer().draw(list, kSide, kSide);
    EXPECT_EQ(pages.arrived, 0.5f);
    EXPECT_EQ(pages.find(ids[1])->changedTo, 0);
    isHeld = false;
    while (pages.arrived < 1) window->renderer().draw(list, kSide, kSide);
    pages.isCovered = false;
    pages.coveredVertices = 0;
    for (PageId id : ids) pages.release(id);
}

TEST_F(Picture, textHasAnOutlineThatIsThickerBelow) {
    World world;
    World::Use use(world);
    list.rectangle({{0, 0}, {kSide, kSide}}, {}, kGreen);
    TextBlock dash("-", {.size = 60, .color = kRed, .outline = kBlue});
    Vec2 middle = dash.ink().center();
    dash.paint(list, Affine::of(Vec2{32, 32} - middle, 0, {1, 1}));
    take();
    expect(32, 32, kRed, "the letter");
    int above = 0, below = 0;
    for (int y = 0; y < kSide; ++y)
        if (at(32, y).b > 0.5f) ++(y > 32 ? above : below);
    EXPECT_NEAR(above, 60 * 0.11f, 1.5f);
    EXPECT_NEAR(below - above, 60 * 0.05f, 1.5f);
    expect(32, 62, kGreen, "beyond it");
}
}  // namespace
