/*
 * Offers to fill up the stamina, in a normal or a special layout, of which AssignData shows one.
 * Both buy buttons go through buy() and differ in what follows once the dialog has closed. The
 * lucky OK button buys nothing and goes on to the battle without the stamina check.
 */
#include "menu/dialogs/ConfirmBuyFullStaminaDialogController.h"

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "menu/shell/Price.h"
#include "profile/IAPManagerController.h"
#include "profile/PlayerData.h"
#include "services/Analytics.h"

using namespace engine;

namespace {

int playerLevel() { return PlayerData::Instance->PlayerDataFile.Level; }

void show(CanvasGroup& group, bool isShown) {
    group.setAlpha(isShown ? 1 : 0);
    // Alpha alone would leave the unseen group in the way of touches meant for the other one.
    group.isInteractable = group.blocksTouches = isShown;
}

}  // namespace

void ConfirmBuyFullStaminaDialogController::AssignData(const FullStaminaArguments& arguments) {
    show(*SpecialModeGroupCV, arguments.IsSpecialMode);
    show(*NormalModeGroupCV, !arguments.IsSpecialMode);
    const SavedPlayerData& player = PlayerData::Instance->PlayerDataFile;
    // One unit of Money for each missing point: with 14 of 20 left the price is 6.
    const int price = player.MaxRemainStaminaForEnterBattle - player.RemainStaminaForEnterBattle;
    for (TextControl* control : {PriceTxt, LuckyPriceTxt}) showPrice(*control, price, player.Money);
    LuckyRefillTitleTxt->setText(upperCase(DesignHelper::GetDesignTitleLuckyRefillText()));
    LuckyDescRefillTxt->setText(upperCase(DesignHelper::GetDesignDescLuckyRefillText()));
}

void ConfirmBuyFullStaminaDialogController::buy(Action then) {
    // Logged before the purchase is tried, so attempts that fail are counted too.
    IAnalytics::get().LogEventBuyStaminaFullFill(playerLevel());
    if (IAPManagerController::Instance->BuyFullStamina()) {
        // The next step is handed to HideDialog on success alone. If the purchase fails it is
        // dropped, and the player lands in the shop instead.
        menuScreen().RefreshTopGUI();
        menuScreen().dialogs()->HideDialog(std::move(then), true);
    } else {
        menuScreen().SelectTab(TAB_GUI::SHOP, false);
        menuScreen().HideDialog(true);
    }
}

void ConfirmBuyFullStaminaDialogController::OnBtnBuyTouchEvent() { buy({}); }

void ConfirmBuyFullStaminaDialogController::OnBtnCancelTouchEvent() {
    IAnalytics::get().LogEventBuyStaminaCancel(playerLevel());
    menuScreen().HideDialog(true);
}

void ConfirmBuyFullStaminaDialogController::OnBtnLuckyBuyTouch() {
    // The battle starts the usual way here, now that the stamina has been filled up.
    buy([] { menuScreen().GetTabStartBattleGUI()->OnBtnStarBattleOnlinePressed(); });
}

void ConfirmBuyFullStaminaDialogController::OnBtnLuckyOkTouch() {
    menuScreen().dialogs()->HideDialog(
        [] { menuScreen().GetTabStartBattleGUI()->OnBtnStartBattleOnlinePressedWithoutCheckStamina(); }, true);
}

COMPONENT(ConfirmBuyFullStaminaDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(NormalModeGroupCV, SpecialModeGroupCV, PriceTxt, LuckyRefillTitleTxt, LuckyDescRefillTxt, LuckyPriceTxt);
    HANDLES(OnBtnBuyTouchEvent, OnBtnCancelTouchEvent, OnBtnLuckyBuyTouch, OnBtnLuckyOkTouch);
}
