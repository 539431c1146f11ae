// What each kind of item shows, and what buying it does.
#include <utility>

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "menu/shell/Menu.h"
#include "menu/shell/TreasureBonusManager.h"
#include "menu/shop/ShopItemSlot.h"
#include "names/AssetNames.h"
#include "profile/IAPManagerController.h"
#include "profile/StickerHelper.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {

// The instance is used without a null test, so the controller must exist before the first
// purchase.
IAPManagerController& purchases() { return *IAPManagerController::Instance; }

// Both kinds of book end here once they are bought. Without a menu or a home tab there is nothing
// on screen to update, and the call does nothing.
void refreshBooks() {
    if (IMenuScene* menu = IMenuScene::Instance)
        if (IHomeTab* home = menu->screen()->GetTabStartBattleGUI()) home->RefreshTrophyInformation(true);
}

}  // namespace

// ---- books ----

void ShopTrophyTomeBookItemSlot::Refresh() {
    // The distance from the first book's id is the book itself: TOME_OF_GLORY_1 gives 0, the id
    // two further on gives 2. This holds while both enums list the books in the same order without
    // gaps. It must come first, as the picture, the bonus, the window and buy() all read
    // TomeBookID.
    TomeBookID = static_cast<TROPHY_TOME_BOOK>(static_cast<int>(Item.ShopItemID) -
                                               static_cast<int>(SHOP_ITEM_ID::TOME_OF_GLORY_1));
    show(Item.ShopItemID, Item.Name, Item.Price, ResourceManager::GetTrophyTomeBookSprite(TomeBookID));
    BonusTxt->setText(text(DesignHelper::GetTrophyTomeBookBonus(TomeBookID)));
    // One window for each book, so TomeBookID has to stay between 0 and 4; book 3 gets
    // "screen/market/window_rune". Another book needs another entry here.
    static constexpr const char* kWindows[] = {"leaf", "leaf", "sky", "rune", "gold"};
    Window->sprite = load<Sprite>(join("screen/market/window_", kWindows[static_cast<int>(TomeBookID)]));
    if (TomeBookID >= TROPHY_TOME_BOOK::LEVEL_3) showHighlight();
}
bool ShopTrophyTomeBookItemSlot::buy() { return purchases().BuyTrophyTomeBook(TomeBookID, Item.Price); }
void ShopTrophyTomeBookItemSlot::onBought() { refreshBooks(); }

void ShopTreasureTomeBookSlot::Refresh() {
    show(Item.ShopItemID, Item.Name, Item.Price,
         ResourceManager::GetMenuGUISprite(SPRITE_NAME_RESOURCE::TREASURE_TROPHY_TOME_BOOK));
    ValueTxt->setText(text(Item.Value));
    // The routine loops without end, so one start serves the slot for good; Initialize gives it
    // through its one call of Refresh.
    start(rattle());
}
// Something inside wants to get out.
Routine ShopTreasureTomeBookSlot::rattle() {
    constexpr float kRest = 3, kShake = 0.06f;
    for (;;) {
        co_await seconds(kRest);
        Sequence shaking = tween::sequence(IconImg->object());
        // Five turns of 0.06 s make a shake of 0.3 s, and the closing 0 leaves the icon upright.
        // The loop does not wait for the shake, so the rest of 3 s counts from its beginning and
        // is long enough to contain it.
        for (float degrees : {4, -4, 3, -2, 0}) shaking.append(tween::turn(IconImg->object(), degrees, kShake));
    }
}
bool ShopTreasureTomeBookSlot::buy() { return purchases().BuyTreasureTomeBook(Item.Price); }
void ShopTreasureTomeBookSlot::onBought() {
    // The book is drawn here and not in buy(), which only takes the price. It comes before the
    // refresh, so that the home tab reads the new state, and before the dialog, which needs the
    // picture and home of what was won. Without a menu the book is still unlocked.
    const auto won = TreasureBonusManager::UnlockTrophyBook();
    refreshBooks();
    TreasureArguments arguments;
    arguments.Items = {{won.picture, 1, won.home}};
    arguments.IsHideAll = true;
    arguments.TreasureSkeletonDataAsset = GAME_PATH::TREASURE_TROPHY_TOME_BOOK_SKELETON_DATA_ASSET;
    if (IMenuScene* menu = IMenuScene::Instance)
        menu->screen()->dialogs()->ShowUnlockTreasureItemDialog(arguments, true);
}

// ---- what is bought once ----

void ShopStickerSlot::Refresh() {
    show(Item.ShopItemID, Item.Name, Item.Price, StickerHelper::GetDefaultAvatarStickerSprite(Item.StickerSetID));
}
bool ShopStickerSlot::buy() { return purchases().BuyStickerSet(Item.Price, Item.StickerSetID); }

void ShopAvatarSlot::Refresh() {
    show(Item.ShopItemID, Item.Name, Item.Price,
         ResourceManager::GetSlotSprite(Item.Kind.SoldierRace, Item.Kind.SoldierClass, false, false,
                                        SOLDIER_SKIN_TYPE::GOLDEN));
}
bool ShopAvatarSlot::buy() { return purchases().BuyGoldenAvatar(Item.Price, Item.Kind); }

void ShopMapItemSlot::Refresh() {
    // A map's record keeps its price in GemCost, not in Price as the other kinds do.
    show(Item.ShopItemID, Item.Name, Item.GemCost,
         ResourceManager::GetMiniMapInAtlas(ResourceManager::GetMapNameSprite(Item.ID)));
}
// Only the id is handed over, while the other kinds pass their price along. GemCost in this slot
// therefore decides what is shown, not what is charged.
bool ShopMapItemSlot::buy() { return purchases().BuyMap(Item.ID); }
void ShopMapItemSlot::onBought() {
    if (IMenuScene* menu = IMenuScene::Instance)
        if (IHomeTab* home = menu->screen()->GetTabStartBattleGUI()) home->RefreshMap();
}

// ---- trades ----

void ShopPremiumTradingItemSlot::Refresh() {
    // One record type serves both trades: a positive CoinValue makes it a trade for coins,
    // anything else one for talent stones. buy() and onBought() test the same field, so the three
    // agree.
    const bool isCoins = Item.CoinValue > 0;
    const auto first = isCoins ? SHOP_ITEM_ID::HANDFUL_OF_COINS : SHOP_ITEM_ID::HANDFUL_OF_TALENT_STONES;
    // Counted from the smallest trade of the same currency, whose ids must follow each other by
    // size. The id two after HANDFUL_OF_COINS gives 2 + 1 = 3 and so the picture "shop_coin_3".
    const int size = static_cast<int>(Item.ShopItemID) - static_cast<int>(first) + 1;  // 1 to 6
    show(Item.ShopItemID, Item.Name, Item.Price,
         ResourceManager::GetSpriteIntoMenuAtlas(join(isCoins ? "shop_coin_" : "shop_gem_", size)));
    ValueTxt->setText(text(isCoins ? Item.CoinValue : Item.TalentStoneValue));
    KindImg->sprite = load<Sprite>(isCoins ? "screen/icons/icon_coin" : "screen/icons/icon_rune");
    Window->sprite = load<Sprite>(isCoins ? "screen/market/window_sun_small" : "screen/market/window_rune_small");
    if (size >= 4) showHighlight();
}
bool ShopPremiumTradingItemSlot::buy() {
    if (Item.CoinValue > 0) return purchases().BuyTradingCoin(Item.Price, Item.CoinValue);
    // A record with neither value stops at the test and returns false, before any purchase is
    // tried.
    return Item.TalentStoneValue > 0 && purchases().BuyTradingTalentStone(Item.Price, Item.TalentStoneValue);
}
void ShopPremiumTradingItemSlot::onBought() {
    const bool isCoins = Item.CoinValue > 0;
    // The flight starts at the icon and carries the same amount that buy() asked for.
    if (IMenuScene* menu = IMenuScene::Instance)
        menu->screen()->FlyToPurse(isCoins ? CURRENCY::COIN : CURRENCY::TALENT_STONE,
                                   isCoins ? Item.CoinValue : Item.TalentStoneValue, IconImg->object().position());
}

// Lists the controls of this class that Refresh writes to without a null test; the entries below
// do the same for their classes.
COMPONENT(ShopTrophyTomeBookItemSlot) {
    EXTENDS(ShopItemSlot);
    NEEDS(BonusTxt, Window);
}
COMPONENT(ShopTreasureTomeBookSlot) {
    EXTENDS(ShopItemSlot);
    NEEDS(ValueTxt);
}
COMPONENT(ShopStickerSlot) { EXTENDS(ShopItemSlot); }
COMPONENT(ShopAvatarSlot) { EXTENDS(ShopItemSlot); }
COMPONENT(ShopMapItemSlot) { EXTENDS(ShopItemSlot); }
COMPONENT(ShopPremiumTradingItemSlot) {
    EXTENDS(ShopItemSlot);
    NEEDS(ValueTxt, KindImg, Window);
}
