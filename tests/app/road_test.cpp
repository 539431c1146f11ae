// The road that every player goes: menu, battle, result, menu, and again.
#include "app/Game.h"
#include "app/LoadingController.h"
#include "battle/ai/AIManager.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/session/GameManagerController.h"
#include "engine/base/Log.h"
#include "engine/controls/CanvasGroup.h"
#include "profile/PlayerData.h"
#include "support/Player.h"

using namespace engine;

namespace {

class Road : public testing::Test {
protected:
    template <class Condition>
    testing::AssertionResult comes(Condition condition, float longest = 30) {
        for (double end = world.time() + longest; !condition(); world.step())
            if (world.time() > end) return testing::AssertionFailure() << "in scene " << world.sceneName();
        return testing::AssertionSuccess();
    }
    bool isOpen(std::string_view scene) {
        return world.sceneName() == scene && LoadingController::Instance->CanvasGroup_CP->alpha() == 0;
    }
    GameManagerController& battle() { return *GameManagerController::Instance; }
    void destroyTheirCastle() {
        battle()
            .host()
            ->GetKingdom(AIManager::ClientID)
            ->GetMainPillar()
            .IBattleObjectInjure(1'000'000, false, SOLDIER_RACE::NONE, SOLDIER_CLASS::NONE, battle().GetClientID(), 0,
                                 0, 0);
    }

    World world;
    World::Use use{world};
};

}  // namespace

TEST_F(Road, LeadsFromBattleToBattle) {
    startGame(world);
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
    EXPECT_EQ(player::text("TrophyTxt"), "0");
    for (int round = 1; round <= 2; ++round) {
        for (int i = 0; i < 3; ++i) player::press(player::find("PracticeBtn")->rectangle()->worldBounds().center());
        ASSERT_TRUE(comes([&] { return isOpen("GameScene"); }));
        ASSERT_TRUE(comes([&] { return battle().Pace.BattleTimeManager.Running; }));

        destroyTheirCastle();
        auto buttonsShow = [&] {
            SceneObject* buttons = world.find("BtnPanel");
            return buttons && buttons->component<CanvasGroup>()->alpha() == 1;
        };
        ASSERT_TRUE(comes(buttonsShow));
        const std::string won = player::text("TrophyTxt");
        player::press("OkBtn");
        ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
        EXPECT_EQ(won, "+25");
        EXPECT_EQ(player::text("TrophyTxt"), text(25 * round));
    }
}

TEST_F(Road, LeadsHomeWhenTheOtherPlayerHasGone) {
    startGame(world, "GameScene");
    world.step();
    ASSERT_TRUE(comes([&] { return battle().Pace.BattleTimeManager.Running; }));
    battle().OnOtherPlayerDisconnect();
    world.run(1);
    player::press("OkBtn");
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
}

TEST_F(Road, TheNewestWishWinsAndNothingHangs) {
    startGame(world);
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
    LoadingController& loading = *LoadingController::Instance;
    loading.LoadingScene("GameScene");
    world.run(0.1f);
    loading.LoadingScene("Menu");
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
    world.run(1);
    EXPECT_TRUE(isOpen("Menu"));

    engine::log::Capture lines;
    loading.LongestWait = 1;
    loading.LoadingScene("TutorialGameScene");  // which has no battle yet
    ASSERT_TRUE(comes([&] { return world.sceneName() == "TutorialGameScene"; }));
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
}
