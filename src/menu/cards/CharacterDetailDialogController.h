#pragma once
// All about one unit: who it is, what it is worth at its three levels, a clip of it at work, its skins and talents, and
// how to get it.
#include <array>

#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "menu/cards/ClipReviewController.h"
#include "menu/cards/SummonDetailInfo.h"
#include "menu/cards/TalentDetailGUIController.h"
#include "menu/shell/IDialogGUIPanel.h"

class CharacterDetailDialogController : public IDialogGUIPanel, public ITakes<UnitDetailArguments> {
public:
    void Initialize() override;
    void AssignData(const UnitDetailArguments& arguments) override;
    void PrepareShowDialog() override;
    void ShowDialog(Action callback, bool isAnim) override;
    void HideDialog(Action callback, bool isAnim) override;
    void SetActiveDialogGUI(bool isActive) override;

    void OnCloseBtnTouch() { menuScreen().HideDialog(true); }
    void OnTalentBtnTouch();
    void OnTalentBackBtnTouch();
    void OnBtnInfoTouch() { SummonDetailPnl->Show(*DetailInfoBtn); }
    void OnSkinBtnTouch(SOLDIER_SKIN_TYPE skin);
    void OnInstantBuyTouch();

    engine::TextControl *NameTxt = nullptr, *TypeTxt = nullptr, *DetailInfoTxt = nullptr;
    engine::Image *AvatarImg = nullptr, *LockImg = nullptr;
    std::vector<engine::SceneObject*> StateItems;  // the rows of the values below
    engine::TextControl *StaminaTxt = nullptr, *HitPointsTxt = nullptr, *DamageTxt = nullptr, *AreaDamageTxt = nullptr,
                        *RangeTxt = nullptr, *AtkSpeedTxt = nullptr, *DeployTimeTxt = nullptr, *CountTxt = nullptr,
                        *MoveSpeedTxt = nullptr, *SummonMinionNameTxt = nullptr, *SummonNumberTxt = nullptr;
    engine::SceneObject* DetailInfoBtn = nullptr;
    engine::Button* CloseBtn = nullptr;
    ClipReviewController* ClipReview_GC = nullptr;
    SummonDetailInfo* SummonDetailPnl = nullptr;
    TalentDetailGUIController* TalentTreeController = nullptr;

    // In the order of SOLDIER_SKIN_TYPE.
    engine::CanvasGroup* VerticalSkinButtonsCG = nullptr;
    std::array<engine::Image*, 3> SkinBtnImages{}, SkinHighlightImgs{};

    engine::CanvasGroup *TalentBtn = nullptr, *InstantBuyBtn = nullptr;
    engine::TextControl *TalentBtnTitleTxt = nullptr, *TalentDevelopmentTxt = nullptr, *InstantBuyPriceTxt = nullptr;
    engine::Image* TalentLockImg = nullptr;
    engine::Vec3 TalentBtnCenterPos;  // local, while there is nothing to buy beside it

private:
    void showValues();
    void showTalentButton();

    // What stands around the values: skins, talents, purchase and description.
    void setReviewAlpha(float alpha);
    void setButtonsAlpha(float alpha);
    void setReviewInteractable(bool isInteractable);
    void fadeReview(float from, float to, Action end);
    engine::Routine showClip();
    void leaveUnit();

    bool isOwned(SOLDIER_SKIN_TYPE skin) const;
    void showSkins();
    void lightUp(SOLDIER_SKIN_TYPE skin, bool isAnim);  // the equipped one
    void showAvatar();
    engine::Routine changeAvatar();
    engine::Routine unlock();
    void putLockAway();

    CharacterSoldierKind kind_;  // in the skin that is shown, which may be one to dream of
    bool isLocked_ = false;      // the player doesn't have the unit
    bool hasTalents_ = false;
    int price_ = 0;  // coins
    engine::Vec3 avatarPlace_, talentBtnPlace_, lockPlace_;
    engine::RoutineHandle clipStart_, avatarChange_, unlocking_;
    engine::Ref<engine::Tween> reviewFade_;
};
