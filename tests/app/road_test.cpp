// The road that every player goes: menu, battle, result, menu, and again.
#include <set>

#include "support/Road.h"
#include "engine/base/Log.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/pictures/Figure.h"
#include "engine/pictures/SpriteSet.h"
#include "engine/templates/Template.h"
#include "profile/PlayerData.h"

using namespace engine;

TEST_F(Road, LeadsFromBattleToBattle) {
    begin();
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
    EXPECT_EQ(player::text("TrophyTxt"), "0");
    auto loaded = [&] {
        std::set<std::string> names;
        for (const auto& one : world.part<Resources>().loaded<Template>()) names.insert(one->path());
        for (const auto& figure : world.part<Resources>().loaded<Figure>()) names.insert(figure->look->name);
        return names;
    };
    const std::set<std::string> atFirst = loaded();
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
        std::vector<std::string> left;  // by the battle
        std::ranges::set_difference(loaded(), atFirst, std::back_inserter(left));
        EXPECT_EQ(left, std::vector<std::string>());
    }
}

// In the fight, or while the loading screen still covers the battle.
TEST_F(Road, LeadsHomeWhenTheOtherPlayerHasGone) {
    begin();
    const int& trophies = PlayerData::Instance->PlayerDataFile.TrophyEXP;
    for (bool isFighting : {true, false}) {
        LoadingController::Instance->LoadingScene("GameScene");
        ASSERT_TRUE(comes([&] {
            const GameManagerController* battle = GameManagerController::Instance;
            return battle && battle->IsSetUp && (!isFighting || battle->Pace.BattleTimeManager.Running);
        }));
        const int before = trophies;
        battle().OnOtherPlayerDisconnect();
        ASSERT_TRUE(comes([&] { return isOpen("GameScene"); }));
        world.run(1);
        EXPECT_EQ(trophies, before);  // he has not read yet that he has won
        player::press("OkBtn");
        ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
        EXPECT_EQ(trophies, before + 25);
    }
}

TEST_F(Road, TheNewestWishWinsAndNothingHangs) {
    begin();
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
    world.setSceneBuilder([](World&, const std::string&) {});
    loading.LoadingScene("GameScene");  // where no battle comes
    ASSERT_TRUE(comes([&] { return world.sceneName() == "GameScene"; }));
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
}
