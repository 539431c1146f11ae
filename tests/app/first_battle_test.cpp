// A new player's first battle, fought by touch: as he is told, and by one who does everything else first.
#include "app/Game.h"
#include "engine/scene/Screen.h"
#include "profile/PlayerData.h"
#include "support/FirstBattle.h"

using namespace engine;
using namespace firstbattle;

namespace {

// The parameter is true for the player who tries everything else before he does as told.
class FirstBattle : public testing::TestWithParam<bool> {
protected:
    FirstBattle() { startGame(world, SCENE_NAME::TUT_GAMEPLAY); }
    // None of it may change anything.
    void tryAllElse() {
        auto& input = world.system<Input>();
        // Finger 1 has been down since holdToo() in the step before; in the first step there is no
        // such touch.
        input.release(1, lesson().GetGUIDeployMarkPostion());  // with the card of the last step
        world.run(0.5f);
        // Read after that release, since step and count must stay as they are through all the
        // tries below.
        const int step = lesson().CurrentStep();
        const std::size_t before = teams();
        const Vec2 mark = lesson().GetGUIDeployMarkPostion(), elsewhere = mark + Vec2{-150, 130};
        // First the wrong cards go to the right place, then the right card goes to a wrong one and
        // is merely pressed.
        for (SOLDIER_CLASS other : {SOLDIER_CLASS::GIANT, SOLDIER_CLASS::AXE, SOLDIER_CLASS::SWORDMAN})
            if (other != lesson().DeployTutClass()) player::drag(cardOf(other), mark);
        player::drag(cardOf(lesson().DeployTutClass()), elsewhere);
        player::press(cardOf(lesson().DeployTutClass()));
        player::press(world.find("UpgradeGUI")->position().xy());
        // Two fingers hold two cards. The wrong one is let go on the mark, and the right one
        // elsewhere, after the world was paused in between.
        input.press(0, cardOf(lesson().DeployTutClass()));
        input.press(1, cardOf(SOLDIER_CLASS::AXE));
        world.run(0.2f);
        input.release(1, mark);
        world.setPaused(true);
        world.setPaused(false);
        input.release(0, elsewhere);
        world.run(0.5f);
        player::press(cardOf(SOLDIER_CLASS::AXE));
        EXPECT_EQ(lesson().CurrentStep(), step);
        EXPECT_EQ(teams(), before);
        EXPECT_TRUE(world.find("TutHand")) << "he is not shown any more what to do";
    }

    // The other thumb takes the same card there.
    void holdToo() {
        // Finger 1 is still down over the mark on return; the next tryAllElse() lets it go.
        auto& input = world.system<Input>();
        input.press(1, cardOf(lesson().DeployTutClass()));
        world.step();
        input.move(1, lesson().GetGUIDeployMarkPostion());
        world.step();
    }

    World world;
    // Refers to world, so it has to be declared after it and is destroyed before it.
    World::Use use{world};
};

}  // namespace

TEST_P(FirstBattle, TeachesAndIsWon) {
    using enum SOLDIER_CLASS;
    const bool doesAllElseFirst = GetParam();
    auto hand = [&] { return world.find("TutHand")->position().xy(); };
    ASSERT_TRUE(player::comes([&] { return TutorialGameplayController::Instance && lesson().CurrentStep() == 0; }));
    if (doesAllElseFirst) player::drag(cardOf(GIANT), {500, 400});  // while it only shows
    // The order inside matters: the tries come first, as they begin by lifting finger 1, and
    // holdToo() comes last, as it puts that finger down again.
    playCards([&] {
        EXPECT_FALSE(world.find("UpgradeBtn"));  // it would do nothing yet
        if (doesAllElseFirst) tryAllElse();
        // The hand must point at the card in both shapes of the screen, so it has to follow a
        // change in the middle of a step.
        for (float height : {1000.0f, 750.0f}) {
            screen() = Screen::of(kScreenWidth, height);
            world.run(0.2f);
            EXPECT_LT((hand() - cardOf(lesson().DeployTutClass())).length(), 1);
        }
        if (doesAllElseFirst) holdToo();
    });
    // A fatal failure leaves only the function it occurs in, so one from the helpers has to be
    // asked for here.
    ASSERT_FALSE(HasFatalFailure());
    if (doesAllElseFirst) player::drag(cardOf(AXE), {500, 400});
    screen() = Screen::of(kScreenWidth, 1000);
    world.run(0.1f);
    EXPECT_LT((hand() - player::placeOf("UpgradeBtn")).length(), 1);
    player::press("UpgradeBtn");
    EXPECT_TRUE(lesson().IsInCompleteStep());

    // From now on he fights as he likes; the battle leads to the menu by itself.
    ASSERT_TRUE(player::comes(
        [&] {
            // Sends the giant at frames 100, 300 and so on, the axe at 200, 400 and so on. The
            // scene is tested before the battle's instance is touched, which another scene need
            // not have.
            if (world.frame() % 100 == 0 && world.sceneName() == SCENE_NAME::TUT_GAMEPLAY &&
                !GameManagerController::Instance->IsCompleteBattle)
                player::drag(cardOf(world.frame() % 200 ? GIANT : AXE), {500, 400});
            return world.sceneName() == SCENE_NAME::MENU;
        },
        400));
    EXPECT_TRUE(PlayerData::Instance->PlayerDataFile.IsPassedGamePlayTutorial);
}
// Bool() yields false and true, and the function turns them into readable test names.
INSTANTIATE_TEST_SUITE_P(Players, FirstBattle, testing::Bool(),
                         [](const auto& info) { return info.param ? "OneWhoDoesAllElseFirst" : "OneWhoDoesAsTold"; });
