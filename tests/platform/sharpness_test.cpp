#include "platform/Sharpness.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {

// A phone that needs so many seconds to paint all pixels of its display, and shows 60 pictures a second at most.
float partAfter(double seconds, double toPaintAll, double atLeast = 1.0 / 60) {
    platform::Sharpness sharpness;
    for (double now = 0; now < seconds;) {
        const double between = std::max(atLeast, toPaintAll * sharpness.part() * sharpness.part());
        sharpness.count(between, 0.002, 0.4f);
        now += between;
    }
    return sharpness.part();
}

TEST(Sharpness, paintsAsManyPixelsAsThePhoneManages) {
    EXPECT_EQ(partAfter(60, 0.012), 1);
    EXPECT_NEAR(partAfter(60, 0.030), 0.8f, 0.01f);
    EXPECT_NEAR(partAfter(60, 0.050), 0.64f, 0.01f);
    EXPECT_NEAR(partAfter(60, 0.200), 0.4f, 0.01f);  // no coarser, however slow
    EXPECT_EQ(partAfter(60, 0.012, 1.0 / 30), 1);    // it saves its battery; fewer pixels wouldn't help
}

}  // namespace
