// The screens around a battle, on their own.
#include "battle/screen/ScreenPanels.h"
#include "battle/session/GameManagerController.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/templates/Template.h"
#include "services/ChangingSettings.h"
#include "services/ISceneLoader.h"
#include "services/PopUpDialogController.h"
#include "support/Player.h"

using namespace engine;

namespace {

// Each test spawns just the layout it needs. The battle is there because the tests set its pace
// and kind through GameManagerController::Instance, but it is disabled and does not run by itself.
class Panels : public testing::Test {
protected:
    void SetUp() override {
        GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
        world.create("Battle").add<GameManagerController>().setEnabled(false);
    }

    // The component is dereferenced unchecked, so the layout must have a T where component() looks
    // for it. The reference holds only as long as the spawned object does.
    template <class T>
    T& show(std::string_view layout) {
        return *load<Template>(layout)->spawn().component<T>();
    }
    // Steps the world until the condition holds and returns the time it took, 0 if it held
    // already. It gives up after 30 seconds without failing, so the caller has to check the result
    // or what follows from it.
    template <class Condition>
    float secondsUntil(Condition condition) {
        const double begin = world.time();
        while (!condition() && world.time() < begin + 30) world.step();
        return static_cast<float>(world.time() - begin);
    }
    // The image must be in the world under this name, as neither the find nor the component is
    // checked.
    float alphaOf(std::string_view image) { return world.find(image)->component<Image>()->color().a; }

    World world;
    World::Use use{world};
};

// Puts itself in as the loader when it is built, so it has to exist before a panel asks for a
// scene. A space follows each name, so a second request would read "Menu Menu " and be noticed.
struct Scenes : ISceneLoader {
    Scenes() { ISceneLoader::Instance = this; }
    void LoadingScene(std::string_view name) override { asked += std::string(name) + " "; }
    std::string asked;
};

}  // namespace

TEST_F(Panels, VersusScreenLastsAsLongAsTheBattleWaits) {
    auto& versus = show<IStartBattleGUI>("layouts/battle/versus");
    versus.Initialize("", "");
    versus.SetHomeName("<size=99>Me");
    // A count and not a flag, so that a callback made twice is noticed in the extra second at the
    // end.
    int gone = 0;
    versus.PlayStartBattleAnim([&] { ++gone; });
    world.run(2.5f);
    EXPECT_EQ(player::text("HomeName"), "<size=99>Me");
    // The 2.5 seconds already run are added, since secondsUntil counts from its own call. Two
    // steps are allowed for rounding.
    EXPECT_NEAR(2.5f + secondsUntil([&] { return gone > 0; }), BattlePace::kVersusSeconds, 2 * kStep);
    EXPECT_FALSE(world.find("PanelImage"));
    world.run(1);
    EXPECT_EQ(gone, 1);
}

TEST_F(Panels, VersusScreenGivesWayToAFightThatIsOn) {
    auto& versus = show<IStartBattleGUI>("layouts/battle/versus");
    versus.Initialize("", "");
    // No callback is given, and the screen must still go. It would otherwise stand beyond 2.5
    // seconds, but with the battle clock running it has to be gone within half a second.
    versus.PlayStartBattleAnim(nullptr);
    world.run(1);
    GameManagerController::Instance->Pace.BattleTimeManager
        .StartRunning();  // what the device has missed is made up for
    world.run(0.5f);
    EXPECT_FALSE(world.find("PanelImage"));
}

TEST_F(Panels, StarsFlyToTheirOwnPlaces) {
    auto& stars = show<IStarController>("layouts/battle/stars");
    stars.PlayHomeGettingStarAnim(false);
    // The second star starts half a second after the first. At 1.95 seconds the first has landed,
    // while the other has flown for 1.45 and has not. At 2.45 it has landed too, so neither
    // disturbs the other.
    world.run(0.5f);
    stars.PlayHomeGettingStarAnim(true);  // both at a time
    world.run(1.45f);
    EXPECT_EQ(alphaOf("CurrentHomeFirstStarCore"), 1);
    EXPECT_EQ(alphaOf("CurrentHomeMainStarCore"), 0);
    world.run(0.5f);
    EXPECT_EQ(alphaOf("CurrentHomeMainStarCore"), 1);
    // An alpha is not negative, so a sum of 0 means that both of the visitor's stars are dark.
    EXPECT_EQ(alphaOf("CurrentVisitorFirstStarCore") + alphaOf("CurrentVisitorMainStarCore"), 0);
    stars.Reset();
    EXPECT_EQ(alphaOf("CurrentHomeFirstStarCore"), 0);
}

TEST_F(Panels, EndScreenCountsThenLeavesOnce) {
    Scenes scenes;
    auto& end = show<IEndBattleGUI>("layouts/battle/end");
    end.Initialize(true, 2, {.Trophy = 28, .TrophyExtra = 3, .Money = 140, .TalentStone = 4, .FourLeaf = 2});
    end.PlayAnimEndBattle();
    // After 3.5 seconds the money is still being counted. The press that follows must lead
    // nowhere, which the empty list of scenes confirms further down.
    world.run(3.5f);
    EXPECT_NE(player::text("MoneyTxt"), "+140");
    player::press(world.find("OkBtn")->rectangle()->worldBounds().center());  // too early

    auto buttons = world.find("BtnPanel")->component<CanvasGroup>();
    // The extra trophies are waited for first, and the time to the buttons is measured from that
    // moment.
    secondsUntil([] { return player::text("TrophyExtraTxt") == "(+3)"; });
    EXPECT_LT(secondsUntil([&] { return buttons->alpha() == 1; }), 0.4f) << "he has waited long enough";
    EXPECT_EQ(player::text("TrophyTxt") + player::text("TrophyExtraTxt") + player::text("MoneyTxt"), "+28(+3)+140");
    EXPECT_EQ(scenes.asked, "");
    // Five presses in a row and one more after 1.1 seconds must still ask for the menu just once.
    for (int i = 0; i < 5; ++i) player::press("OkBtn");
    world.run(1.1f);
    player::press("OkBtn");
    world.run(2);
    EXPECT_EQ(scenes.asked, "Menu ");
}

TEST_F(Panels, DefeatShowsItsNumbersAtOnce) {
    auto& end = show<IEndBattleGUI>("layouts/battle/end");
    // Nothing is counted up here: the buttons are ready in less than 3 seconds. The loss brings
    // its own minus, the money stands without a plus, and the extra trophies, left at their
    // default, are not shown at all.
    end.Initialize(false, 0, {.Trophy = -25, .Money = 12});
    end.PlayAnimEndBattle();
    auto buttons = world.find("BtnPanel")->component<CanvasGroup>();
    EXPECT_LT(secondsUntil([&] { return buttons->alpha() == 1; }), 3);
    EXPECT_EQ(player::text("TrophyTxt") + " " + player::text("MoneyTxt"), "-25 12");
    EXPECT_FALSE(world.find("TrophyExtraTxt"));
}

TEST_F(Panels, AReplayEndsWithItsStars) {
    // The kind is set before the end screen is initialized. Both stars light up, but the panels
    // with the trophies and the buttons stay invisible.
    GameManagerController::Instance->Sides.Kind = BattleKind(GAME_MODE::REPLAY);
    auto& end = show<IEndBattleGUI>("layouts/battle/end");
    end.Initialize(true, 2, {});
    end.PlayAnimEndBattle();
    world.run(7);
    EXPECT_EQ(alphaOf("FirstStartCore") + alphaOf("MainStartCore"), 2);
    for (const char* panel : {"TrophyPanel", "BtnPanel"})
        EXPECT_EQ(world.find(panel)->component<CanvasGroup>()->alpha(), 0) << panel;
}

// The castle of who loses has fallen, the winner's has not.
TEST_F(Panels, ASingleStarIsThatOfTheBuildingThatFell) {
    // With one star, a win lights the main one, for the loser's castle, and a defeat lights the
    // first.
    for (bool isWin : {true, false}) {
        auto& end = show<IEndBattleGUI>("layouts/battle/end");
        end.Initialize(isWin, 1, {});
        end.PlayAnimEndBattle();
        world.run(6);
        EXPECT_EQ(alphaOf("MainStartCore"), isWin ? 1 : 0);
        EXPECT_EQ(alphaOf("FirstStartCore"), isWin ? 0 : 1);
        // The screen is removed before the next pass, because the look-up by name could otherwise
        // find the stars of the old one.
        world.find("FirstStartCore")->topmost().discard();
        world.step();
    }
}

TEST_F(Panels, MessageGoesWithItsButton) {
    int answered = 0;
    PopUpDialogController::Open("<b>Grum</b> has left", [&] { ++answered; });
    world.run(0.5f);
    // The whole text is put in capitals, tags included, which shows that they are treated as
    // letters.
    EXPECT_EQ(player::text("ContentTxt"), "<B>GRUM</B> HAS LEFT");
    // The place is kept because the button may be gone after the first press. The second press on
    // the same spot must not answer again.
    const Vec2 button = player::find("OkBtn")->rectangle()->worldBounds().center();
    player::press(button);
    player::press(button);
    world.run(0.5f);
    EXPECT_EQ(answered, 1);
    EXPECT_FALSE(world.find("ContentTxt"));
}
