// A player who touches anything with three fingers, drops it anywhere and is called away in between. He may waste his
// time, but once he comes to his senses everything goes on.
//
// Other touches than the usual ones: test_app --gtest_filter='*Restless*' --gtest_random_seed=7
#include <array>
#include <optional>
#include <set>

#include "engine/base/Log.h"
#include "engine/controls/Button.h"
#include "engine/scene/Screen.h"
#include "support/FirstBattle.h"
#include "support/Road.h"
#include "tools/film/Veteran.h"

using namespace firstbattle;

namespace {

// The parameter only varies the dice. A test lets fidget() make its mess, then does something
// sensible and checks that the game answers as usual.
class Restless : public Road, public testing::WithParamInterface<int> {
protected:
    // The same seed and parameter give the same dice: seed 7 with parameter 1 makes 7001. The
    // factor keeps the rows of neighbouring seeds apart while parameters stay below 1000.
    Restless() : dice(static_cast<std::uint64_t>(GTEST_FLAG_GET(random_seed) * 1000 + GetParam())) {}
    // Compares with the count taken when the fixture was built, so a failure that is only logged
    // during the test fails it too.
    ~Restless() override { EXPECT_EQ(log::failureCount(), failures); }

    // Most of his touches are at something that answers, and some where he was told to.
    Vec2 anywhere() {
        const TutorialGameplayController* lesson = TutorialGameplayController::Instance;
        // With chances in percent, a lesson draws 20 of 100 touches to its mark. Of the other 80,
        // 24 go to any point of the screen and 56 to a control. Without a lesson it is 30 and 70.
        if (lesson && dice.chance(20)) return lesson->GetGUIDeployMarkPostion();
        const auto controls = world.findAll<PointerDownHandler>();
        const Vec2 size = screen().size();
        if (controls.empty() || dice.chance(30)) return {dice.real(0, size.x), dice.real(0, size.y)};
        auto* control = controls[static_cast<std::size_t>(dice.below(0, static_cast<int>(controls.size())))];
        // PointerDownHandler is cast across to Component to get at its object, so each handler
        // that findAll() returns must be a Component as well.
        return dynamic_cast<Component*>(control)->object().position().xy();
    }
    // Input drops its touches, so fingers has to forget them too. Otherwise fidget() would go on
    // moving or releasing touches that were cancelled.
    void isCalledAway() {
        world.system<Input>().cancelAll();
        fingers = {};
        world.setPaused(true);
        world.setPaused(false);
    }
    template <class Condition>
    void fidget(float seconds, Condition isOver) {
        auto& input = world.system<Input>();
        // Measured in unscaled time, so that a changed speed of the game does not stretch or
        // shorten it. isOver is asked before each step and can end it early.
        for (double end = world.unscaledTime() + seconds; world.unscaledTime() < end && !isOver(); world.step()) {
            for (int finger = 0; finger < std::ssize(fingers); ++finger) {
                std::optional<Vec2>& place = fingers[static_cast<std::size_t>(finger)];
                // In each step a lifted finger may go down and a lowered one may move or, if it
                // does not, be lifted. With chances in percent that is 5, 20 and 10 of the
                // remaining 80, thus 8. place is set together with each press or move, so the
                // release happens where the finger was last.
                if (!place && dice.chance(5))
                    input.press(finger, *(place = anywhere()));
                else if (place && dice.chance(20))
                    input.move(finger, *(place = anywhere()));
                else if (place && dice.chance(10))
                    input.release(finger, *std::exchange(place, std::nullopt));
            }
            if (dice.chance(1)) isCalledAway();
        }
        // Leaves no finger down, so that the deliberate touches of the caller do not mix with
        // these.
        isCalledAway();
        world.step();
    }
    // False when there is no such control, or something lies over it.
    bool pressIfThere(const char* name) {
        const SceneObject* control = world.find(name);
        if (!control) return false;
        const Vec2 place = control->rectangle()->worldBounds().center();
        // The topmost thing at the centre must be the control itself.
        if (Input::hit(world, place) != control) return false;
        player::press(place);
        world.run(0.5f);
        return true;
    }

    Random dice;
    // The last place of each finger that is down; empty for one that is lifted.
    std::array<std::optional<Vec2>, 3> fingers;
    const int failures = log::failureCount();
};

}  // namespace

TEST_P(Restless, LearnsHisLesson) {
    begin(SCENE_NAME::TUT_GAMEPLAY);
    world.step();
    auto isOver = [&] { return world.sceneName() != SCENE_NAME::TUT_GAMEPLAY; };
    while (!isOver()) {
        // After up to eight seconds of nonsense he makes one move that the current step asks for,
        // and so on until the scene changes. The fidgeting can finish the lesson by itself, hence
        // the second look at isOver.
        fidget(dice.real(0, 8), isOver);
        if (isOver()) break;
        // Ends a lesson that no longer moves on, and names the step where it stuck.
        ASSERT_LT(world.unscaledTime(), 300) << "in step " << lesson().CurrentStep();
        pressIfThere("HideBtn");
        if (lesson().IsInUpgradeStep())
            pressIfThere("UpgradeBtn");
        else if (lesson().IsInCompleteStep())
            player::drag(cardOf(SOLDIER_CLASS::GIANT), {500, 400});
        else
            player::drag(cardOf(lesson().DeployTutClass()), lesson().GetGUIDeployMarkPostion());
    }
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::MENU); }));
}

TEST_P(Restless, LeavesAReplayWhenHeLikes) {
    std::filesystem::copy("tests/saves/1", world.dataFolder(), std::filesystem::copy_options::recursive);
    begin();
    PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = 1;
    LoadingController::Instance->LoadingScene(SCENE_NAME::REPLAY);
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::REPLAY); }));
    auto isOver = [&] { return world.sceneName() == SCENE_NAME::MENU; };
    fidget(dice.real(1, 60), isOver);
    ASSERT_TRUE(comes([&] {
        // Each time the condition is asked, it presses the first way out that can be reached and
        // then looks whether the menu has come. A button that is covered is passed over for the
        // next.
        for (const char* wayOut : {"ReviewDialogOkBtn", "ReplayCloseBtn", "CloseBtn"})
            if (!isOver() && pressIfThere(wayOut)) break;
        return isOver();
    }));
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::MENU); }));
    // He may have left while the replay was paused or sped up; the menu must run at normal speed
    // all the same.
    EXPECT_EQ(world.timeScale(), 1);
}

TEST_P(Restless, StillSendsStickersAndTeams) {
    begin(SCENE_NAME::GAMEPLAY);
    using enum STICKER_SET;
    PlayerData::Instance->PlayerDataFile.UnlockableStickerSets = {GUNNER, TEXT, QUEEN, AXE, TREANT};
    world.step();
    ASSERT_TRUE(comes([&] { return battle().Pace.BattleTimeManager.Running; }));
    fidget(dice.real(5, 25), [] { return false; });
    world.run(0.5f);  // the picker may be closing
    pressIfThere("StickerChatBtn");
    // The first sticker offered is pressed. It must then show at the player, and the picker must
    // have closed by itself.
    player::press(world.find("StickerAvatarGroup_GC")->child(0)->position().xy());
    world.run(0.5f);
    EXPECT_GT(world.find("PlayerStickyDisplay")->child("StickerPnl")->localScale().x, 0);
    EXPECT_FALSE(GUIController::Instance->StickerGUI_GC->IsDisplay());

    const StaminaObject& stamina = battle().Sides.home()->StaminaManager;
    // From at least 6, the stamina must fall below 4 after the drag. That happens only if the card
    // was really played and paid for.
    ASSERT_TRUE(comes([&] { return stamina.GetCurrentStamina() >= 6; }));
    player::drag(cardOf(SOLDIER_CLASS::GIANT), {200, 300});
    EXPECT_LT(stamina.GetCurrentStamina(), 4);
}

TEST_P(Restless, WandersThroughMenuAndBattles) {
    begin();
    makeVeteran(*PlayerData::Instance);
    world.loadScene(std::string(SCENE_NAME::MENU));
    world.run(2);
    while (world.unscaledTime() < 600) {
        const Vec2 place = anywhere();
        if (dice.chance(75))
            player::press(place);
        else
            player::drag(place, anywhere());
        // Mostly waits up to 0.6 seconds, and now and then up to 6, so that slow things can also
        // finish between two touches.
        world.run(dice.real(0, dice.chance(10) ? 6 : 0.6f));
        if (dice.chance(2)) fidget(5, [] { return false; });
    }
    const SavedPlayerData& has = PlayerData::Instance->PlayerDataFile;
    // The smallest of the four stands for all: if it is not below 0, nothing was spent that he did
    // not have.
    EXPECT_GE(std::min({has.Coin, has.Money, has.TalentStone, has.RemainStaminaForEnterBattle}), 0);
    // A set drops what is double, so equal sizes mean that no class stands twice in a deck.
    for (const auto& deck : PlayerData::Instance->PlayerDecksData.Decks)
        EXPECT_EQ(std::set(deck.CLASSES.begin(), deck.CLASSES.end()).size(), deck.CLASSES.size());
    // Whatever he has opened can be used or left; the end of a battle is watched for some seconds first.
    world.run(60);
    EXPECT_TRUE(comes(
        [&] {
            // One button that is itself hit at its own position is enough to go on with.
            return std::ranges::any_of(world.findAll<Button>(), [&](const Button* button) {
                return Input::hit(world, button->object().position().xy()) == &button->object();
            });
        },
        10));
}

// Range leaves out its end, so the parameters are 0 and 1.
INSTANTIATE_TEST_SUITE_P(Touches, Restless, testing::Range(0, 2));
