#pragma once
// One item on sale. A touch buys it at once; without enough gems nothing happens.
#include "design/Rewards.h"
#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "menu/shell/Menu.h"
#include "services/VornGameObject.h"

class ShopItemSlot : public VornGameObject {
public:
    void OnTouchEvent();
    void RefreshPrice();
    SHOP_ITEM_ID GetShopItemID() const { return id_; }
    // Bought for good. It says so until the player leaves the shop.
    bool IsOutOfStock() const { return isOutOfStock_; }

    engine::TextControl *NameTxt = nullptr, *PriceTxt = nullptr;
    engine::Image* IconImg = nullptr;
    engine::SceneObject* CostPnl = nullptr;
    engine::SceneObject* SoldOutTxt = nullptr;  // only what sells out has one
    engine::Image* HighlightEffect = nullptr;   // rays behind the best items of a kind

protected:
    void show(SHOP_ITEM_ID id, const std::string& name, int price, const engine::Sprite* icon);
    void showHighlight();
    virtual bool buy() = 0;  // false: too few gems, and nothing has changed
    virtual void onBought() {}
    virtual bool rises() const { return true; }  // shows what was bought and what it cost
    virtual std::optional<TAB_GUI> home() const { return TAB_GUI::START_BATTLE; }  // where it is found afterwards

private:
    engine::Routine giveWay();
    SHOP_ITEM_ID id_{};
    std::string name_;
    int price_ = 0;
    bool isOutOfStock_ = false;
};

// A slot knows its item by the record of the design.
template <class Record>
class ShopSlot : public ShopItemSlot {
public:
    void Initialize(const Record& item) {
        Item = item;
        Refresh();
    }
    virtual void Refresh() = 0;
    Record Item;
};

class ShopTrophyTomeBookItemSlot : public ShopSlot<TomeBookShopItem> {
public:
    void Refresh() override;
    engine::TextControl* BonusTxt = nullptr;
    engine::Image* Window = nullptr;  // in the light of its book
    TROPHY_TOME_BOOK TomeBookID{};

protected:
    bool buy() override;
    void onBought() override;
};

// Holds a book that nobody knows before.
class ShopTreasureTomeBookSlot : public ShopSlot<TreasureTomeBookShopItem> {
public:
    void Refresh() override;
    engine::TextControl* ValueTxt = nullptr;

protected:
    bool buy() override;
    void onBought() override;
    bool rises() const override { return false; }

private:
    engine::Routine rattle();
};

class ShopStickerSlot : public ShopSlot<StickerShopItem> {
public:
    void Refresh() override;

protected:
    bool buy() override;
};

class ShopAvatarSlot : public ShopSlot<AvatarShopItem> {
public:
    void Refresh() override;

protected:
    bool buy() override;
    std::optional<TAB_GUI> home() const override { return TAB_GUI::CARDS; }
};

class ShopMapItemSlot : public ShopSlot<MapShopItem> {
public:
    void Refresh() override;

protected:
    bool buy() override;
    void onBought() override;
};

// Gems for coins or talent stones.
class ShopPremiumTradingItemSlot : public ShopSlot<TradingShopItem> {
public:
    void Refresh() override;
    engine::TextControl* ValueTxt = nullptr;
    engine::Image *KindImg = nullptr, *Window = nullptr;

protected:
    bool buy() override;
    void onBought() override;
    std::optional<TAB_GUI> home() const override { return std::nullopt; }  // money has its own way
};
