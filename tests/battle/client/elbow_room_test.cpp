// Units that fight or march on one spot are drawn apart, and only drawn.
#include <gtest/gtest.h>

#include <map>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/ShownBattle.h"
#include "names/UnitClass.h"

namespace {

using engine::Vec2;

// Two places are kept apart here: object().position() is where a unit really stands, and shown()
// is where it is drawn.
struct ElbowRoomTest : testing::Test, ShownBattle {
    ClientSoldier& fighter(Vec2 place, bool isHome, SOLDIER_CLASS kind = SOLDIER_CLASS::SWORDMAN) {
        ClientKingdom& side = isHome ? *views().HomeKingdom() : *views().EnemyKingdom();
        ClientTeamSoldier& team = side.AddNewTeam(unitClass(kind).Race, kind, 1, place);
        ClientSoldier& unit = *team.Soldiers[0];
        // The soldier is placed itself, since it need not stand on its team's spot, and the tests
        // compare with this exact place.
        unit.SetPositionAndVelocity(place, {});
        unit.SetFindState();
        return unit;
    }
    static Vec2 shown(const ClientSoldier& unit) { return unit.GetShownPlace().xy(); }
};

TEST_F(ElbowRoomTest, TellsACrowdApartWithoutMovingIt) {
    std::vector<std::pair<ClientSoldier*, Vec2>> crowd;
    // Six units in two columns, home on the left and enemies on the right. Units 0 and 2 stand
    // only 0.04 apart, yet every pair has to be drawn more than 0.2 apart.
    for (int i = 0; i < 6; ++i) {
        const Vec2 place{i % 2 ? 0.1f : -0.1f, 0.02f * static_cast<float>(i)};
        crowd.emplace_back(&fighter(place, i % 2 == 0), place);
    }
    world.run(1);
    for (std::size_t i = 0; i < crowd.size(); ++i) {
        const auto& [unit, place] = crowd[i];
        EXPECT_EQ(unit->object().position().xy(), place);
        EXPECT_LE(distance(shown(*unit), place), ElbowRoom::kFarthest + 0.001f);
        for (std::size_t j = i + 1; j < crowd.size(); ++j) {
            EXPECT_GT(distance(shown(*unit), shown(*crowd[j].first)), 0.2f) << i << " and " << j;
            // Who is drawn higher up has the larger z and so lies behind; the order follows the
            // drawn places, not the real ones.
            const bool isUpper = shown(*unit).y > shown(*crowd[j].first).y;
            EXPECT_EQ(isUpper, unit->Body->position().z > crowd[j].first->Body->position().z) << "who is in front";
        }
    }
}

TEST_F(ElbowRoomTest, FlyerDoesNotHideWhoStandsBehindIt) {
    const ClientSoldier &dragon = fighter({0, 0}, true, SOLDIER_CLASS::DRAGON), &man = fighter({0, 0.8f}, true);
    // Measured between the pictures, not the feet: the feet are 0.8 apart, but the dragon is drawn
    // well above its own, which brings the two within 0.4.
    auto apart = [&] { return distance(dragon.GetMeshRendererBound().center(), man.GetMeshRendererBound().center()); };
    ASSERT_LT(apart(), 0.4f);
    world.run(2);
    EXPECT_GT(apart(), 0.6f);
}

TEST_F(ElbowRoomTest, StaysAsideWhenItTurnsAndComesBackWhenItIsAlone) {
    ClientSoldier &unit = fighter({-0.1f, 0}, true), &enemy = fighter({0.1f, 0}, false);
    world.run(1);
    const Vec2 before = shown(unit);
    ASSERT_LT(before.x, -0.2f);
    unit.SetTarget({-1, 0}, {}, nullptr);  // turns round
    // No frame has run since the turn, so any difference would be a jump.
    EXPECT_EQ(shown(unit), before);

    // Gives the unit time to walk off, so that nothing pushes the enemy any more.
    world.run(15);
    EXPECT_LT(distance(shown(enemy), enemy.object().position().xy()), 0.06f);
}

TEST_F(ElbowRoomTest, WhoHasFoundRoomStandsStill) {
    const std::array men{&fighter({-0.1f, 0}, true), &fighter({0.1f, 0}, false), &fighter({0.2f, 0.1f}, false)};
    for (ClientSoldier* man : men) man->State = SOLDIER_STATE::ATTACK;
    world.run(4);
    for (const ClientSoldier* man : men) {
        const Vec2 from = shown(*man);
        float way = 0;
        for (int frame = 0; frame < 25; ++frame) {
            const Vec2 before = shown(*man);
            world.step();
            way += distance(before, shown(*man));
        }
        // The way gone is compared with the distance reached. A unit that trembles 0.02 out and
        // back has gone 0.04 and got nowhere, which is too much; a slow drift in one direction
        // passes.
        EXPECT_LT(way, distance(from, shown(*man)) + 0.01f);
    }
}

TEST_F(ElbowRoomTest, NobodyIsSeenRunningBackwards) {
    ClientSoldier& runner = fighter({-0.2f, 0}, true);
    // Three enemies in its way push it back, yet the drawn x has to grow in every single frame.
    for (float y : {-0.1f, 0.0f, 0.1f}) fighter({0, y}, false);
    runner.SetTarget({2, 0}, {}, nullptr);
    for (int frame = 0; frame < 15; ++frame) {
        const float before = shown(runner).x;
        world.step();
        EXPECT_GT(shown(runner).x, before);
    }
}

TEST_F(ElbowRoomTest, NextLifeBeginsInItsPlace) {
    ClientSoldier& unit = fighter({0, 0}, true);
    fighter({0.1f, 0}, false);
    world.run(1);
    ASSERT_NE(shown(unit), Vec2());
    views().HomeKingdom()->RemoveTeamFromKingdom(unit.TeamID);
    ClientSoldier& again = fighter({-2, 0}, true);
    // The same object is handed out again, so the shift from its former life must be gone at once,
    // before a frame runs.
    ASSERT_EQ(&again, &unit);
    EXPECT_EQ(shown(again), Vec2(-2, 0));
}

TEST_F(ElbowRoomTest, NobodyIsPushedIntoTheWallHeStrikes) {
    const float wall = views().EnemyKingdom()->GetWall()->object().position().x;
    ClientSoldier& first = fighter({wall - 0.4f, 0.5f}, true);
    const ClientSoldier &second = fighter({wall - 0.5f, 0.5f}, true), &third = fighter({wall - 0.6f, 0.5f}, true);
    fighter({wall - 0.7f, 0.5f}, false);  // pushes from behind
    world.run(2);
    // The others push it towards the wall, but it may not be drawn nearer to it than it really
    // stands; room has to be found up and down instead.
    EXPECT_LE(shown(first).x, wall - 0.4f + 0.001f);
    for (const ClientSoldier* other : {&second, &third})
        EXPECT_GT(std::abs(shown(first).y - shown(*other).y), 0.3f) << "they fan out along it";
}

// Such as a summoner at work.
TEST_F(ElbowRoomTest, WhoStandsInTheGateIsNotPushedOntoTheWall) {
    const float wall = views().HomeKingdom()->GetWall()->object().position().x;
    const ClientSoldier& unit = fighter({wall - 0.25f, 0.9f}, true);
    // All three stand below the unit and push it upwards from 0.9, towards the wall beside the
    // gate.
    for (float y : {0.5f, 0.6f, 0.7f}) fighter({wall - 0.25f, y}, true);
    world.run(2);
    EXPECT_LT(shown(unit).y, 1);
}

// A team comes along the wall and is wider than its gate.
TEST_F(ElbowRoomTest, NobodyWalksOverHisOwnWall) {
    for (bool isHome : {true, false}) {
        ClientKingdom& side = isHome ? *views().HomeKingdom() : *views().EnemyKingdom();
        const float wall = side.GetWall()->object().position().x, ahead = isHome ? 1 : -1;
        ClientTeamSoldier& team =
            side.AddNewTeam(SOLDIER_RACE::UNDEAD, SOLDIER_CLASS::SKELETON, 3, {wall - ahead, 1.9f});
        ASSERT_GT(team.Soldiers.size(), 5u);
        team.SetMarchingState();
        std::map<const ClientSoldier*, float> last;  // where it was
        int stops = 0;                               // frames in which somebody who walks out gets no farther
        // Along the wall behind it, down to the gate, then out. Only the last goal lies ahead of
        // the wall, so stops count only there, one for each unit that stands in a frame.
        for (const Vec2 goal : {Vec2{wall - 0.4f * ahead, 1.9f}, {wall - 0.3f * ahead, 0.5f}, {wall + ahead, 0.5f}}) {
            team.SetTarget(nullptr, goal);
            const bool isWalkingOut = (goal.x - wall) * ahead > 0;
            for (int frame = 0; frame < 500 && distance(team.object().position().xy(), goal) > 0.02f; ++frame) {
                world.step();
                for (const ClientSoldier* unit : team.Soldiers) {
                    const Vec2 feet = shown(*unit);
                    stops += isWalkingOut && std::abs(feet.x - last[unit]) < 0.001f;
                    last[unit] = feet.x;
                    // This close to the wall, y has to lie between -0.15 and 1.25; farther away it
                    // is free.
                    if (std::abs(feet.x - wall) < 0.15f) {
                        EXPECT_NEAR(feet.y, 0.55f, 0.7f) << "between the fences";
                    }
                }
            }
        }
        EXPECT_LT(stops, 20);
        side.RemoveTeamFromKingdom(team.TeamID);
    }
}

}  // namespace
