// The land behind a battle: its weather, and what lives there.
#include <gtest/gtest.h>

#include <set>

#include "battle/client/BackgroundController.h"
#include "battle/client/BackgroundSpawner.h"
#include "engine/templates/Template.h"

using namespace engine;

namespace {

// One battle's scenery after another, each with other dice.
struct Scenery {
    explicit Scenery(std::uint64_t seed) : world({.seed = seed}) {}
    World world;
    // Members are made in the order of their declaration: first the world, then its use as the
    // current one, then the land, whose spawn() is not told which world to take.
    World::Use use{world};
    BackgroundController& land =
        *load<Template>("layouts/battle/background")->spawn().component<BackgroundController>();
};

}  // namespace

TEST(SceneryTest, WeatherFitsBothLands) {
    const std::pair<MINI_MAP, MINI_MAP> lands[] = {
        {MINI_MAP::HOLLY, MINI_MAP::VOLCANO}, {MINI_MAP::HOLLY, MINI_MAP::ICE}, {MINI_MAP::ICE, MINI_MAP::SMUG}};
    std::string seen;
    for (const auto& [home, enemy] : lands) {
        std::set<std::string> weathers;
        // The set holds each name once and in alphabetical order, so the text at the end does not
        // depend on which seed gave which weather.
        for (std::uint64_t seed = 1; seed <= 12; ++seed) {
            Scenery scenery(seed);
            // A new child goes to the end, so the count from before is its index: with 5 children
            // the weather becomes child(5).
            const int before = scenery.land.object().childCount();
            scenery.land.CreateWeather(home, enemy);
            ASSERT_EQ(scenery.land.object().childCount(), before + 1);
            weathers.insert(scenery.land.object().child(before)->name());
        }
        for (const std::string& weather : weathers) seen += weather + " ";
        seen += "| ";
    }
    EXPECT_EQ(seen, "Rain Sunshine | Snow Sunshine | Snow Sunshine | ");
}

TEST(SceneryTest, AnimalsRunBetweenTheirPlacesAndCloudsComeAgain) {
    Scenery scenery(1);
    scenery.land.Initialize();
    Squirrel& squirrel = *scenery.land.object().find<Squirrel>();
    FlyingCloud& cloud = *scenery.land.object().find<FlyingCloud>();
    // Starts just inside the limit of 8 that the loop checks in every frame.
    cloud.object().setX(7.9f);
    const float home = squirrel.object().position().x, away = home + squirrel.Way.x;
    std::string ways;
    float x = home;
    for (float time = 0; time < 120; time += 0.02f) {
        scenery.land.UpdateBackgroundController(0.02f);
        scenery.world.step();
        const float now = squirrel.object().position().x;
        ASSERT_GE(now, home - 0.001f);
        ASSERT_LE(now, away + 0.001f);
        ASSERT_LE(std::abs(cloud.object().position().x), 8);
        // A frame without movement is skipped, so x keeps the last place that differed and a rest
        // does not count as a turn.
        if (now == x) continue;
        const char way = now > x ? '>' : '<';
        ASSERT_EQ(squirrel.object().localScale().x < 0, way == '>') << time;  // its picture looks to the left
        // Adds a sign only when the direction changes. However many frames a run takes, "><>"
        // means there, back and off again.
        if (ways.empty() || ways.back() != way) ways += way;
        x = now;
    }
    EXPECT_TRUE(ways.starts_with("><>")) << ways;
    EXPECT_GT(cloud.object().position().x, -8);
}
