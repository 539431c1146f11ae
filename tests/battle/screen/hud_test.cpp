// What the panels of the battle screen show for the figures they are given.
#include "battle/screen/GUIController.h"
#include "battle/screen/GUIUpgrade.h"
#include "battle/screen/LevelUpGUI.h"
#include "battle/session/GameManagerController.h"
#include "engine/base/Log.h"
#include "engine/scene/Screen.h"
#include "services/ChangingSettings.h"
#include "support/Player.h"

using namespace engine;

namespace {

// The screen alone; "1" is the own side.
class Hud : public testing::Test {
protected:
    // The game mode and the battle are in place before the layout is spawned, and gui() may be
    // used only after that, since it follows GUIController::Instance. The battle is disabled, so
    // the tests themselves hand the figures to the panels.
    Hud() {
        GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
        auto& battle = world.create("Battle").add<GameManagerController>();
        battle.Sides.setHomeID("1");
        battle.IsCompleteBattle = true;
        battle.setEnabled(false);
        load<Template>("layouts/battle/screen")->spawn();
        // Side "1" is given index 0 and side "2" index 1. The tests rely on this when they take
        // elements out of GUIStaminaElements and EquippedSlots.
        for (int side = 0; side < 2; ++side) {
            gui().InitializeGUIStamina(side ? "2" : "1", side);
            gui().InitializeSlots(side ? "2" : "1", side);
        }
    }
    // Each test of this fixture also fails if a failure was logged on the way. The body runs
    // before the members are destroyed, so the world still exists here.
    ~Hud() override { EXPECT_EQ(log::failureCount(), 0); }

    GUIController& gui() { return *GUIController::Instance; }
    // The cast is to a reference, so an element of another type throws std::bad_cast instead of
    // being read wrongly.
    GUIStaminaType2& bar() { return dynamic_cast<GUIStaminaType2&>(*gui().GUIStaminaElements[0]); }
    static Vec2 sizeOf(const Component& part) { return part.object().rectangle()->size(); }
    // Counts the children that are switched on, because the group may hold more lines than are in
    // use. Only a line's own flag is asked, not that of its parents.
    static int linesOf(const GUIStamina& bar) {
        int shown = 0;
        for (int i = 0; i < bar.SpacingLineGroup->childCount(); ++i)
            shown += bar.SpacingLineGroup->child(i)->isActiveSelf();
        return shown;
    }
    // Feeds both sides the same figures step by step, so that whatever moves with time can settle.
    // The time is rounded to whole steps, and one shorter than half a step would show nothing at
    // all.
    void showStamina(float stamina, float most, float seconds = 0.5f) {
        for (int i = 0; i < roundToInt(seconds / kStep); ++i) {
            gui().UpdateGUIStamina("1", stamina, most, kStep);
            gui().UpdateGUIStamina("2", stamina, most, kStep);
            world.step();
        }
    }

    // Declared before use, which refers to it, so it is built first and destroyed last.
    World world;
    World::Use use{world};
};

}  // namespace

// With 4.6 of 10 on a bar 500 wide, one unit takes 50. The core stops at the 4 whole units, 200,
// while the part under it goes on to 4.6 units, 230. Ten units are parted by nine lines.
TEST_F(Hud, StaminaBarShowsWholeUnitsAndTheRest) {
    showStamina(4.6f, 10);
    EXPECT_EQ(bar().EnergyCurrentText->text(), "4");
    EXPECT_FLOAT_EQ(bar().EnergyCore->size().x, 200);
    EXPECT_FLOAT_EQ(bar().EnergyCoreUnder->size().x, 230);
    EXPECT_EQ(linesOf(bar()), 9);
    EXPECT_EQ(linesOf(*gui().GUIStaminaElements[1]), 0) << "nobody counts the opponent's stamina";

    // The maximum changes on a bar already in use. It first grows, so that eleven lines are
    // needed, and then shrinks to 8, where the four lines too many have to go and seven stay.
    showStamina(4.6f, 12);
    EXPECT_EQ(linesOf(bar()), 11);
    // Child 10 is the eleventh and last line, at 11/12 of the width, about 458.33. The core ends
    // at 4/12, about 166.67. Both show that the units were spaced anew for 12.
    EXPECT_NEAR(bar().SpacingLineGroup->child(10)->localPosition().x, 500.0f / 12 * 11, 0.01f);
    EXPECT_NEAR(bar().EnergyCore->size().x, 500.0f / 12 * 4, 0.01f);
    showStamina(4.6f, 8);
    EXPECT_EQ(linesOf(bar()), 7);
}

// Of 7.3 stamina, 7 units are whole. A cost of 5 leaves 2.3 and frames 5 * 50 = 250. A cost of 7
// leaves only 0.3, so the other frame takes over and the first must turn invisible.
TEST_F(Hud, StaminaBarShowsWhatACardWillTake) {
    showStamina(7.3f, 10);
    gui().DisplayConsumedAreaGUIStamina("1", 5);
    EXPECT_EQ(bar().WhiteFrameImg->color().a, 1);
    EXPECT_FLOAT_EQ(sizeOf(*bar().WhiteFrameImg).x, 250);
    gui().DisplayConsumedAreaGUIStamina("1", 7);
    EXPECT_EQ(bar().WhiteFrameImg->color().a, 0);
    EXPECT_EQ(bar().WhiteFrameAllImg->color().a, 1) << "nothing whole is left";
    EXPECT_FLOAT_EQ(sizeOf(*bar().WhiteFrameAllImg).x, 346);
    gui().HideConsumedAreaGUIStamina("1");
    EXPECT_EQ(bar().WhiteFrameAllImg->color().a, 0);
}

TEST_F(Hud, FullBarCallsForSpending) {
    showStamina(10, 10, 0.3f);
    EXPECT_GT(bar().LongArrowImg->color().a, 0);
    // 9.9 is no longer full, and the arrow has to be gone within 0.02 seconds, so a slow fade
    // would fail here.
    showStamina(9.9f, 10, 0.02f);
    EXPECT_EQ(bar().LongArrowImg->color().a, 0);
}

// Both sides get the same card at a cost of 5 and the same stamina. They differ in the last
// argument of createSlots, which covers the opponent's card.
TEST_F(Hud, CardsChargeAndStayCoveredUntilUsed) {
    const CharacterSoldierKind axe(SOLDIER_RACE::ORC, SOLDIER_CLASS::AXE);
    gui().createSlots("1", axe, 1, 5, false);
    gui().createSlots("2", axe, 1, 5, true);
    GUISlot &own = *gui().EquippedSlots[0]->Slots[0], &other = *gui().EquippedSlots[1]->Slots[0];
    auto update = [&](float stamina) {
        gui().UpdateSlots(kStep, "1", stamina);
        gui().UpdateSlots(kStep, "2", stamina);
    };
    update(0);
    // The full height is measured at no stamina instead of being written down. At 3.5 of 5 the
    // card is 0.7 charged, so 0.3 of that height must still be covered.
    float whole = sizeOf(*own.DisableImage).y;
    update(3.5f);
    EXPECT_NEAR(sizeOf(*own.DisableImage).y, whole * 0.3f, 0.01f);
    EXPECT_FALSE(own.PossibleDeployImg->object().isActive());
    update(5);
    EXPECT_FALSE(own.DisableImage->object().isActive());
    EXPECT_TRUE(own.PossibleDeployImg->object().isActive());
    EXPECT_FALSE(other.PossibleDeployImg->object().isActive());

    EXPECT_FALSE(own.HiddeImg->object().isActive());
    EXPECT_TRUE(other.HiddeImg->object().isActive());
    // The card is named by its kind, not by its slot. After a second its cover is judged by its
    // alpha, as it may still be active when it can no longer be seen.
    gui().ShowHiddenCard("2", SOLDIER_RACE::ORC, SOLDIER_CLASS::AXE);
    world.run(1);
    EXPECT_EQ(other.HiddeImg->color().a, 0);
}

TEST_F(Hud, UpgradeControlTellsTimeAndCost) {
    const GUIUpgrade& upgrade = *gui().UpgradeGUI;
    // Seconds are cut, not rounded: 59.7 stays at 00:59 and does not become 01:00. A time just
    // below zero reads 00:00, without a minus sign.
    struct {
        float seconds;
        const char* text;
    } const times[] = {{75.2f, "01:15"}, {9.4f, "00:09"}, {59.7f, "00:59"}, {-0.8f, "00:00"}};
    for (const auto& time : times) {
        gui().UpdateUpgradeGUI("1", time.seconds, 8, 1, false, true);
        EXPECT_EQ(upgrade.CooldownUpgradeTxt->text(), time.text);
    }
    EXPECT_EQ(upgrade.NextToUpgradeTxt->text(), "8");
    EXPECT_FALSE(upgrade.UpgradeReadyPnl->isActive());

    // The ready panel and the button are separate matters: the upgrade can be ready while the last
    // argument, false here, keeps the button from being pressed.
    gui().UpdateUpgradeGUI("1", 0, 8, 1, true, false);
    EXPECT_TRUE(upgrade.UpgradeReadyPnl->isActive());
    EXPECT_FALSE(upgrade.UpgradeBtn->isInteractable);
    // These figures would hide the panel if they were taken for the own side. That it stays up
    // proves the call for "2" changed nothing.
    gui().UpdateUpgradeGUI("2", 30, 8, 1, false, false);
    EXPECT_TRUE(upgrade.UpgradeReadyPnl->isActive()) << "the opponent's upgrade is not shown";

    // Both last arguments are true, as for an upgrade that can be had, yet the panel must go and
    // the texts must give way to MAX and dashes.
    gui().SetRunningUpgradeGUI("1", false);
    gui().UpdateUpgradeGUI("1", 0, 8, 3, true, true);
    EXPECT_FALSE(upgrade.UpgradeReadyPnl->isActive());
    EXPECT_EQ(upgrade.CooldownUpgradeTxt->text(), "MAX");
    EXPECT_EQ(upgrade.NextToUpgradeTxt->text(), "--");
}

TEST_F(Hud, LevelUpBannerEndsWithTheNewFlag) {
    const LevelUpGUI& banner = *gui().PlayerLevelUpGUI;
    // Taken before the first effect, because the crown has to be back here when all is over.
    Vec3 crown = banner.CrownIconImg->object().localPosition();
    gui().ShowLevelUpEffect("1", 2);
    world.run(1.8f);  // the crown flies
    // The second level arrives while the banner of the first is still running. 1.94 seconds later
    // the flag must already play the animation of level 3.
    gui().ShowLevelUpEffect("1", 3);
    world.run(1.94f);
    EXPECT_EQ(banner.CrownDestination->current()->name, "animation3") << "it flies without a pause";
    world.run(2);
    // The banner is used again for each level, so it must leave its panel hidden and the scale and
    // place of its parts as they were.
    EXPECT_FALSE(banner.ParentPanel->isActive());
    EXPECT_EQ(banner.CrownDestination->object().localScale(), Vec3(1, 1, 1));
    EXPECT_EQ(banner.CrownIconImg->object().localPosition(), crown);
}

TEST_F(Hud, A4x3DisplayShowsThePlayersSmaller) {
    EXPECT_EQ(gui().PlayerPanel[0]->localScale(), Vec3(1, 1, 1));
    // The screen is changed before a second layout is spawned, as the first was built for the
    // former size. The new one is reached through its own component, so it does not matter which
    // of the two Instance points to.
    screen() = Screen::of(1024, 768);
    const auto& small = *load<Template>("layouts/battle/screen")->spawn().component<GUIController>();
    for (const SceneObject* panel : {small.PlayerPanel[0], small.EnemyPanel[1], small.StartHomeSlide})
        EXPECT_NEAR(panel->localScale().x, 0.8f, 1e-5f);
}

TEST_F(Hud, PlayersTextsStayPlainAndInTheirPlace) {
    gui().SetPlayerNameTxt("Guest_88888888");  // as every new player is called
    EXPECT_EQ(gui().PlayerName->text(), "Guest_88888888");
    // The tag must stay as plain letters and not set a size. The long name is made to fit its box
    // by a smaller font, but not below 13.
    gui().SetEnemyNameTxt("<size=90>Sir Someone With A Very Long Name Indeed</size>");
    const TextControl& name = *gui().EnemyNameTxt;
    EXPECT_TRUE(name.text().starts_with("<size=90>"));
    EXPECT_LE(name.textSize().x, sizeOf(name).x);
    EXPECT_GE(name.fontSize(), 13);
    // Each family is one visible sign made of three figures held together by joiners. Cutting by
    // bytes or code points could split it, so the text must end in a whole family before the dots.
    std::string families;
    for (int i = 0; i < 40; ++i) families += "👨‍👩‍👧";
    // U+202E turns the direction of the text after it. It has to be dropped, so the name begins
    // with the first family.
    gui().SetEnemyNameTxt("\u202E" + families);
    EXPECT_TRUE(name.text().starts_with("👨")) << "nothing turns what stands beside it";
    EXPECT_TRUE(name.text().ends_with("👨‍👩‍👧…")) << "cut between two of them";
    EXPECT_LE(name.textSize().x, sizeOf(name).x);
}
