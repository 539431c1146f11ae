// The battlefield's own rules: where teams may stand, how the limit line travels, how bodies push each other.
#include <gtest/gtest.h>

#include "battle/model/FieldGeometry.h"
#include "battle/model/VornPhysicsBody.h"
#include "battle/session/DeployLimitLine.h"
#include "engine/base/Text.h"

using engine::Vec2;
using engine::Vec3;

// With 0 as the last argument, the right edge of a team may reach x 0. A team 1 wide at -0.1 would
// reach to 0.4, so its centre moves to -0.5. The other cases pull a corner and a lower edge inside
// in the same way.
TEST(Field, PullsATeamInside) {
    const FieldGeometry& field = FieldGeometry::get();
    struct {
        Vec2 position, placed;
    } cases[] = {
        {{-3, 0}, {-3, 0}}, {{-0.1f, 0}, {-0.5f, 0}}, {{-6.5f, 2.9f}, {-5.7f, 2.2f}}, {{-1, -2.2f}, {-1, -1.6f}}};
    for (const auto& c : cases) EXPECT_EQ(field.placeInField(c.position, {1, 1}, 0), c.placed);
    // Only what is near enough is pulled: -6.5 above is moved, while -7 here gives no place at
    // all.
    for (Vec2 outside : {Vec2{0.6f, 0}, {-7, 0}, {-3, 3.5f}})
        EXPECT_FALSE(field.placeInField(outside, {1, 1}, 0)) << outside.x;
}

TEST(Field, TheGateLetsOneUnitThrough) {
    const FieldGeometry& field = FieldGeometry::get();
    // One gate in each half, both at height 0.5. A unit of size 1.2 fits through, and a level line
    // through the gate is free, but the same line at height 2 meets the fence.
    for (float x : {-2.85f, 2.9f}) {
        EXPECT_FALSE(field.CheckSoldierIntersectWithFence({x, 0.5f}, 1.2f));
        EXPECT_FALSE(field.CheckLineIntersectWithFence({x - 1, 0.5f}, {x + 1, 0.5f}));
        EXPECT_TRUE(field.CheckLineIntersectWithFence({x - 1, 2}, {x + 1, 2}));
    }
}

TEST(LimitLine, FollowsTheFighting) {
    using Side = DeployLimitLine::Side;
    // A side without a Front of its own counts as not fighting. Both fronts are given on one axis,
    // with home on the left, so a negative target lies in the home half.
    const Side idle, noWall{.WallStands = false}, lost{.CastleStands = false, .WallStands = false};
    auto army = [](Side side, float front) {
        side.Front = front;
        return side;
    };
    struct {
        const char* what;
        Side home, enemy;
        float target;
    } cases[] = {
        {"nobody fights", idle, idle, 0},
        {"nobody fights, the own wall has fallen", noWall, idle, -1},
        {"the own army pushes it", army(idle, 1.5f), army(idle, 1.2f), 1.5f},
        {"not past the enemy wall", army(idle, 2.8f), idle, 2.2f},
        {"nor past the castle", army(idle, 5), noWall, 4.2f},
        {"the enemy pushes it back", idle, army(idle, -1), -1},
        {"to the own army if that is farther", army(idle, -0.5f), army(idle, -1), -0.5f},
        {"not past the own wall", idle, army(idle, -4), -2.2f},
        {"after the wall, up to the castle", noWall, army(idle, -5), -4.2f},
        {"the enemy has lost everything", army(idle, 6), lost, 6},
    };
    for (const auto& c : cases) {
        DeployLimitLine line(1);
        // 1000 steps of 0.02 are 20 seconds; at speed 1 even the farthest target, 6, is reached
        // long before, so the line must also stay there.
        for (int i = 0; i < 1000; ++i) line.update(c.home, c.enemy, 0.02f);
        EXPECT_FLOAT_EQ(line.LimitPos, c.target) << c.what;
    }

    DeployLimitLine line(1);
    // Half a second at speed 1 moves the line by 0.5, although the army stands at 1.5.
    line.update(army(idle, 1.5f), idle, 0.5f);
    EXPECT_FLOAT_EQ(line.LimitPos, 0.5f);
    line.update(army(idle, 1.05f), idle, 0.02f);
    EXPECT_FLOAT_EQ(line.LimitPos, 1.05f);  // an advancing army takes the last bit at once
    // On the way back the line keeps to its speed: 1.05 less 0.5 leaves 0.55.
    line.update(idle, idle, 0.5f);
    EXPECT_FLOAT_EQ(line.LimitPos, 0.55f);
}

namespace {
// A circle of mass 1 and radius 0.5 that keeps its own position and velocity. The body points back
// to the Ball, so a Ball must not be copied or moved.
struct Ball : CustomPhysics::IPhysicsBody {
    Ball(Vec3 position, Vec3 velocity, float restitution = 0.5f)
        : position(position),
          velocity(velocity),
          body(CustomPhysics::PHYSICS_BODY_TYPE::CIRCLE, this, 1, restitution, 0.5f, {}, {}, SOLDIER_RACE::HUMAN,
               SOLDIER_CLASS::AXE) {}
    Vec3 GetPhysicsBodyVelocity() const override { return velocity; }
    void SetPhysicsBodyVelocity(Vec3 v, SOLDIER_CLASS) override { velocity = v; }
    void AddImpulsePhysicForce(Vec3 v) override { velocity += v; }
    Vec3 GetPhysicsBodyPosition() const override { return position; }
    Vec3 position, velocity;
    CustomPhysics::VornPhysicsBody body;
};
}  // namespace

TEST(Physics, BallsBounceWhenTheyMeet) {
    Ball a({0, 0}, {2, 0}), b({1, 0}, {}, 0.2f);  // they just touch
    // One call changes both balls. With equal masses and the smaller restitution, 0.2, the impulse
    // is (1 + 0.2) * 2 / 2 = 1.2, which leaves 0.8 of 2 for the first and gives 1.2 to the second.
    a.body.UpdatePhysics(0, b.body);
    EXPECT_EQ(a.velocity, Vec3(0.8f, 0));
    EXPECT_EQ(b.velocity, Vec3(1.2f, 0));
    b.body.UpdatePhysics(0, a.body);  // now they part
    EXPECT_EQ(b.velocity, Vec3(1.2f, 0));
    // The first ball still moves towards this one, so it is the gap of 0.01 alone that prevents a
    // bounce.
    Ball far({1.01f, 0}, {});
    a.body.UpdatePhysics(0, far.body);
    EXPECT_EQ(far.velocity, Vec3());

    // No owner stands behind the wall, so the body must do without one. The ball below reaches x
    // 0.9 and overlaps it.
    CustomPhysics::VornPhysicsBody wall(CustomPhysics::PHYSICS_BODY_TYPE::AABB, nullptr, 100000, 0, 0, {0.4f, 1.2f},
                                        {1, 0}, SOLDIER_RACE::NONE, SOLDIER_CLASS::NONE);
    Ball c({0.4f, 0}, {1, 0});
    c.body.UpdatePhysics(0, wall);
    EXPECT_LE(c.velocity.x, 0.7f);
}

TEST(Physics, AnExplosionPushesAway) {
    // The push is 3 for each unit that is missing to the radius of 2: (2 - 1) * 3 = 3 at distance
    // 1, and 2 * 3 = 6 in the centre, where there is no direction and the ball goes up. At
    // distance 3 nothing arrives.
    struct {
        Vec3 at, pushed;
    } cases[] = {{{1, 0}, {3, 0}}, {{0, 0}, {0, 6}}, {{0, -3}, {}}};
    for (const auto& c : cases) {
        Ball ball(c.at, {});
        ball.body.AddImpulseRadiusForce({}, 2, 3);
        EXPECT_EQ(ball.velocity, c.pushed) << c.at.x << " " << c.at.y;
    }
}
