// The road that every player goes: menu, battle, result, menu, and again.
#include <chrono>
#include <set>
#include <thread>

#include "app/SplashManagerController.h"
#include "engine/base/Log.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/pictures/Figure.h"
#include "engine/pictures/SpriteSet.h"
#include "engine/templates/Template.h"
#include "menu/shell/MatchSearch.h"
#include "menu/shell/Menu.h"
#include "online/client/AuthenticationController.h"
#include "online/client/CurrentWire.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/IdentityProvider.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"
#include "server/embedded/EmbeddedWire.h"
#include "support/OtherDevice.h"
#include "support/Road.h"

using namespace engine;

TEST_F(Road, LeadsFromBattleToBattle) {
    begin();
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
    EXPECT_EQ(player::text("TrophyTxt"), "0");
    // The names of all templates and figures loaded at this moment. As a set they are sorted,
    // which set_difference below requires of both sides.
    auto loaded = [&] {
        std::set<std::string> names;
        for (const auto& one : world.part<Resources>().loaded<Template>()) names.insert(one->path());
        for (const auto& figure : world.part<Resources>().loaded<Figure>()) names.insert(figure->look->name);
        return names;
    };
    const std::set<std::string> atFirst = loaded();
    for (int round = 1; round <= 2; ++round) {
        // Three presses in a row must still lead to a single battle; the trophies below grow by
        // just 25 in a round.
        for (int i = 0; i < 3; ++i) player::press(player::find("PracticeBtn")->rectangle()->worldBounds().center());
        ASSERT_TRUE(comes([&] { return isOpen("GameScene"); }));
        ASSERT_TRUE(comes([&] { return battle().Pace.BattleTimeManager.Running; }));

        destroyTheirCastle();
        // The panel exists before it can be seen clearly, so the wait is for full opacity and not
        // only for the object.
        auto buttonsShow = [&] {
            SceneObject* buttons = world.find("BtnPanel");
            return buttons && buttons->component<CanvasGroup>()->alpha() == 1;
        };
        ASSERT_TRUE(comes(buttonsShow));
        // Read before OkBtn is pressed, because the result goes with its scene.
        const std::string won = player::text("TrophyTxt");
        player::press("OkBtn");
        ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
        EXPECT_EQ(won, "+25");
        // The menu shows the sum: 25 after the first round and 50 after the second.
        EXPECT_EQ(player::text("TrophyTxt"), text(25 * round));
        std::vector<std::string> left;  // by the battle
        // What is loaded now and was not in the first menu. The list must be empty after each
        // round, or the memory would grow from battle to battle.
        std::ranges::set_difference(loaded(), atFirst, std::back_inserter(left));
        EXPECT_EQ(left, std::vector<std::string>());
        EXPECT_TRUE(log::isInfoEnabled());  // the opponent has nothing to say about it
    }
}

// His taps on the first picture begin nothing behind it.
TEST_F(Road, BeginsWithAPictureThatTakesAllTouches) {
    begin(SCENE_NAME::SPLASH);
    PlayerData::Instance->SavePlayerData();
    ASSERT_TRUE(comes([] { return SplashManagerController::Instance; }));
    int taps = 0;
    // The condition itself does the tapping: each time it is asked, it touches four places, until
    // the first picture is gone.
    ASSERT_TRUE(comes([&] {
        if (!SplashManagerController::Instance) return true;
        for (Vec2 place : {Vec2{667, 62}, Vec2{745, 76}, Vec2{745, 400}, Vec2{60, 200}}) {
            // Asked again before each press, as the picture can go between two of them. A later
            // tap would rightly reach the menu and spoil the checks below.
            if (SplashManagerController::Instance) player::press(place);
            ++taps;
        }
        return false;
    }));
    // More than 50 means at least 13 rounds of four, so the picture stood long enough for the test
    // to mean something.
    EXPECT_GT(taps, 50);
    world.run(1);
    // No search has begun, the tab is still that of the battle and no dialog is open: none of the
    // taps went through.
    EXPECT_FALSE(IMenuScene::Instance->screen()->GetTabStartBattleGUI()->IsSearchingBattle());
    EXPECT_TRUE(IMenuScene::Instance->screen()->CheckActiveTab(TAB_GUI::START_BATTLE));
    EXPECT_FALSE(IMenuScene::Instance->screen()->dialogs()->IsDialogActive());
}

TEST_F(Road, LeadsHomeWhenTheOtherPlayerHasGone) {
    begin();
    // A reference, so it follows the profile, while before keeps the number from the time of the
    // battle.
    const int& trophies = PlayerData::Instance->PlayerDataFile.TrophyEXP;
    LoadingController::Instance->LoadingScene("GameScene");
    ASSERT_TRUE(comes([&] { return isOpen("GameScene") && battle().Pace.BattleTimeManager.Running; }));
    const int before = trophies;
    battle().OnOtherPlayerDisconnect();
    world.run(1);
    // He may end the game instead of answering.
    EXPECT_EQ(GameDataHelper::LoadPlayerData()->TrophyEXP, before + 25);
    player::press("OkBtn");
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
    EXPECT_EQ(trophies, before + 25);
}

TEST_F(Road, TheNewestWishWinsAndNothingHangs) {
    begin();
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
    LoadingController& loading = *LoadingController::Instance;
    loading.LoadingScene("GameScene");
    world.run(0.1f);
    // The second wish comes while the first is still under way. The extra second after the menu
    // has opened shows that the battle does not follow late.
    loading.LoadingScene("Menu");
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
    world.run(1);
    EXPECT_TRUE(isOpen("Menu"));

    engine::log::Capture lines;
    // Shortens the patience of the loading screen, so that the test need not wait as long as a
    // player would.
    loading.LongestWait = 1;
    // Builds nothing, so the scene of the battle stays empty and never becomes ready.
    world.setSceneBuilder([](World&, const std::string&) {});
    loading.LoadingScene("GameScene");  // where no battle comes
    // Needed before the wait for the menu, which could otherwise be satisfied by the menu that is
    // still open.
    ASSERT_TRUE(comes([&] { return world.sceneName() == "GameScene"; }));
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
}

// A search that began with the friend may go on with anybody.
TEST_F(Road, SaysWhoIsWaitedFor) {
    begin();
    ASSERT_TRUE(comes([&] { return isOpen("Menu"); }));
    world.setSceneBuilder([](World&, const std::string&) {});  // no battle comes
    for (const char* text : {"Waiting for your friend", "Waiting for an opponent"}) {
        // Compares the characters and not the pointers, so IsMeeting is true for the first text
        // and false for the second.
        MatchSearch::IsMeeting = text == std::string_view("Waiting for your friend");
        LoadingController::Instance->LoadingScene("GameScene");
        ASSERT_TRUE(comes([&] { return world.find("WaitingTxt"); }));
        EXPECT_TRUE(comes([&] { return player::text("WaitingTxt") == join(text, "..."); })) << text;
    }
}

// Another device has gone on with the same account. What it saved comes while the first picture still fades out.
TEST_F(Road, BeginsAgainWithTheProgressOfAnotherDevice) {
    // The service runs inside the test. Its wire is set before begin(), so that the game finds it
    // when it starts.
    online::currentWire = std::make_shared<server::EmbeddedWire>(world, std::make_shared<server::EmbeddedService>());
    begin();
    auto comesOnline = [](auto moment) {
        return comes([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // else the service would need many frames
            return moment();
        });
    };
    // An open menu is not enough; it must also have stopped blocking touches.
    auto isReady = [] { return isOpen("Menu") && !IMenuScene::Instance->screen()->IsBlocked(); };
    ASSERT_TRUE(comesOnline(isReady));  // it compares the saved files before
    PlayerData& player = *PlayerData::Instance;
    AuthenticationController& accounts = *FirebaseModuleManagerController::Instance->Authentication_GC;
    // Makes a request with a callback look like a plain call: it steps the world until the
    // callback has come and returns its first argument. Further arguments are taken and ignored,
    // so requests with different callbacks fit. A request that never answers would keep it here.
    auto answers = [&](auto ask) {
        std::optional<bool> isGood;
        ask([&](bool good, const auto&...) { isGood = good; });
        while (!isGood) world.step();
        return *isGood;
    };
    ASSERT_TRUE(answers([&](auto done) { accounts.AnonymousSignIn(done); }));
    ASSERT_TRUE(answers([&](auto done) { IdentityProvider::of(AUTHENTICATION_METHOD::GOOGLE)->LogIn(done); }));
    // Comes third, because it links the login of the provider to the account that was signed in
    // first.
    ASSERT_TRUE(answers([&](auto done) { accounts.FirebaseLinkCredential(done, AUTHENTICATION_METHOD::GOOGLE); }));
    // The state with 777 coins and 5 points more is what the other device sends. Both are then
    // taken back, so this device is behind by just that much.
    player.AddCoin(777);
    player.AddSyncXp(5);
    // Before :: the compiler looks only for namespaces and types, so the variable player does not
    // hide the namespace of the same name.
    ASSERT_TRUE(answers([](auto done) { player::sendFromElsewhere(done); }));
    player.AddCoin(-777);
    player.AddSyncXp(-5);

    LoadingController::Instance->LoadingScene(SCENE_NAME::SPLASH);
    // The device gave its 777 coins away itself, so their return shows that the progress from the
    // service was taken over. After that the game must pass the first picture again and reach a
    // menu that can be used.
    ASSERT_TRUE(comesOnline([&] { return player.PlayerDataFile.Coin == 777; }));
    ASSERT_TRUE(comes([&] { return world.sceneName() == SCENE_NAME::SPLASH; }));
    EXPECT_TRUE(comesOnline(isReady));
}
