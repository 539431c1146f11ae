// What a visit to the menu brings by itself, swiping between tabs, and the tournament's clock.
#include "design/DesignHelper.h"
#include "engine/controls/ScrollView.h"
#include "menu/home/TournamentTabGUI.h"
#include "menu/shell/MenuController.h"
#include "names/VornUtil.h"
#include "support/Menu.h"

using namespace engine;

namespace {

class Visit : public testing::Test {
protected:
    MenuGUIController& gui() { return static_cast<MenuGUIController&>(menu.screen()); }
    void swipe(Vec2 from, float way, int frames) {
        auto& input = menu.world.system<Input>();
        input.press(0, from);
        for (int i = 0; i < frames; ++i) {
            menu.world.step();
            input.move(0, from + Vec2{0, way});
        }
        input.release(0, from + Vec2{0, way});
        menu.world.run(1);
    }

    Menu menu;
    SavedPlayerData& profile = menu.player.PlayerDataFile;
};

}  // namespace

TEST_F(Visit, EnergyComesBackByTheClock) {
    profile.RemainStaminaForEnterBattle = 2;
    profile.LastestTimeGiveStamina = menu.clock.utcNow();
    const int period = DesignHelper::GetDesignStaminaRefillMinutes() * 60;
    menu.open();
    EXPECT_FALSE(IMenuScene::Instance->CheckEnoughStaminaForBattle());
    menu.clock.advance(TimeSpan::seconds(period - 5));
    menu.world.run(1);
    EXPECT_EQ(player::text("NextEnergyTimeTxt"), "00:05");
    EXPECT_EQ(player::text("StaminaTxt"), "2/25");

    menu.clock.advance(TimeSpan::seconds(period * 2 + 10));  // what is over the third period is lost
    menu.world.run(3);
    EXPECT_EQ(player::text("StaminaTxt"), "5/25");
    EXPECT_EQ(player::text("NextEnergyTimeTxt"), VornUtil::GetClockText(static_cast<float>(period)));
    EXPECT_TRUE(IMenuScene::Instance->CheckEnoughStaminaForBattle());

    menu.clock.advance(TimeSpan::hours(24 * 365 * 10));
    menu.world.run(1);
    EXPECT_EQ(player::text("StaminaTxt"), "25/25");
}

TEST_F(Visit, AClockThatIsSetBackHoldsNoEnergyBack) {
    profile.RemainStaminaForEnterBattle = 2;
    menu.open();
    menu.clock.set(menu.clock.utcNow() - TimeSpan::hours(50));
    menu.world.run(1);
    const TimeSpan period = TimeSpan::seconds(DesignHelper::GetDesignStaminaRefillMinutes() * 60);
    EXPECT_EQ(player::text("NextEnergyTimeTxt"), VornUtil::GetClockText(static_cast<float>(period.totalSeconds())));
    EXPECT_LE(profile.DailyDateDayBeginTimeData, menu.clock.localNow().endOfDay());
    menu.clock.advance(period);
    menu.world.run(1);
    EXPECT_EQ(player::text("StaminaTxt"), "3/25");
}

TEST_F(Visit, AGiftWaitsUntilNobodyIsSearchedFor) {
    menu.open();
    player::press("FightBtn");
    menu.world.run(1);
    menu.clock.advance(TimeSpan::hours(24));
    menu.world.run(1);
    player::press("CancelBtn");
    menu.world.run(2);
    EXPECT_TRUE(menu.screen().dialogs()->CheckIDialogActive(DIALOG_MENU_GUI::DAILY_REWARD_DIALOG));
}

TEST_F(Visit, AQuickSwipeLeadsToTheNextTab) {
    menu.open();
    const Vec2 middle{745, 300};
    auto selected = [&] {
        for (const TabGUI* tab : gui().TabGUIContents)
            if (tab->IsActive) return text(tab->TabID);
        return std::string();
    };
    swipe(middle, -230, 4);
    EXPECT_EQ(selected(), "CARDS");
    for (auto [from, way, frames] :
         {std::tuple{middle, -230.0f, 20}, {middle, -150.0f, 4}, {Vec2{70, 400}, -230.0f, 4}})
        swipe(from, way, frames);  // too slow, too short, over the tab bar
    EXPECT_EQ(selected(), "CARDS");
    menu.screen().DisplayDeActiveDialog(MENU_BLOCKER::VISIT, true);
    swipe(middle, -230, 4);
    EXPECT_EQ(selected(), "CARDS");
    menu.world.system<Input>().press(0, middle);  // on a card, while a deck is changed
    menu.world.step();
    menu.screen().DisplayDeActiveDialog(MENU_BLOCKER::VISIT, false);
    menu.world.system<Input>().release(0, middle - Vec2{0, 230});
    menu.world.run(1);
    EXPECT_EQ(selected(), "CARDS");
    swipe(middle, 230, 4);
    swipe(middle, 230, 4);  // there is none below
    EXPECT_EQ(selected(), "START_BATTLE");

    menu.screen().SelectTab(TAB_GUI::SHOP, false);
    menu.world.run(0.1f);
    menu.world.findAll<ScrollView>().at(0)->setNormalizedPosition({0, 0.05f});
    for (const char* tab : {"SHOP", "CARDS"}) {
        swipe(middle, 230, 4);
        EXPECT_EQ(selected(), tab) << "he swipes the list to its end first";
    }
    for (ScrollView* list : menu.world.findAll<ScrollView>()) list->setNormalizedPosition({0, 1});
    for (const char* tab : {"CARDS", "START_BATTLE"}) {  // a short list, from end to end
        swipe(middle, 230, 4);
        EXPECT_EQ(selected(), tab);
    }
}

TEST_F(Visit, TheTournamentOpensOnMonday) {
    profile.TournamentDailyData.Level = -1;  // whom it is meant for
    menu.open();
    player::press("Tournament");
    menu.world.run(1);
    auto& review = *gui().TabGUIContents[0]->object().find<DailyReviewController>();
    struct Case {
        DateTime now;
        bool isOpen;
        const char *title, *left;
    };
    for (const Case& c : {Case{DateTime::of(2024, 5, 18, 8), false, "Open in", "1 DAY:16:00:00"},
                          {DateTime::of(2024, 5, 20, 0, 0, 1), true, "End in", "4 DAY:23:59:59"},
                          {DateTime::of(2024, 5, 24, 19, 30, 15), true, "End in", "0 DAY:04:29:45"}}) {
        menu.clock.set(c.now);
        profile.DailyDateDayBeginTimeData = c.now.endOfDay();  // no gift lies over it
        menu.world.run(1.01f);
        EXPECT_EQ(review.TimeTitleTxt->text(), c.title);
        EXPECT_EQ(review.TimeProcessTxt->text(), c.left);
        EXPECT_EQ(review.BtnFree->isInteractable, c.isOpen);
    }
    player::press("WeeklyBtn");
    menu.world.run(1);
    EXPECT_FALSE(review.object().isActive());
    player::press("DailyBtn");
    menu.world.run(1);
    EXPECT_TRUE(review.object().isActive());

    profile.TournamentDailyData.Level = 0;  // as everybody's is
    menu.open();
    player::press("Tournament");
    menu.world.run(1);
    EXPECT_FALSE(menu.world.find("BtnFree")) << "it invites to what never opens";
    EXPECT_TRUE(menu.world.find("ClosedPnl"));
}
