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
    bool hasLands() { return tab->GetShopItemGroup(SHOP_GROUP::MAP) != nullptr; }
    ShopItemSlot& item(SHOP_ITEM_ID id) {
        for (const ShopItemGroupGUI& group : tab->ItemGroups)
            for (ShopItemSlot* slot : group.ShopItems)
                if (slot->GetShopItemID() == id) return *slot;
        throw std::out_of_range("not on sale: " + text(id));
    }
    ShopTabGUI* tab = nullptr;
};

// What a purchase may bring.
struct Belongings {
    int coins = 0, stones = 0, books = 0;
    std::size_t stickers = 0, skins = 0, lands = 0;
    explicit Belongings(const Shop& shop) {
        const SavedPlayerData& data = shop.player.PlayerDataFile;
        coins = data.Coin, stones = data.TalentStone;
        for (const auto& remain : data.PlayerTrophyTomeBookRemain) books += remain.number;
        stickers = data.UnlockableStickerSets.size(), skins = data.UnlockGoldenSkinTypes.size();
        lands = shop.player.UnlockMap.size();
    }
    void add(const ShopItemSlot& item) {
        if (const auto* trade = dynamic_cast<const ShopPremiumTradingItemSlot*>(&item))
            (trade->Item.CoinValue > 0 ? coins : stones) += parseInt(trade->ValueTxt->text()).value();
        else if (dynamic_cast<const ShopStickerSlot*>(&item))
            ++stickers;
        else if (dynamic_cast<const ShopAvatarSlot*>(&item))
            ++skins;
        else if (dynamic_cast<const ShopMapItemSlot*>(&item))
            ++lands;
        else
            ++books;
    }
    bool operator==(const Belongings&) const = default;
};

}  // namespace

TEST(Shop, SellsEachItemForItsPriceAndNothingWithoutIt) {
    Shop shop;
    shop.enter();
    int& gems = shop.player.PlayerDataFile.Money;
    for (const ShopItemGroupGUI& group : shop.tab->ItemGroups) {
        EXPECT_FALSE(group.ShopItems.empty());
        for (ShopItemSlot* item : group.ShopItems) {
            SCOPED_TRACE(item->NameTxt->text());
            const int price = parseInt(item->PriceTxt->text()).value();
            Belongings expected(shop);
            gems = price - 1;
            item->OnTouchEvent();
            EXPECT_TRUE(Belongings(shop) == expected);
            EXPECT_EQ(gems, price - 1);
            shop.screen().RefreshTopGUI();
            EXPECT_NE(item->PriceTxt->color(), Color());  // white is what he can pay

            ++gems;
            shop.screen().RefreshTopGUI();
            EXPECT_EQ(item->PriceTxt->color(), Color());
            const std::uint64_t progress = shop.player.PlayerStuffDataFile.SyncXp;
            item->OnTouchEvent();
            EXPECT_GT(shop.player.PlayerStuffDataFile.SyncXp, progress) << "an older copy would take it away";
            expected.add(*item);
            EXPECT_TRUE(Belongings(shop) == expected);
            EXPECT_EQ(gems, 0);
        }
    }
    shop.world.step();
    EXPECT_NE(files::read(shop.world.dataFolder() / "playerdata")->find("\"Money\":0,"), std::string::npos);
}

TEST(Shop, TakesWhatIsSoldOutAwayWhenThePlayerLeaves) {
    Shop shop;
    shop.player.PlayerDataFile.Money = 1000;
    shop.player.UnlockMap = {MINI_MAP::HOLLY, MINI_MAP::ICE, MINI_MAP::SMUG};
    shop.player.PlayerDataFile.UnlockGoldenSkinTypes = {{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN}};
    shop.enter();
    EXPECT_FALSE(shop.world.find("GOLDEN_SWORDMAN_AVATAR_SKIN"));
    EXPECT_TRUE(shop.world.find("GOLDEN_AXE_AVATAR_SKIN"));
    ShopItemSlot& land = shop.item(SHOP_ITEM_ID::MAP_FIRELAND);
    land.OnTouchEvent();
    land.OnTouchEvent();
    EXPECT_EQ(shop.player.PlayerDataFile.Money, 800);
    EXPECT_TRUE(land.SoldOutTxt->isActive());
    EXPECT_TRUE(shop.hasLands());
    shop.screen().SelectTab(TAB_GUI::START_BATTLE, true);
    shop.world.run(1);
    EXPECT_FALSE(shop.hasLands());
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
    const int books = Belongings(shop).books;
    const CanvasGroup& badge = *shop.world.findAll<TomeBookButton>().at(0)->TrophyNotificationCanvasGroup;
    EXPECT_EQ(badge.alpha(), 0);
    player::press("TREASURE_OF_GLORY");
    EXPECT_EQ(badge.alpha(), 1);
    shop.player.PlayerDataFile = GameDataHelper::LoadPlayerData().value();  // who quits now has paid for a book
    EXPECT_EQ(shop.player.PlayerDataFile.Money, 0);
    EXPECT_EQ(Belongings(shop).books, books + 1);
    EXPECT_TRUE(shop.screen().dialogs()->CheckIDialogActive(DIALOG_MENU_GUI::UNLOCK_TREASURE_ITEM_DIALOG));
    shop.world.run(1);
    player::press("TouchArea");  // too early
    EXPECT_TRUE(shop.screen().dialogs()->IsDialogActive());
    shop.world.run(4);
    player::press("TouchArea");
    shop.world.run(1);
    EXPECT_FALSE(shop.screen().dialogs()->IsDialogActive());
}

TEST(Shop, ADoubleTapPaysOnce) {
    for (const float gap : {0.0f, 0.2f, 0.35f}) {
        Shop shop;
        int& gems = shop.player.PlayerDataFile.Money = 1000;
        shop.enter();
        for (auto [item, price] : {std::pair{"TOME_OF_GLORY_5", 70}, {"TREASURE_OF_GLORY", 10}}) {
            const int before = gems;
            const Vec2 place = player::placeOf(item);
            player::press(place);
            shop.world.run(gap);
            player::press(place);
            shop.world.run(1);
            EXPECT_EQ(before - gems, price) << item << " " << gap;
        }
    }
}

TEST(Shop, ADoubleTapOnItsGlidingListPaysNothing) {
    Shop shop;
    const int gems = shop.player.PlayerDataFile.Money = 1000;
    shop.enter();
    const Vec2 place = player::placeOf("TOME_OF_GLORY_3");
    player::drag(place, place + Vec2{0, 40});
    for (int taps = 0; taps < 2; ++taps) {
        shop.world.run(0.2f);
        player::press(place);
    }
    EXPECT_EQ(shop.player.PlayerDataFile.Money, gems);
    shop.world.run(0.5f);
    player::press(place);
    EXPECT_LT(shop.player.PlayerDataFile.Money, gems);
}

TEST(Shop, SellsNothingWhileItStillComes) {
    Shop shop;
    const int gems = shop.player.PlayerDataFile.Money = 1000;
    shop.open();
    for (const float moment : {0.4f, 0.45f, 0.5f}) {
        shop.screen().SelectTab(TAB_GUI::START_BATTLE, false);
        shop.screen().SelectTab(TAB_GUI::SHOP, true);
        shop.world.run(moment);
        player::press(player::find("TOME_OF_GLORY_3")->position().xy());
        EXPECT_EQ(shop.player.PlayerDataFile.Money, gems) << moment;
    }
}
