// Two players fight on their own screens, and one of them goes, or nearly.
#include "battle/screen/GUIController.h"
#include "battle/session/OnlineBattle.h"
#include "engine/scene/Camera.h"
#include "engine/templates/Template.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"
#include "support/Player.h"

using namespace engine;

namespace {

// The loading screen is still coming down over the battle.
struct SlowLoading : ISceneLoader {
    // Only notes the name and loads nothing, so the battle's world stays there to be looked at.
    void LoadingScene(std::string_view name) override { asked += name; }
    std::string asked;
};

class LeftBattle : public testing::Test {
protected:
    // Waits until both devices fight. Then the loader is set once in the world of each device, as
    // the instance is reached through the world in use.
    LeftBattle() {
        EXPECT_TRUE(online.until([&] { return online.isFighting(); }));
        for (TestDevice* device : {&online.a, &online.b}) {
            World::Use use(device->world);
            ISceneLoader::Instance = &loading;
        }
    }

    // Declared before online, so it outlives the two worlds that point to it.
    SlowLoading loading;
    // The player's data are loaded before the layouts are spawned.
    OnlineBattle online{80, 95, [] {
                            World& world = World::current();
                            world.create("PlayerData").add<PlayerData>().LoadPlayerData();
                            world.create("Camera").add<Camera>();
                            for (const char* part : {"views", "deployment", "screen"})
                                load<Template>(join("layouts/battle/", part))->spawn();
                        }};
};

}  // namespace

TEST_F(LeftBattle, IsLeftInPeaceAndWonAtOnce) {
    // Counted from here, so that only what the leaving itself causes is held against it.
    const int failures = log::failureCount();
    {
        World::Use use(online.b.world);
        online.b.battle->ReturnToMenuFromGoToBackgroundState();
    }
    ASSERT_TRUE(online.until([&] { return !loading.asked.empty(); }));
    // The condition is never met, so this just runs both devices for another second, in which late
    // failures can show.
    online.until([] { return false; }, 1);
    EXPECT_EQ(log::failureCount(), failures);

    World::Use use(online.a.world);
    player::placeOf("OkBtn");  // which he may never press
    EXPECT_EQ(GameDataHelper::LoadPlayerData()->TrophyEXP, 25);
}

TEST_F(LeftBattle, ABadLineIsSaidAsLongAsItIsBad) {
    // The order matters: 900 must bring the notice up, and 50 must take it down again in the same
    // battle.
    for (int ping : {900, 50}) {
        online.a.service.pingTime = ping;
        online.until([] { return false; }, 2.5f);
        World::Use use(online.a.world);
        EXPECT_EQ(online.a.world.find("NetworkNotification") != nullptr, ping == 900) << ping;
    }
}
