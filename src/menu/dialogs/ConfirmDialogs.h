#pragma once
// Dialogs that ask before something is bought. Too little money is never told in words: the price turns red, or nothing
// happens.
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "menu/shell/IDialogGUIPanel.h"

// A locked unit for gems.
class ConfirmHeroDialogController : public IDialogGUIPanel, public ITakes<ConfirmHeroArguments> {
public:
    void AssignData(const ConfirmHeroArguments& arguments) override;
    void OnConfirmBtnTouch();
    engine::TextControl *NameTxt = nullptr, *MoneyTxt = nullptr;
    engine::Image* AvatarImg = nullptr;

private:
    ConfirmHeroArguments wish_;
};

// A further talent tree for talent stones.
class ConfirmUnlockTalentTreeDialog : public IDialogGUIPanel, public ITakes<ConfirmTalentTreeArguments> {
public:
    void AssignData(const ConfirmTalentTreeArguments& arguments) override;
    void HideDialog(Action callback, bool isAnim) override;
    void OnBtnBuyTouch();
    void OnBtnCancelTouch();
    engine::Image* TalentTreeIconImg = nullptr;
    engine::TextControl* BtnPriceTxt = nullptr;

private:
    Action _BoughtCallback;
};

// Anything else for gems: a picture, a name, what it is and what it costs.
class ConfirmBuyShopItemDialog : public IDialogGUIPanel, public ITakes<ConfirmShopItemArguments> {
public:
    void AssignData(const ConfirmShopItemArguments& arguments) override;
    void HideDialog(Action callback, bool isAnim) override;
    void OnConfirmBtnTouch();
    engine::TextControl *NameTxt = nullptr, *DescriptionTxt = nullptr, *PriceTxt = nullptr;
    engine::Image* DisplayIconImg = nullptr;

private:
    ConfirmShopItemArguments wish_;
    bool isEnough_ = false;
};

// A land to fight on.
class ConfirmMiniMapDialogController : public IDialogGUIPanel, public ITakes<ConfirmMapArguments> {
public:
    void AssignData(const ConfirmMapArguments& arguments) override;
    void OnBtnBuyClick();
    engine::TextControl *NameTxt = nullptr, *GemTxt = nullptr;
    engine::Image* MapDisplayImg = nullptr;

private:
    engine::Routine showBought();
    ConfirmMapArguments wish_;
    bool _EnoughMoney = false;
};
