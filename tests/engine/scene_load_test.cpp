/*
 * Loads scenes in the background and checks when the world changes over to them. A load asked for
 * with false gets ready but waits for isAllowed.
 */
#include "engine/templates/SceneLoad.h"

#include <gtest/gtest.h>

namespace engine {

TEST(SceneLoad, WaitsUntilItIsAllowed) {
    World world;
    auto load = loadSceneAsync(world, "Menu", false);
    EXPECT_EQ(load->progress(), 0);
    world.run(0.1f);
    // Ready, yet the world still has its old, empty name.
    EXPECT_EQ(load->progress(), 1);
    EXPECT_EQ(world.sceneName(), "");
    load->isAllowed = true;
    world.step();
    EXPECT_TRUE(load->isDone());
    EXPECT_EQ(world.sceneName(), "Menu");

    auto late = loadSceneAsync(world, "Battle", false);
    // Allowed by default, and it goes on though nobody keeps the returned load. Of both scenes the
    // one asked for last stays, even if the earlier one was held back.
    loadSceneAsync(world, "Shop");
    late->isAllowed = true;
    world.run(0.1f);
    EXPECT_TRUE(late->isDone());
    EXPECT_EQ(world.sceneName(), "Shop");
}

}  // namespace engine
