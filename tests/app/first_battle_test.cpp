// A new player's first battle, fought by touch: as he is told, and by one who does everything else first.
#include "app/Game.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/screen/GUIController.h"
#include "battle/screen/TutorialGameplayController.h"
#include "battle/session/GameManagerController.h"
#include "names/UnitClass.h"
#include "profile/PlayerData.h"
#include "support/Player.h"

using namespace engine;

namespace {

class FirstBattle : public testing::TestWithParam<bool> {
protected:
    FirstBattle() { startGame(world, SCENE_NAME::TUT_GAMEPLAY); }
    TutorialGameplayController& lesson() { return *TutorialGameplayController::Instance; }
    template <class Condition>
    bool comes(Condition condition, float longest = 60) {
        for (double end = world.time() + longest; !condition(); world.step())
            if (world.time() > end) return false;
        return true;
    }
    Vec2 cardOf(SOLDIER_CLASS soldierClass) {
        for (const GUISlot* slot : GUIController::Instance->EquippedSlots[0]->Slots)
            if (slot->Kind.SoldierClass == soldierClass) return slot->object().position().xy();
        return {};
    }
    std::size_t teams() {
        std::size_t count = 0;
        for (const ClientTeamSoldier* team : KingdomManagerClient::current()->HomeKingdom()->Army)
            count += team->TeamBestJob != SOLDIER_CLASS::BOW_MAN;
        return count;
    }
    // None of it may change anything.
    void tryAllElse() {
        const int step = lesson().CurrentStep();
        const std::size_t before = teams();
        const Vec2 mark = lesson().GetGUIDeployMarkPostion(), elsewhere = mark + Vec2{-150, 130};
        for (SOLDIER_CLASS other : {SOLDIER_CLASS::GIANT, SOLDIER_CLASS::AXE, SOLDIER_CLASS::SWORDMAN})
            if (other != lesson().DeployTutClass()) player::drag(cardOf(other), mark);
        player::drag(cardOf(lesson().DeployTutClass()), elsewhere);
        player::press(cardOf(lesson().DeployTutClass()));
        player::press(world.find("UpgradeGUI")->position().xy());
        auto& input = world.system<Input>();
        input.press(0, cardOf(lesson().DeployTutClass()));
        input.press(1, cardOf(SOLDIER_CLASS::AXE));
        world.run(0.2f);
        input.release(1, mark);
        world.setPaused(true);
        world.setPaused(false);
        input.release(0, elsewhere);
        world.run(0.5f);
        EXPECT_EQ(lesson().CurrentStep(), step);
        EXPECT_EQ(teams(), before);
    }

    World world;
    World::Use use{world};
};

}  // namespace

TEST_P(FirstBattle, TeachesAndIsWon) {
    using enum SOLDIER_CLASS;
    const bool doesAllElseFirst = GetParam();
    ASSERT_TRUE(comes([&] { return TutorialGameplayController::Instance && lesson().CurrentStep() == 0; }));
    if (doesAllElseFirst) player::drag(cardOf(GIANT), {500, 400});  // while it only shows
    int step = 0;
    for (SOLDIER_CLASS asked : {GIANT, SWORDMAN, HUNTRESS, HUNTRESS}) {
        ++step;
        ASSERT_TRUE(comes([&] { return lesson().CurrentStep() == step; })) << "step " << step;
        EXPECT_EQ(lesson().DeployTutClass(), asked);
        const BattleSide& home = *GameManagerController::Instance->Sides.home();
        ASSERT_TRUE(comes([&] {
            return home.StaminaManager.GetCurrentStamina() >=
                   static_cast<float>(home.design(unitClass(asked).Race, asked).Cost);
        }));
        if (doesAllElseFirst) tryAllElse();
        player::drag(cardOf(asked), lesson().GetGUIDeployMarkPostion());
        EXPECT_TRUE(comes([&] { return teams() == static_cast<std::size_t>(step); })) << "step " << step;
    }
    ASSERT_TRUE(comes([&] { return lesson().IsInUpgradeStep(); }));
    if (doesAllElseFirst) player::drag(cardOf(AXE), {500, 400});
    player::press("UpgradeBtn");
    EXPECT_TRUE(lesson().IsInCompleteStep());

    // From now on he fights as he likes; the battle leads to the menu by itself.
    ASSERT_TRUE(comes(
        [&] {
            if (world.frame() % 100 == 0 && world.sceneName() == SCENE_NAME::TUT_GAMEPLAY &&
                !GameManagerController::Instance->IsCompleteBattle)
                player::drag(cardOf(world.frame() % 200 ? GIANT : AXE), {500, 400});
            return world.sceneName() == SCENE_NAME::MENU;
        },
        400));
    EXPECT_TRUE(PlayerData::Instance->PlayerDataFile.IsPassedGamePlayTutorial);
}
INSTANTIATE_TEST_SUITE_P(Players, FirstBattle, testing::Bool(),
                         [](const auto& info) { return info.param ? "OneWhoDoesAllElseFirst" : "OneWhoDoesAsTold"; });
