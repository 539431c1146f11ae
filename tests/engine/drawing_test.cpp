/*
 * Checks what ends up in a DrawList and how places on the display are computed. Sprites become
 * quads of four vertices, gathered in batches that share a draw call; the tests read both back to
 * see cutting, fading, stretching and the order of painting. The camera and screen tests convert
 * between world, viewport, controls and real pixels. The text tests measure lines, kerning and
 * markup without drawing them.
 */
#include <gtest/gtest.h>

#include "engine/base/Text.h"
#include "engine/pictures/Font.h"
#include "engine/pictures/SpriteRenderer.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/TexturePages.h"
#include "engine/scene/World.h"

using namespace engine;

namespace {
// A picture with no borders and nothing trimmed: its drawn part, given by two corners, is the
// whole of it.
Sprite picture(PageId page, Vec2 size) {
    Sprite s;
    s.page = page;
    s.size = size;
    s.drawn = {{0, 0}, size};
    return s;
}

// The lower left and upper right corner of each quad.
std::vector<Rect> quads(const DrawList& list) {
    std::vector<Rect> found;
    for (std::size_t i = 0; i < list.vertices().size(); i += 4) {
        // The vertices go round the quad, so the third lies opposite the first.
        const Vertex &low = list.vertices()[i], &high = list.vertices()[i + 2];
        found.push_back({{low.x, low.y}, {high.x, high.y}});
    }
    return found;
}

TEST(DrawList, picturesTakingTurnsShareACallUntilAWindowCutsThem) {
    DrawList list;
    list.clear({{0, 0}, {100, 100}});
    Sprite a = picture(1, {10, 10}), b = picture(2, {10, 10});
    // The pages alternate with each sprite, and still one batch is enough.
    for (int i = 0; i < 10; ++i) list.sprite(i % 2 ? a : b, Affine::of({50, 50}, 0, {1, 1}), {});
    EXPECT_EQ(list.batches().size(), 1u);

    // Sprites are placed by their middle. The one at x 20 covers 15 to 25 and needs no cutting, so
    // it stays in the old batch; the one at 60 covers 55 to 65 and needs a batch with the window's
    // clip; the one at 80 begins at 75 and is dropped.
    list.pushClip({{0, 0}, {60, 60}});
    list.sprite(a, Affine::of({20, 20}, 0, {1, 1}), {});  // whole inside the window
    EXPECT_EQ(list.batches().size(), 1u);
    list.sprite(a, Affine::of({60, 20}, 0, {1, 1}), {});  // half of it
    ASSERT_EQ(list.batches().size(), 2u);
    EXPECT_EQ(list.batches()[1].clip.max.x, 60);
    std::size_t before = list.vertices().size();
    list.sprite(a, Affine::of({80, 20}, 0, {1, 1}), {});  // nothing of it
    EXPECT_EQ(list.vertices().size(), before);
    list.popClip();
    list.sprite(a, Affine::of({80, 20}, 0, {1, 1}), {});
    EXPECT_EQ(list.vertices().size(), before + 4);
}

TEST(DrawList, picturesFadeOutTowardsTheEdgesOfAWindow) {
    DrawList list;
    list.clear({{0, 0}, {100, 100}});
    // Fades over 20 at the lower edge and over 10 at the upper one.
    list.pushClip({{0, 0}, {100, 80}}, 20, 10);
    list.pushClip({{0, 0}, {50, 100}});  // a window in it fades with it
    Sprite tall = picture(1, {10, 100});
    list.sprite(tall, Affine::of({20, 50}, 0, {1, 1}), {});
    list.sprite(picture(1, {10, 10}), Affine::of({20, 45}, 0, {1, 1}), {});
    std::string strips;
    for (std::size_t i = 0; i < list.vertices().size(); i += 4) {
        // The first and the last vertex of a quad have its lower and upper height; the top 8 bits
        // of the tint are its opacity.
        const Vertex &low = list.vertices()[i], &high = list.vertices()[i + 3];
        strips += join(low.y, ":", low.tint >> 24, "-", high.y, ":", high.tint >> 24, " ");
    }
    // The tall sprite reaches from 0 to 100, is cut at 80 and becomes three strips: 0 to 20 fading
    // in, 20 to 70 full, 70 to 80 fading out. The small one, from 40 to 50, lies in the full part
    // and stays one quad. The fading sits in the vertices, so it costs no further batch.
    EXPECT_EQ(strips, "0:0-20:255 20:255-70:255 70:255-80:0 40:255-50:255 ");
    EXPECT_EQ(list.batches().size(), 1u);
}

TEST(DrawList, stretchingKeepsTheBordersOfAPlate) {
    Sprite plate = picture(0, {40, 40});
    plate.left = plate.right = 10;
    plate.top = 15;
    plate.bottom = 5;
    DrawList list;
    list.clear({{0, 0}, {1000, 1000}});
    list.stretched(plate, {{0, 0}, {200, 100}}, {}, {});
    auto parts = quads(list);
    ASSERT_EQ(parts.size(), 9u);
    // The corners keep their size while the middle stretches: the first part is 10 wide and 5
    // high, the last begins at 200 - 10 and 100 - 15.
    EXPECT_EQ(parts[0].max, (Vec2{10, 5}));
    EXPECT_EQ(parts[8].min, (Vec2{190, 85}));
    EXPECT_EQ(parts[8].max, (Vec2{200, 100}));

    // A picture whose clear edges were cut away keeps its place in the whole.
    Sprite trimmed = picture(0, {40, 40});
    trimmed.drawn = {{10, 0}, {20, 40}};
    list.clear({{0, 0}, {1000, 1000}});
    // The whole picture grows from 40 to 80, so the drawn part from 10 to 20 lands at 20 to 40.
    // Without borders one quad is enough.
    list.stretched(trimmed, {{0, 0}, {80, 80}}, {}, {});
    ASSERT_EQ(quads(list).size(), 1u);
    EXPECT_EQ(quads(list)[0].min.x, 20);
    EXPECT_EQ(quads(list)[0].max.x, 40);
}

TEST(Painting, sortsByNumberThenDepthThenTree) {
    World world;
    world.create("camera").add<Camera>();
    Sprite dot = picture(0, {2, 2});
    // The x of each dot is its expected place in the order of painting, so the result can be read
    // from the picture itself.
    auto put = [&](float x, float z, int order) -> SpriteRenderer& {
        SceneObject& object = world.create("dot");
        object.setPosition({x, 0, z});
        auto& renderer = object.add<SpriteRenderer>(&dot);
        renderer.sortingOrder = order;
        return renderer;
    };
    // The sorting number comes first, which puts 1 at the start and 5 at the end whatever their
    // depth. Among the zeros the greater z is painted earlier, so 2 and 3 come before 4, and these
    // two, alike in both, keep the order of the tree.
    put(5, 0, 1);
    put(4, -1, 0);
    put(2, 3, 0);
    put(3, 3, 0);
    put(1, 9, -1);
    put(40, 0, 0);  // out of sight
    put(0, 0, 0).object().setActive(false);
    put(0, 0, 0).setEnabled(false);

    DrawList list;
    paintWorld(world, list);
    std::vector<int> order;
    // One unit is 100 pixels and the camera looks at the middle, 667.
    for (const Rect& q : quads(list)) order.push_back(roundToInt((q.center().x - 667) / 100));
    EXPECT_EQ(order, (std::vector{1, 2, 3, 4, 5}));

    for (SpriteRenderer* look : world.findAll<SpriteRenderer>()) look->object().remove(*look);
    // The removed components are gone after a step. The list still holds the five dots, so finding
    // it empty also shows that paintWorld begins it anew.
    world.step();
    paintWorld(world, list);
    EXPECT_TRUE(list.vertices().empty());
}

TEST(Camera, showsTheSameWidthOnEveryScreenAndConvertsBothWays) {
    World world;
    World::Use use(world);
    SceneObject& eye = world.create("camera");
    Camera& camera = eye.add<Camera>();
    eye.setPosition({1, 0, -10});
    struct {
        float width, height, lowerLeftX, top;
    } const shapes[] = {{1334, 750, 0, 750}, {2048, 1536, 0, 1000.5f}, {1500, 750, -83, 750}};
    for (const auto& shape : shapes) {
        screen() = Screen::of(shape.width, shape.height);
        // Half the height in units, at 100 pixels each.
        camera.orthographicSize = screen().height / 200;
        EXPECT_NEAR(screen().visible().min.x, shape.lowerLeftX, 0.01f);
        EXPECT_NEAR(screen().visible().max.y, shape.top, 0.01f);
        // Half of 1334 pixels is 6.67 units, counted from the camera at x 1, on each of the three
        // shapes.
        EXPECT_NEAR(camera.screenToWorld({0, 0}).x, 1 - 6.67f, 1e-4f);
        Vec3 there{3, -2, 0};
        Vec2 back = camera.screenToWorld(camera.viewportToScreen(camera.worldToViewport(there))).xy();
        EXPECT_NEAR(distance(back, there.xy()), 0, 1e-4f);
    }
}

TEST(Screen, keepsControlsClearOfWhatLiesOverTheWindow) {
    struct {
        float width, height;
        Insets insets;
        // The insets are left, top, right, bottom. On the first phone the height decides: (390 -
        // 21) / 750 = 0.492 makes the controls 656.3 wide, leaving 93.8 on each side, of which 47
        // lie under the inset and 46.8 are free. On the second the width decides: (700 - 40) /
        // 1334.
        float scale, left, below, free;  // what is seen beyond the controls, in real pixels, and may hold some
    } const phones[] = {
        {844, 390, {47, 0, 47, 21}, 369 / 750.0f, 93.8f, 21, 46.8f},  // wide enough: they stay in the middle
        {700, 375, {40, 0, 0, 0}, 660 / 1334.0f, 40, 0, 0},           // moved away from the notch, and smaller
        {700, 375, {0, 0, 40, 0}, 660 / 1334.0f, 0, 0, 0},
        {1180, 820, {0, 24, 0, 20}, 1180 / 1334.0f, 0, 20, 0},
    };
    for (const auto& phone : phones) {
        const Screen screen = Screen::of(phone.width, phone.height, phone.insets);
        EXPECT_NEAR(screen.scale, phone.scale, 1e-4f);
        // The controls begin at 0, so what is seen beyond them has negative coordinates; the scale
        // turns these into real pixels.
        EXPECT_NEAR(-screen.visible().min.x * screen.scale, phone.left, 0.1f);
        EXPECT_NEAR(-screen.visible().min.y * screen.scale, phone.below, 0.1f);
        EXPECT_NEAR(screen.margin * screen.scale, phone.free, 0.1f);
        EXPECT_NEAR(distance(screen.pixels(), {phone.width, phone.height}), 0, 0.1f);
        // at() counts its second value from the top, so (0, 1) is the lower left corner.
        EXPECT_NEAR(distance(screen.at(0, 1), screen.visible().min), 0, 0.01f);
    }
}

TEST(Text, breaksLinesAtBlanksAndAlignsThem) {
    float word = textWidth("knight", 20);
    // One and a half words of width hold one word, so the blank breaks the first line and the line
    // break adds the third. Aligned right, the ink begins after about half a word.
    TextBlock block("knight knight\nknight", {.size = 20, .align = TextAlign::RIGHT, .width = word * 1.5f});
    EXPECT_EQ(block.lineCount(), 3);
    EXPECT_NEAR(block.size().y, 3 * 20 * TextStyle().lineHeight, 0.01f);
    EXPECT_GT(block.ink().min.x, word * 0.4f);
    EXPECT_LE(block.ink().max.x, word * 1.5f);
    EXPECT_EQ(TextBlock("knight knight", {.size = 20}).lineCount(), 1);
}

TEST(Text, movesLettersTogetherThatFitIntoEachOther) {
    // At size 100 the pairs must save more than 5 pixels in all. The next check keeps textWidth
    // and TextBlock to the same widths, across a blank too.
    EXPECT_LT(textWidth("AVA", 100), textWidth("A", 100) * 2 + textWidth("V", 100) - 5);
    EXPECT_NEAR(TextBlock("AVA Tom", {.size = 100}).size().x, textWidth("AVA Tom", 100), 0.01f);
}

TEST(Text, readsMarkupOnlyWhereItMay) {
    TextStyle plain{.size = 20}, rich{.size = 20, .markup = true};
    std::string tagged = "a<color=#ff0000>b</color><size=40>c</size>";
    // Read as markup, the tags take no room and c counts at size 40; read as plain text, each
    // character of the tags is measured.
    EXPECT_NEAR(TextBlock(tagged, rich).size().x, textWidth("ab", 20) + textWidth("c", 40), 0.01f);
    EXPECT_NEAR(TextBlock(tagged, plain).size().x, textWidth(tagged, 20), 0.01f);
    // Markup that cannot be read must still leave something to see.
    for (const char* broken : {"<", "1 < 2", "<color=#12>x", "<size=-4>x", "</size>x</color>"}) {
        TextBlock block(broken, rich);
        EXPECT_GT(block.ink().size().x, 0) << broken;
    }
}
}  // namespace
