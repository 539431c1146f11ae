// The smaller dialogs of the menu.
#include "engine/scene/Browser.h"
#include "menu/dialogs/RatingDialogController.h"
#include "profile/IAPManagerController.h"
#include "support/Menu.h"

using namespace engine;

namespace {

struct Visit : Menu {
    Visit() { services.add<IAPManagerController>(); }
    bool isOpen(DIALOG_MENU_GUI id) { return screen().dialogs()->CheckIDialogActive(id); }
};

}  // namespace

TEST(RefillDialog, FillsTheEnergyOrLeadsToTheShop) {
    for (int gems : {21, 22}) {
        Visit menu;
        SavedPlayerData& profile = menu.player.PlayerDataFile;
        profile.RemainStaminaForEnterBattle = 3;  // of 25
        profile.LastestTimeGiveStamina = menu.clock.utcNow();
        profile.Money = gems;
        menu.open();
        player::press("FullStaminaBtn");
        menu.world.run(1);
        ASSERT_TRUE(menu.isOpen(DIALOG_MENU_GUI::CONFIRM_BUY_FULL_STAMINA_DIALOG));
        player::press("BuyBtn");
        menu.world.run(1);
        const bool isEnough = gems == 22;
        EXPECT_EQ(profile.Money, isEnough ? 0 : 21);
        EXPECT_EQ(profile.RemainStaminaForEnterBattle, isEnough ? 25 : 3);
        EXPECT_EQ(menu.screen().CheckActiveTab(TAB_GUI::SHOP), !isEnough);
        EXPECT_FALSE(menu.screen().dialogs()->IsDialogActive());
    }
}

TEST(RatingDialog, LeadsToTheStoreWithFiveStarsAlone) {
    for (int stars : {4, 5}) {
        Visit menu;
        int pages = 0;
        menu.world.part<Browser>().opener = [&](const std::string&) { ++pages; };
        GAME_SETTING::PLAY_STORE_URL = "https://example.org/brakmoor";
        menu.open();
        menu.screen().dialogs()->ShowRatingGameDialog(true);
        menu.world.run(1);
        auto& dialog = *menu.world.findAll<RatingDialogController>().at(0);
        player::press(dialog.Stars[static_cast<std::size_t>(stars - 1)]->object().position().xy());
        player::press("YesBtn");
        menu.world.run(3);
        EXPECT_EQ(pages, stars == 5);
        EXPECT_TRUE(menu.saved().IsRatedGame);
        EXPECT_FALSE(menu.screen().dialogs()->IsDialogActive());
    }
}
