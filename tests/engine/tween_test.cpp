#include "engine/scene/Tween.h"

#include <gtest/gtest.h>

#include "engine/scene/World.h"

using namespace engine;

namespace {
struct TweenTest : testing::Test {
    World world;
    SceneObject& o = world.create("o");
    float x() { return o.localPosition().x; }
};
}  // namespace

TEST_F(TweenTest, ShowsItsStartFirstAndEndsExactly) {
    int ended = 0;
    o.setLocalPosition({5, 2, 3});
    tween::moveLocalX(o, 1, 0.1f).from(0.0f).then([&] { ++ended; });
    EXPECT_EQ(x(), 5);
    world.step();
    EXPECT_EQ(x(), 0);
    world.run(0.08f);
    EXPECT_NEAR(x(), 0.8f, 1e-5f);
    EXPECT_EQ(ended, 0);
    world.step();
    EXPECT_EQ(o.localPosition().x, 1);
    EXPECT_EQ(o.localPosition().z, 3);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(tween::isTweening(o));
}

TEST_F(TweenTest, ReadsItsStartWhenTheDelayIsOver) {
    tween::moveLocalX(o, 10, 0.1f).delay(0.1f);
    EXPECT_TRUE(tween::isTweening(o));
    world.run(0.06f);
    o.setLocalPosition({4, 0, 0});
    world.run(0.06f);
    EXPECT_EQ(x(), 4);
}

TEST_F(TweenTest, EndsLikeItBeganThereAndBack) {
    tween::moveLocalX(o, 1, 0.1f).thereAndBack();
    world.run(0.12f);
    EXPECT_NEAR(x(), 1, 1e-4f);
    world.run(0.12f);
    EXPECT_EQ(x(), 0);
    tween::moveLocalX(o, 1, 0.1f).thereAndBack(Tween::kForever);
    world.run(10);
    EXPECT_TRUE(tween::isTweening(o));
}

TEST_F(TweenTest, CancelIsSilentFinishIsNot) {
    int ended = 0;
    tween::moveLocalX(o, 1, 0.1f).then([&] { ++ended; });
    tween::cancel(o);
    world.run(0.2f);
    EXPECT_EQ(ended, 0);
    Tween& t = tween::moveLocalX(o, 1, 9).then([&] { ++ended; });
    t.finish();
    EXPECT_EQ(x(), 1);
    EXPECT_EQ(ended, 1);
    tween::moveLocalX(o, 7, 0).then([&] { ++ended; });
    EXPECT_EQ(x(), 1);  // never inside the call
    world.step();
    EXPECT_EQ(x(), 7);
    EXPECT_EQ(ended, 2);
}

TEST_F(TweenTest, EndsInSilenceWithItsObject) {
    int calls = 0;
    Ref<Tween> tween(tween::moveX(o, 5, 1).then([&] { ++calls; }));
    o.destroy();
    world.step();
    ASSERT_TRUE(tween);
    EXPECT_TRUE(tween->isOver());
    tween->finish();
    world.run(2);
    EXPECT_EQ(calls, 0);
}

TEST_F(TweenTest, TheLaterOfTwoWins) {
    tween::moveLocalX(o, 1, 0.1f);
    tween::moveLocalX(o, 100, 0.1f);
    world.run(0.2f);
    EXPECT_EQ(x(), 100);
}

TEST_F(TweenTest, GoesOnWhileTheGameStandsStillIfAsked) {
    SceneObject& p = world.create("p");
    tween::moveLocalX(o, 1, 0.1f);
    tween::moveLocalX(p, 1, 0.1f).unscaled();
    world.setTimeScale(0);
    world.run(1);
    EXPECT_EQ(x(), 0);
    EXPECT_EQ(p.localPosition().x, 1);
}

TEST_F(TweenTest, ASequencePassesUnusedTimeOn) {
    std::string seen;
    tween::sequence(o)
        .append(tween::moveLocalX(o, 1, 0.03f).then([&] { seen += "a"; }))
        .append(tween::moveLocalX(o, 2, 0.03f).then([&] { seen += "b"; }))
        .join(tween::moveLocalY(o, 5, 0.01f))
        .wait(0.04f)
        .call([&] { seen += "c"; })
        .then([&] { seen += "end"; });
    world.run(0.06f);
    EXPECT_EQ(seen, "a");
    EXPECT_NEAR(x(), 1.3333f, 1e-3f);
    world.step();
    EXPECT_EQ(seen, "ab");
    EXPECT_EQ(o.localPosition().y, 5);
    world.run(0.04f);
    EXPECT_EQ(seen, "abcend");
}

TEST_F(TweenTest, EveryEaseMeetsItsEnds) {
    for (int i = 0; i < enumCount<Ease>; ++i) {
        Ease kind = static_cast<Ease>(i);
        EXPECT_NEAR(ease(kind, 0.0001f), 0, 0.02f) << enumName(kind);
        EXPECT_NEAR(ease(kind, 0.9999f), 1, 0.02f) << enumName(kind);
    }
}

TEST_F(TweenTest, FollowsACurve) {
    tween::moveAlong(o, {{0, 0}, {0, 1}, {2, 1}, {2, 0}, {2, -1}, {4, -1}, {4, 0}}, 0.4f);
    world.run(0.12f);
    EXPECT_EQ(o.position(), Vec3(1, 0.75f));
    world.run(0.4f);
    EXPECT_EQ(o.position(), Vec3(4, 0));
}
