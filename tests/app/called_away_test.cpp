// A player turns to something else in a battle against the computer, and back again.
#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "engine/controls/Button.h"
#include "names/TextIds.h"
#include "services/DeviceUtil.h"
#include "services/PopUpDialogController.h"
#include "support/Road.h"

namespace {

// Each test begins after the press on the practice button, with 100 trophies set by hand so that a
// loss can show.
class CalledAway : public Road {
protected:
    CalledAway() {
        world.clock().set(DateTime::of(2024, 5, 14, 12));
        begin();
        profile().TrophyEXP = 100;
        EXPECT_TRUE(comes([&] { return isOpen(SCENE_NAME::MENU); }));
        player::press("PracticeBtn");
    }
    // The count was taken before the constructor's body ran, so a failure logged while the game
    // starts counts too.
    ~CalledAway() override { EXPECT_EQ(log::failureCount(), failures); }

    SavedPlayerData& profile() { return PlayerData::Instance->PlayerDataFile; }
    // Touches are dropped first. The clock then moves on while the world is paused, so no frame
    // runs during the time away.
    void leaveFor(double seconds) {
        world.system<Input>().cancelAll();
        world.setPaused(true);
        world.clock().advance(TimeSpan::seconds(seconds));
        world.setPaused(false);
    }
    const PopUpDialogController* message() {
        const auto found = world.findAll<PopUpDialogController>();
        return found.empty() ? nullptr : found[0];
    }
    bool isToldWhy() {
        const std::string why(DesignHelper::GetDesignText(LANGUAGE_TEXT_ID::DISCONNECT_WARNING_OWN_PLAYER));
        // The dialog shows its text in capitals, so the expected one is raised before the two are
        // compared.
        return message() && message()->ContentTxt->text() == upperCase(why);
    }

    const int failures = log::failureCount();
};

}  // namespace

TEST_F(CalledAway, WhoHasNotFoughtYetLosesNothing) {
    ASSERT_TRUE(
        comes([] { return GameManagerController::Instance && GameManagerController::Instance->Pace.hasBegun(); }));
    world.run(3);  // both names are shown
    leaveFor(20);
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::MENU); }));
    EXPECT_EQ(profile().TrophyEXP, 100);
    EXPECT_EQ(profile().RemainStaminaForEnterBattle, profile().MaxRemainStaminaForEnterBattle);
    EXPECT_FALSE(isToldWhy()) << "there is nothing to tell";
}

TEST_F(CalledAway, WhoWasTakenOutReadsWhyOnce) {
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::GAMEPLAY) && battle().Pace.BattleTimeManager.Running; }));
    // One second longer than in the last test, where the battle goes on.
    leaveFor(6);
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::MENU); }));
    world.run(1);
    // Being taken out costs 25 of the 100 trophies.
    EXPECT_EQ(profile().TrophyEXP, 75);
    ASSERT_TRUE(isToldWhy());
    player::press(message()->object().find<Button>()->object().position().xy());
    world.run(1);
    player::press("PracticeBtn");  // nothing lies over it any more
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::GAMEPLAY); }));
    // This second way back to the menu is by his own choice, so the message must not come again.
    battle().LeaveToMenu();
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::MENU); }));
    world.run(1);
    EXPECT_FALSE(isToldWhy());
}

TEST_F(CalledAway, TheComputerWaitsAndNeedsNoNetwork) {
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::GAMEPLAY) && battle().Pace.BattleTimeManager.Running; }));
    VornUtil::isNetworkReachable = false;
    const float before = battle().Pace.BattleTimeManager.BattleTime;
    leaveFor(5);
    // Compared before another frame runs: the five seconds away must not have moved the battle's
    // time.
    EXPECT_EQ(battle().Pace.BattleTimeManager.BattleTime, before);
    world.run(2);
    // Two more seconds without a network must not end the battle either, nor cost trophies.
    EXPECT_FALSE(battle().IsCompleteBattle);
    EXPECT_EQ(profile().TrophyEXP, 100);
    battle().IsCompleteBattle = true;
}
