#include "platform/desktop/SystemFonts.h"

#include <gtest/gtest.h>

// Every machine that runs the game has a font for these.
TEST(SystemFonts, WriteLettersThatStandOnTheBaseLine) {
    platform::SystemFonts fonts;
    const engine::Writing one = fonts.write("H", 40), three = fonts.write("HHH", 40), large = fonts.write("H", 80);
    EXPECT_NEAR(one.top - one.height, 0, 1);
    EXPECT_GT(one.top, 20);
    EXPECT_LT(one.top, 40);
    EXPECT_EQ(one.pixels.size(), static_cast<std::size_t>(one.width * one.height));
    EXPECT_NEAR(three.advance, 3 * one.advance, 1);
    EXPECT_GT(three.width, 2 * one.advance);
    EXPECT_NEAR(large.advance, 2 * one.advance, 1);
}
