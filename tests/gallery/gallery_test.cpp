// Walks through the gallery as a visitor does, and looks at some pages through a coarse grid.
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/scene/Resources.h"
#include "platform/desktop/Window.h"
#include "support/Player.h"
#include "tools/gallery/Gallery.h"

using namespace engine;

namespace {
struct GalleryTest : testing::Test {
    void SetUp() override { world.setSceneBuilder(gallery::buildPage); }
    World world;
    World::Use use{world};
};

TEST_F(GalleryTest, everyPageOpensAndShowsSomething) {
    log::Capture lines;
    world.loadScene(gallery::pages()[0].name);
    world.step();
    for (const gallery::Page& page : gallery::pages()) {
        EXPECT_EQ(world.sceneName(), page.name);
        DrawList list;
        world.run(0.3f);
        paintWorld(world, list);
        EXPECT_GT(list.vertices().size() / 4, 150u) << page.name;
        EXPECT_LE(list.batches().size(), 30u) << page.name;
        player::press("Next");
    }
    EXPECT_EQ(world.sceneName(), gallery::pages()[0].name);
    for (const log::Line& line : lines.lines()) EXPECT_FALSE(line.isError) << line.text;
}

// How light the fields of a page are, from 0 to 99, row by row from above. A failure prints the new grid.
struct Grid {
    const char *page, *fields;
};
constexpr Grid kGrids[] = {
    {"paint",
     "36 36 36 38 37 36 36 36 37 36 36 37 37 36 36 36 "
     "33 36 36 33 56 57 57 44 34 32 33 33 33 33 33 38 "
     "30 31 31 31 39 41 41 35 30 38 55 39 59 69 63 84 "
     "30 31 31 30 62 64 64 42 30 31 37 32 42 44 41 63 "
     "30 28 28 29 37 38 38 33 32 31 31 31 31 31 31 31 "
     "30 30 30 33 33 30 30 30 30 30 30 32 32 32 30 30 "
     "27 34 32 27 27 44 36 27 28 19 19 19 19 19 19 27 "
     "26 42 41 28 26 73 73 28 27 24 29 31 32 30 26 26 "
     "25 35 36 26 25 57 53 25 26 18 19 20 20 19 18 25 "
     "24 26 25 24 24 28 26 24 25 21 21 21 21 21 21 24"},
    {"texts",
     "37 36 36 36 36 36 40 43 42 42 37 39 37 41 38 36 "
     "37 34 33 33 33 33 37 37 34 33 33 36 37 35 36 34 "
     "38 36 32 32 32 32 35 42 43 42 36 35 36 39 35 34 "
     "37 37 31 31 31 31 32 36 35 36 35 33 33 38 38 31 "
     "40 39 36 30 30 30 31 33 34 38 37 33 33 35 31 30 "
     "34 28 30 28 28 28 31 30 30 30 30 30 30 30 30 30 "
     "36 42 43 27 27 27 28 27 27 30 27 27 26 30 27 27 "
     "40 43 36 50 26 26 27 26 26 45 44 45 45 31 26 26 "
     "28 36 32 37 25 25 26 25 25 24 25 25 25 25 25 25 "
     "24 24 24 24 24 24 25 24 24 24 24 24 24 24 24 24"},
};

TEST_F(GalleryTest, pagesLookAsTheyDid) {
    constexpr int kWidth = 667, kHeight = 375, kColumns = 16, kRows = 10, kFirstRow = 40, kField = 30;
    platform::Window window;
    std::string problem;
    ASSERT_TRUE(window.open("gallery", {.width = kWidth, .height = kHeight}, true, problem)) << problem;
    screen() = Screen::of(kWidth, kHeight);
    for (const Grid& grid : kGrids) {
        world.loadScene(grid.page);
        world.run(1);
        DrawList list;
        paintWorld(world, list);
        auto pixels = window.renderer().picture(list, kWidth, kHeight);
        std::string seen;
        for (int row = 0; row < kRows; ++row)
            for (int column = 0; column < kColumns; ++column) {
                int sum = 0;
                for (int y = 0; y < kField; ++y)
                    for (int x = 0; x < kField; ++x) {
                        int at = (kFirstRow + row * kField + y) * kWidth + 14 + column * 40 + x;
                        std::uint32_t p = pixels[static_cast<std::size_t>(at)];
                        sum += static_cast<int>((p & 255) + (p >> 8 & 255) + (p >> 16 & 255));
                    }
                seen += join(seen.empty() ? "" : " ", sum * 99 / (kField * kField * 3 * 255));
            }
        auto was = split(grid.fields, ' '), is = split(seen, ' ');
        int off = was.size() == is.size() ? 0 : 1;
        for (std::size_t i = 0; i < is.size() && i < was.size(); ++i)
            off += std::abs(parseInt(was[i]).value_or(0) - *parseInt(is[i])) > 5;
        EXPECT_EQ(off, 0) << grid.page << " is now\n" << seen;
    }
}
}  // namespace
