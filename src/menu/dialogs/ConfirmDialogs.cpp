#include "menu/dialogs/ConfirmDialogs.h"

#include <utility>

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "menu/shell/FloatingItems.h"
#include "menu/shell/Price.h"
#include "profile/IAPManagerController.h"
#include "profile/PlayerData.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {

const SavedPlayerData& profile() { return PlayerData::Instance->PlayerDataFile; }

}  // namespace

// ---- a locked unit ----

void ConfirmHeroDialogController::AssignData(const ConfirmHeroArguments& arguments) {
    wish_ = arguments;
    const auto& [race, soldierClass] = std::pair(wish_.Kind.SoldierRace, wish_.Kind.SoldierClass);
    const Ser_Soldier design = DesignHelper::GetDesignSoldierData(race, soldierClass, 1);
    NameTxt->setText(upperCase(DesignHelper::GetDesignLanguageSoldierName(design.SoldierNameTxtID)));
    AvatarImg->sprite = ResourceManager::GetSlotSprite(race, soldierClass, false, false, SOLDIER_SKIN_TYPE::NORMAL);
    showPrice(*MoneyTxt, wish_.RequireMoney, profile().Money);
}

// A second touch finds nothing more to buy.
void ConfirmHeroDialogController::OnConfirmBtnTouch() {
    menuScreen().dialogs()->HideDialog(
        [this] {
            const ConfirmHeroArguments wish = std::exchange(wish_, {});
            if (wish.Kind.SoldierClass != SOLDIER_CLASS::NONE)
                menuScreen().GetTabCardEquipment()->BuyHideCard(wish.Kind, wish.RequireMoney);
        },
        true);
}

// ---- a talent tree ----

void ConfirmUnlockTalentTreeDialog::AssignData(const ConfirmTalentTreeArguments& arguments) {
    TalentTreeIconImg->sprite = arguments.TitleIcon;
    showPrice(*BtnPriceTxt, arguments.Price, profile().TalentStone);
    _BoughtCallback = arguments.OnBought;
}

void ConfirmUnlockTalentTreeDialog::HideDialog(Action callback, bool isAnim) {
    _BoughtCallback = {};
    IDialogGUIPanel::HideDialog(std::move(callback), isAnim);
}

void ConfirmUnlockTalentTreeDialog::OnBtnBuyTouch() {
    if (const Action buy = std::exchange(_BoughtCallback, {})) buy();
    menuScreen().HideDialog(true);
}

void ConfirmUnlockTalentTreeDialog::OnBtnCancelTouch() { menuScreen().HideDialog(true); }

// ---- any item ----

void ConfirmBuyShopItemDialog::AssignData(const ConfirmShopItemArguments& arguments) {
    wish_ = arguments;
    NameTxt->setText(arguments.Title);
    DisplayIconImg->sprite = arguments.Icon;
    DescriptionTxt->setText(arguments.Description);
    isEnough_ = showPrice(*PriceTxt, arguments.Price, profile().Money);
}

void ConfirmBuyShopItemDialog::OnConfirmBtnTouch() {
    if (!isEnough_) return menuScreen().HideDialog(true);
    if (wish_.OnBuy) wish_.OnBuy();
    if (!wish_.IsAutoHide) return;
    floatBoughtItem(*DisplayIconImg, 1);
    menuScreen().HideDialog(true);
}

void ConfirmBuyShopItemDialog::HideDialog(Action callback, bool isAnim) {
    wish_.OnBuy = {};
    IDialogGUIPanel::HideDialog(std::move(callback), isAnim);
}

// ---- a land ----

void ConfirmMiniMapDialogController::AssignData(const ConfirmMapArguments& arguments) {
    wish_ = arguments;
    NameTxt->setText(upperCase(DesignHelper::GetDesignMapName(wish_.Map)));
    MapDisplayImg->sprite = ResourceManager::GetMiniMapInAtlas(ResourceManager::GetMapNameSprite(wish_.Map));
    _EnoughMoney = showPrice(*GemTxt, DesignHelper::GetDesignMapMoney(wish_.Map), profile().Money);
}

void ConfirmMiniMapDialogController::OnBtnBuyClick() {
    if (!_EnoughMoney) return menuScreen().HideDialog(true);
    if (IAPManagerController::Instance->BuyMap(wish_.Map)) start(showBought());
}

Routine ConfirmMiniMapDialogController::showBought() {
    _EnoughMoney = false;  // bought once
    if (const Action bought = std::exchange(wish_.OnBought, {})) bought();
    co_await nextFrame();
    co_await nextFrame();
    floatBoughtItem(*MapDisplayImg, 1);
    co_await nextFrame();
    menuScreen().HideDialog(true);
}

COMPONENT(ConfirmHeroDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(NameTxt, AvatarImg, MoneyTxt);
    HANDLES(OnConfirmBtnTouch);
}
COMPONENT(ConfirmUnlockTalentTreeDialog) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(TalentTreeIconImg, BtnPriceTxt);
    HANDLES(OnBtnBuyTouch, OnBtnCancelTouch);
}
COMPONENT(ConfirmBuyShopItemDialog) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(NameTxt, DisplayIconImg, DescriptionTxt, PriceTxt);
    HANDLES(OnConfirmBtnTouch);
}
COMPONENT(ConfirmMiniMapDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(NameTxt, MapDisplayImg, GemTxt);
    HANDLES(OnBtnBuyClick);
}
