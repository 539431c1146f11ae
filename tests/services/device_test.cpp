#include <gtest/gtest.h>

#include "services/DeviceUtil.h"

using engine::World;

TEST(Device, NamesTheShapeOfItsDisplay) {
    EXPECT_TRUE(VornUtil::Is16x9Resolution({1776, 1000}));
    EXPECT_FALSE(VornUtil::Is16x9Resolution({1280, 800}));
}

TEST(Device, NamesTheTimeForAnalytics) {
    World world;
    World::Use use(world);
    struct {
        int hour, minute, second;
        const char* text;
    } cases[] = {{9, 15, 0, "09_00"}, {9, 16, 0, "09_30"}, {9, 45, 0, "10_00"}, {23, 50, 0, "24_00"}};
    for (const auto& c : cases) {
        world.clock().set(engine::DateTime::of(2024, 5, 1, c.hour, c.minute, c.second));
        EXPECT_EQ(VornUtil::GetTimeZoneAnalytic(), c.text);
    }
    world.clock().set(engine::DateTime::of(2024, 5, 1), engine::TimeSpan::hours(5.5));
    EXPECT_EQ(VornUtil::GetGMTTimeWithStringFormat(), "17");
}
