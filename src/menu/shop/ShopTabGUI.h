#pragma once
// The shop: groups of items in one long list. What can be bought once is gone when the player comes back.
#include <vector>

#include "engine/base/NamedEnum.h"
#include "engine/controls/ScrollView.h"
#include "engine/templates/Template.h"
#include "menu/shell/TabGUI.h"
#include "menu/shop/ShopItemSlot.h"

NAMED_ENUM(SHOP_GROUP, TROPHY_TOME_BOOK, TREASURE_TOME_BOOK, STICKER, GOLDEN_AVATAR_SKIN, MAP, PREMIUM_TRADING)

struct ShopItemGroupGUI {
    SHOP_GROUP ID{};
    engine::SceneObject *ShopGroupName = nullptr, *ShopGroupItem = nullptr, *ShopGroupLine = nullptr;
    std::vector<ShopItemSlot*> ShopItems;

    void RemoveItem(std::size_t index);
    void Destroy();
};

class ShopTabGUI : public TabGUI, public IShopTab {
public:
    void Initialize() override;
    void OnClose() override;
    void RefreshItemGroups() override;  // what is sold out goes, and a group with nothing left
    void RefreshPrices() override;
    void ScrollToGoldItems() override { scrollTo(coins_); }
    void ScrollToTalentStoneItems() override { scrollTo(talentStones_); }

    ShopItemGroupGUI* GetShopItemGroup(SHOP_GROUP groupID);  // the first one; null when there is none

    engine::ScrollView* ShopScrollRect = nullptr;
    engine::SceneObject* ShopItemContent = nullptr;
    std::vector<ShopItemGroupGUI> ItemGroups;

private:
    struct Shelf;  // how a group looks
    template <class Slot, class Items>
    engine::SceneObject* addGroup(const Shelf& shelf, const Items& items);
    void scrollTo(const engine::SceneObject* head);
    engine::Routine ScrollToItemGroup(const engine::SceneObject* head);

    engine::SceneObject *coins_ = nullptr, *talentStones_ = nullptr;  // heads of the two trades
    engine::RoutineHandle scrolling_;
};
