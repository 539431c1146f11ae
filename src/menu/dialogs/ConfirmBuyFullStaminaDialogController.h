#pragma once
// Fills the player's energy for gems, one for each missing point. It is asked for in the bar on top, or comes by itself
// when there is too little for a battle: then the player may also fight on without rewards.
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/TextControl.h"
#include "menu/shell/IDialogGUIPanel.h"

class ConfirmBuyFullStaminaDialogController : public IDialogGUIPanel, public ITakes<FullStaminaArguments> {
public:
    void AssignData(const FullStaminaArguments& arguments) override;

    void OnBtnBuyTouchEvent();
    void OnBtnCancelTouchEvent();
    void OnBtnLuckyBuyTouch();  // and then into the battle
    void OnBtnLuckyOkTouch();   // into the battle, without rewards

    engine::CanvasGroup *NormalModeGroupCV = nullptr, *SpecialModeGroupCV = nullptr;
    engine::TextControl *PriceTxt = nullptr, *LuckyRefillTitleTxt = nullptr, *LuckyDescRefillTxt = nullptr,
                        *LuckyPriceTxt = nullptr;

private:
    void buy(Action then);
};
