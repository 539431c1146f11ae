#include <gtest/gtest.h>

#include "names/VornUtil.h"

using engine::Vec2;

TEST(Utilities, ColoursEveryMarker) {
    EXPECT_EQ(VornUtil::CreateRichTextColorString("#/#", "#", "5", engine::Color::rgb(0xFF8000).withAlpha(0)),
              "<color=#FF8000>5</color>/<color=#FF8000>5</color>");
}

TEST(Utilities, CutsNumbersTowardsZero) {
    EXPECT_FLOAT_EQ(VornUtil::RoundFloatTo2Digit(0.999f), 0.99f);
    EXPECT_FLOAT_EQ(VornUtil::RoundFloatTo2Digit(-1.239f), -1.23f);
}

TEST(Utilities, CountsFramesAndComparesDirections) {
    EXPECT_EQ(VornUtil::convertTimeToFrames(1, 50), 50);
    EXPECT_EQ(VornUtil::convertTimeToFrames(1, 30), 29);  // as single precision has it
    EXPECT_TRUE(VornUtil::VectorsSameDirection({1, 2}, {2, 4}));
    EXPECT_FALSE(VornUtil::VectorsSameDirection({1, 2}, {-1, -2}));
}

TEST(Utilities, LineMeetsRectangle) {
    struct {
        Vec2 from, to;
        bool meets;
    } cases[] = {
        {{0.2f, 0.2f}, {0.8f, 0.4f}, true}, {{-1, 0.5f}, {0, 0.5f}, true},     {{-1, -1}, {2, 2}, true},
        {{0.5f, 3}, {0.5f, -3}, true},      {{-1, 0.9f}, {0.2f, 2.1f}, false},  // passes above a corner
        {{-1, 0.5f}, {-0.1f, 0.5f}, false}, {{2, 0}, {2, 1}, false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(VornUtil::CheckLineIntersectRectangle(c.from, c.to, {{0, 0}, {1, 1}}), c.meets)
            << c.from.x << " " << c.from.y;
}

TEST(Utilities, PlacesAndDirections) {
    auto circle = VornUtil::GetArrangePositionCircle(4, 2);
    ASSERT_EQ(circle.size(), 4u);
    EXPECT_NEAR(circle[1].y, 2, 1e-5);
    EXPECT_NEAR(circle[2].x, -2, 1e-5);
    // The tip stands above the line, whichever end comes first.
    EXPECT_EQ(VornUtil::GetThirdPointOfTriangle({0, 0}, {2, 0}, 0.5f), (Vec2{1, 0.5f}));
    EXPECT_EQ(VornUtil::GetThirdPointOfTriangle({2, 0}, {0, 0}, 0.5f), (Vec2{1, 0.5f}));
    EXPECT_NEAR(VornUtil::GetRotationAnim({1, 1}, {1, 3}), 90, 1e-4);
}
