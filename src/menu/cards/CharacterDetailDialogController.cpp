#include "menu/cards/CharacterDetailDialogController.h"

#include <algorithm>

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "menu/cards/UnitSheet.h"
#include "profile/PlayerData.h"

using namespace engine;

namespace {
constexpr float kClipWaits = 0.1f, kButtonsWait = 0.5f, kButtonsFade = 0.3f, kReviewFade = 0.35f;  // seconds
constexpr float kPaleTitle = 0.7f;

bool hasTalentTree(SOLDIER_CLASS soldierClass) {
    constexpr SOLDIER_CLASS kThose[] = {SOLDIER_CLASS::SWORDMAN, SOLDIER_CLASS::GIANT, SOLDIER_CLASS::CAVALRY,
                                        SOLDIER_CLASS::HUNTRESS, SOLDIER_CLASS::AXE};
    return std::ranges::find(kThose, soldierClass) != std::end(kThose);
}
}  // namespace

void CharacterDetailDialogController::Initialize() {
    IDialogGUIPanel::Initialize();
    avatarPlace_ = AvatarImg->object().localPosition();
    lockPlace_ = LockImg->object().localPosition();
    talentBtnPlace_ = TalentBtn->object().localPosition();
    SummonDetailPnl->Hide(false);
    TalentTreeController->Hide(nullptr, false);
    TalentTreeController->OnChosen = [this] { showValues(); };
}

void CharacterDetailDialogController::AssignData(const UnitDetailArguments& arguments) {
    leaveUnit();
    kind_ = arguments.Kind;
    const PlayerData& player = *PlayerData::Instance;
    isLocked_ = std::ranges::none_of(player.UnlockSoldierKinds,
                                     [&](const auto& own) { return own.SoldierClass == kind_.SoldierClass; });
    hasTalents_ = hasTalentTree(kind_.SoldierClass);
    const CardPrice price = DesignHelper::GetDesignUnlockCharacterPrice(kind_.SoldierRace, kind_.SoldierClass);
    price_ = price.coins;

    const Ser_Soldier soldier = DesignHelper::GetDesignSoldierData(kind_.SoldierRace, kind_.SoldierClass, 1);
    NameTxt->setText(std::string(DesignHelper::GetDesignLanguageSoldierName(soldier.SoldierNameTxtID)));
    TypeTxt->setText(std::string(DesignHelper::GetRaceNameText(kind_.SoldierRace)));
    DetailInfoTxt->setText(std::string(DesignHelper::GetSoldierDesc(soldier.SoldierDescriptionTxtID)));
    InstantBuyPriceTxt->setText(text(price_));
    LockImg->setAlpha(isLocked_ ? 1 : 0);
    InstantBuyBtn->object().setActive(isLocked_);
    TalentBtn->object().setLocalPosition(isLocked_ ? talentBtnPlace_ : TalentBtnCenterPos);

    showTalentButton();
    showValues();
    showSkins();
    TalentTreeController->AssignData(kind_, price.talentStones);
}

void CharacterDetailDialogController::showTalentButton() {
    TalentDevelopmentTxt->setAlpha(hasTalents_ ? 0 : 1);
    TalentLockImg->setAlpha(hasTalents_ ? 0 : 1);
    TalentBtnTitleTxt->setAlpha(hasTalents_ ? 1 : kPaleTitle);
}

// As the next battle has them.
void CharacterDetailDialogController::showValues() {
    kind_.TalentBranchSelectedIndices =
        PlayerData::Instance->GetDataSoldierTalentBranchIndices(kind_.SoldierRace, kind_.SoldierClass);
    const UnitSheet sheet = GetUnitSheet(kind_);
    StaminaTxt->setText(sheet.Stamina);
    HitPointsTxt->setText(sheet.HitPoints);
    DamageTxt->setText(sheet.Damage);
    AreaDamageTxt->setText(sheet.AreaDamage);
    RangeTxt->setText(sheet.Range);
    AtkSpeedTxt->setText(sheet.AtkSpeed);
    DeployTimeTxt->setText(sheet.DeployTime);
    CountTxt->setText(sheet.Count);
    MoveSpeedTxt->setText(sheet.MoveSpeed);
    SummonMinionNameTxt->setText(sheet.SummonMinionName);
    SummonNumberTxt->setText(sheet.SummonNumber);
    for (SceneObject* row : StateItems)
        row->setActive(row->child("NumberTxt")->component<TextControl>()->text() != "0");
    if (!sheet.Minion.isEmpty()) SummonDetailPnl->AssignData(sheet.Minion);
}

// ---- opening and closing ----

void CharacterDetailDialogController::PrepareShowDialog() {
    setReviewAlpha(1);
    setButtonsAlpha(0);
    setReviewInteractable(false);
}

void CharacterDetailDialogController::ShowDialog(Action callback, bool isAnim) {
    IDialogGUIPanel::ShowDialog(std::move(callback), isAnim);
    clipStart_ = start(showClip());
    if (ILesson* lesson = menuScreen().lesson()) lesson->DisplayTutorial();
}

// First the fight, so that the eye goes there, then what can be done.
Routine CharacterDetailDialogController::showClip() {
    VerticalSkinButtonsCG->isInteractable = true;
    co_await seconds(kClipWaits);
    ClipReview_GC->DisplayReview(kind_);
    co_await seconds(kButtonsWait);
    Tween& fade = tween::value(object(), 0, 1, kButtonsFade, [this](float alpha) { setButtonsAlpha(alpha); });
    reviewFade_ = fade;
    co_await fade;
    setReviewInteractable(true);
}

void CharacterDetailDialogController::HideDialog(Action callback, bool isAnim) {
    clipStart_.stop();
    setReviewInteractable(false);
    if (ILesson* lesson = menuScreen().lesson()) lesson->CompleteTutStep();
    IDialogGUIPanel::HideDialog(std::move(callback), isAnim);
}

void CharacterDetailDialogController::SetActiveDialogGUI(bool isActive) {
    IDialogGUIPanel::SetActiveDialogGUI(isActive);
    if (!isActive) leaveUnit();
}

void CharacterDetailDialogController::leaveUnit() {
    for (RoutineHandle* running : {&clipStart_, &avatarChange_, &unlocking_}) running->stop();
    if (Tween* fade = reviewFade_.get()) fade->cancel();
    ClipReview_GC->StopReview();
    putLockAway();
    tween::cancel(AvatarImg->object());
    AvatarImg->object().setLocalPosition(avatarPlace_);
    AvatarImg->object().setLocalScale(1);
    AvatarImg->setAlpha(1);
    tween::cancel(TalentBtn->object());
    SummonDetailPnl->Hide(false);
    TalentTreeController->Hide(nullptr, false);
    CloseBtn->closes = true;
}

// ---- talents instead of what stands around the values ----

void CharacterDetailDialogController::OnTalentBtnTouch() {
    if (menuScreen().lesson()) return;
    setReviewInteractable(false);
    CloseBtn->closes = false;  // the way back leads out of the talents first
    ClipReview_GC->Display(false);
    fadeReview(1, 0, [this] { TalentTreeController->Show(); });
}

void CharacterDetailDialogController::OnTalentBackBtnTouch() {
    CloseBtn->closes = true;
    auto back = [this] {
        ClipReview_GC->Display(true);
        fadeReview(0, 1, [this] { setReviewInteractable(true); });
    };
    TalentTreeController->Hide(back, true);
}

void CharacterDetailDialogController::fadeReview(float from, float to, Action end) {
    if (Tween* fade = reviewFade_.get()) fade->cancel();
    reviewFade_ = tween::value(object(), from, to, kReviewFade, [this](float alpha) {
                      setReviewAlpha(alpha);
                  }).then(std::move(end));
}

void CharacterDetailDialogController::setReviewAlpha(float alpha) {
    VerticalSkinButtonsCG->setAlpha(alpha);
    DetailInfoTxt->setAlpha(alpha);
    setButtonsAlpha(alpha);
}

void CharacterDetailDialogController::setButtonsAlpha(float alpha) {
    TalentBtn->setAlpha(alpha);
    InstantBuyBtn->setAlpha(alpha);
}

void CharacterDetailDialogController::setReviewInteractable(bool isInteractable) {
    VerticalSkinButtonsCG->isInteractable = isInteractable;
    TalentBtn->isInteractable = isInteractable && hasTalents_;
    InstantBuyBtn->isInteractable = isInteractable && isLocked_;
}

COMPONENT(CharacterDetailDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(NameTxt, TypeTxt, DetailInfoTxt, AvatarImg, LockImg, StateItems, StaminaTxt, HitPointsTxt, DamageTxt,
          AreaDamageTxt, RangeTxt, AtkSpeedTxt, DeployTimeTxt, CountTxt, MoveSpeedTxt);
    NEEDS(SummonMinionNameTxt, SummonNumberTxt, DetailInfoBtn, CloseBtn, ClipReview_GC, SummonDetailPnl,
          TalentTreeController, VerticalSkinButtonsCG, SkinBtnImages, SkinHighlightImgs, TalentBtn, InstantBuyBtn,
          TalentBtnTitleTxt, TalentDevelopmentTxt, InstantBuyPriceTxt, TalentLockImg);
    TAKES(TalentBtnCenterPos);
    HANDLES(OnCloseBtnTouch, OnTalentBtnTouch, OnTalentBackBtnTouch, OnBtnInfoTouch, OnSkinBtnTouch, OnInstantBuyTouch);
}
