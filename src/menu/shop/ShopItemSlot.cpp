#include "menu/shop/ShopItemSlot.h"

#include "engine/scene/ComponentTable.h"
#include "menu/shell/FloatingItems.h"
#include "menu/shell/Price.h"
#include "profile/PlayerData.h"
#include "services/Analytics.h"
#include "services/AudioController.h"

using namespace engine;

void ShopItemSlot::show(SHOP_ITEM_ID id, const std::string& name, int price, const Sprite* icon) {
    id_ = id;
    name_ = name;
    object().setName(text(id));
    NameTxt->setText(upperCase(name));
    price_ = price;
    IconImg->sprite = icon;
    if (SoldOutTxt) SoldOutTxt->setActive(isOutOfStock_);
}

void ShopItemSlot::RefreshPrice() { showPrice(*PriceTxt, price_, PlayerData::Instance->PlayerDataFile.Money); }

void ShopItemSlot::showHighlight() {
    constexpr float kRays = 0.75f, kTurnSeconds = 60;
    if (!HighlightEffect) return;
    HighlightEffect->setAlpha(kRays);
    tween::turn(HighlightEffect->object(), 360, kTurnSeconds).repeat(Tween::kForever);
}

void ShopItemSlot::OnTouchEvent() {
    AudioController::get().PlayButtonSound();
    if (isOutOfStock_ || !buy()) return;
    start(giveWay());
    if (rises()) {
        AudioController::get().PlaySound(AudioClipDefines::EFFECT_COLLECT_ACHIEVEMENT);
        floatBoughtItem(*IconImg, 0, home());
        floatPrice(*PriceTxt);
    }
    if (SoldOutTxt) {
        isOutOfStock_ = true;
        object().component<Button>()->isInteractable = false;
        CostPnl->setActive(false);
        SoldOutTxt->setActive(true);
    }
    if (IMenuScene* menu = IMenuScene::Instance) menu->screen()->RefreshTopGUI();
    onBought();
    IAnalytics::get().LogEventShopActivity(name_);
}

Routine ShopItemSlot::giveWay() {
    constexpr float kPressed = 0.96f, kDown = 0.06f, kUp = 0.2f;
    tween::cancel(object());
    tween::scale(object(), {kPressed, kPressed, 1}, kDown);
    co_await seconds(kDown);
    tween::scale(object(), {1, 1, 1}, kUp).ease(Ease::OUT_BACK);
}

COMPONENT(ShopItemSlot) {
    NEEDS(NameTxt, PriceTxt, IconImg, CostPnl);
    TAKES(SoldOutTxt, HighlightEffect);
    HANDLES(OnTouchEvent);
}
