// The shop: what each item costs and brings, and what happens without enough gems.
#include "menu/shop/ShopTabGUI.h"

#include "design/DesignHelper.h"
#include "menu/home/TomeBookButton.h"
#include "profile/IAPManagerController.h"
#include "support/Menu.h"

using namespace engine;

namespace {

struct Shop : Menu {
    Shop() { services.add<IAPManagerController>(); }
    void enter() {
        open();
        screen().SelectTab(TAB_GUI::SHOP, false);
        world.run(0.1f);
        tab = world.findAll<ShopTabGUI>().at(0);
    }
    std::vector<std::size_t> groups() {
        std::vector<std::size_t> sizes;
        for (const ShopItemGroupGUI& group : tab->ItemGroups) sizes.push_back(group.ShopItems.size());
        return sizes;
    }
    ShopItemSlot& item(SHOP_ITEM_ID id) {
        for (const ShopItemGroupGUI& group : tab->ItemGroups)
            for (ShopItemSlot* slot : group.ShopItems)
                if (slot->GetShopItemID() == id) return *slot;
        throw std::out_of_range("not on sale: " + text(id));
    }
    int books(TROPHY_TOME_BOOK book) {
        for (const auto& remain : player.PlayerDataFile.PlayerTrophyTomeBookRemain)
            if (static_cast<int>(remain.ID) == static_cast<int>(book)) return remain.number;
        return 0;
    }
    ShopTabGUI* tab = nullptr;
};

// What a purchase may bring.
std::vector<int> belongings(const Shop& shop) {
    const SavedPlayerData& data = shop.player.PlayerDataFile;
    int books = 0;
    for (const auto& remain : data.PlayerTrophyTomeBookRemain) books += remain.number;
    return {data.Coin,
            data.TalentStone,
            books,
            static_cast<int>(data.UnlockableStickerSets.size()),
            static_cast<int>(data.UnlockGoldenSkinTypes.size()),
            static_cast<int>(shop.player.UnlockMap.size())};
}
enum Kind { COINS, STONES, BOOKS, STICKERS, SKINS, LANDS };

}  // namespace

TEST(Shop, SellsEachItemForItsPriceAndNothingWithoutIt) {
    using enum SHOP_ITEM_ID;
    struct Row {
        SHOP_ITEM_ID first;
        Kind kind;
        std::vector<int> prices, amounts;  // of this item and those behind it; no amounts: one of each
    };
    const std::vector<Row> rows = {
        {TOME_OF_GLORY_1, BOOKS, {2, 5, 12, 35, 70}, {}},
        {TREASURE_OF_GLORY, BOOKS, {10}, {}},
        {STICKER_SET_AXE, STICKERS, {60, 60, 60}, {}},
        {GOLDEN_SWORDMAN_AVATAR_SKIN,
         SKINS,
         {25, 25, 25, 25, 25, 35, 35, 35, 35,  45,  45,  45,  45, 60,
          60, 60, 75, 75, 75, 90, 90, 90, 105, 105, 105, 135, 135},
         {}},
        {MAP_FROZEN_LAND, LANDS, {200, 200, 200}, {}},
        {HANDFUL_OF_COINS, COINS, {1, 5, 20, 120, 250, 550}, {10, 50, 200, 1200, 2500, 5500}},
        {HANDFUL_OF_TALENT_STONES, STONES, {1, 5, 20, 120, 250, 550}, {3, 15, 60, 360, 750, 1650}},
    };
    Shop shop;
    shop.enter();
    int& gems = shop.player.PlayerDataFile.Money;
    std::size_t items = 0;
    for (const Row& row : rows) {
        for (std::size_t i = 0; i < row.prices.size(); ++i, ++items) {
            const auto id = static_cast<SHOP_ITEM_ID>(static_cast<int>(row.first) + static_cast<int>(i));
            SCOPED_TRACE(text(id));
            std::vector<int> expected = belongings(shop);
            gems = row.prices[i] - 1;
            shop.item(id).OnTouchEvent();
            EXPECT_EQ(belongings(shop), expected);
            EXPECT_EQ(gems, row.prices[i] - 1);
            shop.screen().RefreshTopGUI();
            EXPECT_NE(shop.item(id).PriceTxt->color(), Color());  // white is what he can pay

            ++gems;
            shop.screen().RefreshTopGUI();
            EXPECT_EQ(shop.item(id).PriceTxt->color(), Color());
            shop.item(id).OnTouchEvent();
            expected[static_cast<std::size_t>(row.kind)] += row.amounts.empty() ? 1 : row.amounts[i];
            EXPECT_EQ(belongings(shop), expected);
            EXPECT_EQ(gems, 0);
        }
    }
    EXPECT_EQ(items, 51u);  // all there are
    shop.world.step();
    EXPECT_NE(files::read(shop.world.dataFolder() / "playerdata")->find("\"Money\":0,"), std::string::npos);
}

TEST(Shop, TakesWhatIsSoldOutAwayWhenThePlayerLeaves) {
    Shop shop;
    shop.player.PlayerDataFile.Money = 1000;
    shop.player.UnlockMap = {MINI_MAP::HOLLY, MINI_MAP::ICE, MINI_MAP::SMUG};
    shop.enter();
    EXPECT_EQ(shop.groups(), (std::vector<std::size_t>{5, 1, 3, 27, 1, 6, 6}));
    ShopItemSlot& land = shop.item(SHOP_ITEM_ID::MAP_FIRELAND);
    land.OnTouchEvent();
    land.OnTouchEvent();
    EXPECT_EQ(shop.player.PlayerDataFile.Money, 800);
    EXPECT_TRUE(land.SoldOutTxt->isActive());
    EXPECT_EQ(shop.groups().size(), 7u);
    shop.screen().SelectTab(TAB_GUI::START_BATTLE, true);
    shop.world.run(1);
    EXPECT_EQ(shop.groups(), (std::vector<std::size_t>{5, 1, 3, 27, 6, 6}));
}

TEST(Shop, ShowsWhereCoinsAndTalentStonesAreSold) {
    Shop shop;
    shop.open();
    shop.tab = shop.world.findAll<ShopTabGUI>().at(0);
    for (bool isCoins : {true, false}) {
        shop.screen().SelectTab(TAB_GUI::SHOP, true);  // it was never seen before
        isCoins ? shop.tab->ScrollToGoldItems() : shop.tab->ScrollToTalentStoneItems();
        shop.world.run(2);
        const Rect window = shop.tab->ShopScrollRect->object().rectangle()->worldBounds();
        const auto id = isCoins ? SHOP_ITEM_ID::HANDFUL_OF_COINS : SHOP_ITEM_ID::HANDFUL_OF_TALENT_STONES;
        EXPECT_TRUE(window.contains(shop.item(id).object().rectangle()->worldBounds().center()));
    }
}

TEST(Shop, OpensItsChestAndShowsTheBookInIt) {
    Shop shop;
    shop.player.PlayerDataFile.Money = 10;
    shop.player.PlayerDataFile.PlayerTrophyTomeBookRemain = {{TROPHY_TOME_BOOK::LEVEL_1, 1}};
    shop.player.PlayerDataFile.PrevUseTrophyTomeBook = 0;
    shop.enter();
    const int books = belongings(shop)[BOOKS];
    const CanvasGroup& badge = *shop.world.findAll<TomeBookButton>().at(0)->TrophyNotificationCanvasGroup;
    EXPECT_EQ(badge.alpha(), 0);
    player::press("TREASURE_OF_GLORY");
    EXPECT_EQ(badge.alpha(), 1);
    shop.player.PlayerDataFile = GameDataHelper::LoadPlayerData().value();  // who quits now has paid for a book
    EXPECT_EQ(shop.player.PlayerDataFile.Money, 0);
    EXPECT_EQ(belongings(shop)[BOOKS], books + 1);
    EXPECT_TRUE(shop.screen().dialogs()->CheckIDialogActive(DIALOG_MENU_GUI::UNLOCK_TREASURE_ITEM_DIALOG));
    shop.world.run(1);
    player::press("TouchArea");  // too early
    EXPECT_TRUE(shop.screen().dialogs()->IsDialogActive());
    shop.world.run(4);
    player::press("TouchArea");
    shop.world.run(1);
    EXPECT_FALSE(shop.screen().dialogs()->IsDialogActive());
}
