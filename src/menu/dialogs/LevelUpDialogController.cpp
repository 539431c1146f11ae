#include "menu/dialogs/LevelUpDialogController.h"

#include <utility>

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "menu/shell/Pulse.h"
#include "profile/PlayerData.h"
#include "services/AudioController.h"
#include "services/ButtonRelease.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {

constexpr float kFade = 0.25f, kCardsFall = 0.65f, kCardToMiddle = 0.45f;  // seconds
constexpr float kAbove = 1000;                                             // local y of what is out of sight
constexpr float kPale = 0.45f;                                             // alpha of a button that waits for a choice

void setShown(Button& button, CanvasGroup& group, bool isShown) {
    group.object().setActive(isShown);
    group.setAlpha(isShown ? 1 : 0);
    button.isInteractable = isShown;
}

// It can be pressed once it is all there.
void fadeIn(Button& button, CanvasGroup& group, float alpha = 1) {
    setShown(button, group, true);
    button.isInteractable = false;
    tween::fade(group.object(), group, alpha, kFade).from(0).then([&button] { button.isInteractable = true; });
}

}  // namespace

// ---- a card ----

void LevelUpBonusCardSlot::Initialize(LevelUpDialogController& dialog, const CharacterSoldierKind& kind, int indexID) {
    dialog_ = &dialog;
    Kind = kind;
    IndexID = indexID;
    const Ser_Soldier design = DesignHelper::GetDesignSoldierData(kind.SoldierRace, kind.SoldierClass, 1);
    NameTxt->setText(upperCase(DesignHelper::GetDesignText(design.SoldierNameTxtID)));
    CardImg->sprite =
        ResourceManager::GetSlotSprite(kind.SoldierRace, kind.SoldierClass, false, false, SOLDIER_SKIN_TYPE::NORMAL);
    HighlightCardImg->setAlpha(0);
}

void LevelUpBonusCardSlot::OnTouchEvent() {
    AudioController::get().PlayButtonSound();
    dialog_->OnSummonCardTouch(IndexID);
}

void LevelUpBonusCardSlot::DisplayReview() {
    if (auto clip = ReviewController->component<IClipReview>()) clip->DisplayReview(Kind);
}

void LevelUpBonusCardSlot::SelectedCard(bool isSelected) {
    const float size = isSelected ? 1.05f : 1;
    tween::cancel(CardImg->object());
    tween::cancel(HighlightCardImg->object());
    tween::scale(CardImg->object(), {size, size, 1}, AnimTime);
    tween::fade(HighlightCardImg->object(), *HighlightCardImg, isSelected ? 1 : 0, AnimTime);
}

// ---- the chest ----

void LevelUpDialogController::Initialize() {
    IDialogGUIPanel::Initialize();
    cardsHome_ = SummonCardGroupPnl->localPosition().y;
    ChestSke->skeleton->onEvent(*this, [this](const std::string& event, const SkeletonEntryPtr&) {
        if (event == "open_treasure" && std::exchange(isOpening_, false)) start(ShowSummonCardsBonusState());
    });
}

void LevelUpDialogController::AssignData(const LevelUpArguments& arguments) {
    offer_ = arguments;
    LevelTxt->setText(text(arguments.Level));
}

void LevelUpDialogController::InitCardStructure() {
    for (LevelUpBonusCardSlot* slot : LevelUpCardSlots) slot->object().destroy();
    LevelUpCardSlots.clear();
    _SelectedCardIndex = -1;
    SummonCardGroupPnl->component<LayoutGroup>()->setEnabled(true);
    for (const CharacterSoldierKind& kind : offer_.Kinds) {
        auto slot = LevelUpSlotPrefab->spawn(SummonCardGroupPnl).component<LevelUpBonusCardSlot>();
        slot->Initialize(*this, kind, static_cast<int>(LevelUpCardSlots.size()));
        LevelUpCardSlots.push_back(slot);
    }
}

// The crest falls into its place, then the title jumps out.
void LevelUpDialogController::showLevel() {
    constexpr float kWait = 0.4f, kFall = 0.22f, kJump = 0.3f;
    SceneObject &crest = *CrestImg, &title = TitleLevelUpTxt->object();
    for (SceneObject* part : {&crest, &title}) {
        tween::cancel(*part);
        part->setLocalScale(0);
    }
    tween::scale(crest, {1, 1, 1}, kFall).from(1.8f).delay(kWait).ease(Ease::IN_CUBIC).then([&crest] {
        tween::scale(crest, {1.12f, 0.9f, 1}, kFall / 3).thereAndBack();
    });
    tween::scale(title, {1, 1, 1}, kJump).from(0).delay(kWait + kFall).ease(Ease::OUT_BACK);
}

void LevelUpDialogController::shine(bool isOn) {
    constexpr float kBright = 0.9f;
    isOn ? LightColumnEffect->play() : LightColumnEffect->stop();
    tween::fade(LightColumnImg->object(), *LightColumnImg, isOn ? kBright : 0, kFade);
}

void LevelUpDialogController::PrepareShowDialog() {
    InitCardStructure();
    showLevel();
    isOpening_ = isDone_ = false;
    TitleSummonCanvasGroup->setAlpha(0);
    TitleLevelUpTxt->setAlpha(1);
    setShown(*SummonBtn, *SummonBtnCanvasGroup, false);
    setShown(*OkieBtn, *OkieBtnCanvasGroup, false);
    setShown(*TapToOpenBtn, *TapToOpenBtnCanvasGroup, true);
    pulse(TapToOpenBtn->object(), kButtonPulse);
    LevelUpPnl->object().setActive(true);
    LevelUpPnl->setAlpha(1);
    ChestTouchArea->setActive(true);
    ChestSke->Wait();
    shine(true);
    setLocalY(*SummonCardGroupPnl, SlideMotion::kHiddenY);  // nobody sees them pass as the dialog comes
    if (offer_.IsChestOpen) start(ShowSummonCardsBonusState());
}

void LevelUpDialogController::OnChestTouch() {
    if (!TapToOpenBtn->isInteractable) return;
    ChestTouchArea->setActive(false);
    TapToOpenBtn->isInteractable = false;
    isOpening_ = true;
    tween::cancel(*CrestImg);
    tween::scale(*CrestImg, {0, 0, 1}, 0.2f).ease(Ease::IN_BACK);  // out of its way
    ChestSke->Open();
}

void LevelUpDialogController::OnBtnTapTouch() {
    playButtonRelease(ButtonReleaseEffectPrefab, TapToOpenBtn->object());
    OnChestTouch();
}

Routine LevelUpDialogController::ShowSummonCardsBonusState() {
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_UNLOCK_NEW_UNIT);
    shine(false);
    co_await nextFrame();
    auto& row = *SummonCardGroupPnl->component<LayoutGroup>();
    row.layoutNow();
    row.setEnabled(false);  // the cards move one by one from now on
    tween::fade(LevelUpPnl->object(), *LevelUpPnl, 0, kFade);
    tween::moveLocalY(*SummonCardGroupPnl, cardsHome_, kCardsFall).from(kAbove).ease(Ease::OUT_BACK);
    co_await seconds(kCardsFall);
    LevelUpPnl->object().setActive(false);
    for (LevelUpBonusCardSlot* slot : LevelUpCardSlots) slot->DisplayReview();
    co_await seconds(0.1f);
    tween::fade(TitleLevelUpTxt->object(), *TitleLevelUpTxt, 0, kFade);
    co_await seconds(0.15f);
    tween::fade(TitleSummonCanvasGroup->object(), *TitleSummonCanvasGroup, 1, kFade).from(0);
    fadeIn(*SummonBtn, *SummonBtnCanvasGroup, _SelectedCardIndex < 0 ? kPale : 1);
}

// ---- the choice ----

void LevelUpDialogController::OnSummonCardTouch(int index) {
    if (isDone_ || index == _SelectedCardIndex) return;
    if (_SelectedCardIndex < 0)
        tween::fade(SummonBtnCanvasGroup->object(), *SummonBtnCanvasGroup, 1, kFade);
    else
        LevelUpCardSlots[static_cast<std::size_t>(_SelectedCardIndex)]->SelectedCard(false);
    LevelUpCardSlots.at(static_cast<std::size_t>(index))->SelectedCard(true);
    _SelectedCardIndex = index;
}

void LevelUpDialogController::OnBtnSummonTouch() {
    if (_SelectedCardIndex < 0 || std::exchange(isDone_, true)) return;
    playButtonRelease(ButtonReleaseEffectPrefab, SummonBtn->object());
    start(ShowFinalState());
}

Routine LevelUpDialogController::ShowFinalState() {
    tween::fade(TitleSummonCanvasGroup->object(), *TitleSummonCanvasGroup, 0, kFade);
    co_await seconds(0.15f);
    tween::fade(TitleLevelUpTxt->object(), *TitleLevelUpTxt, 1, kFade);
    SummonBtn->isInteractable = false;
    tween::fade(SummonBtnCanvasGroup->object(), *SummonBtnCanvasGroup, 0, kFade);
    const auto chosen = static_cast<std::size_t>(_SelectedCardIndex);
    for (std::size_t i = 0; i < LevelUpCardSlots.size(); ++i)
        if (i != chosen) tween::moveLocalY(LevelUpCardSlots[i]->object(), kAbove, kCardsFall).ease(Ease::IN_BACK);
    co_await seconds(kCardsFall);
    for (std::size_t i = 0; i < LevelUpCardSlots.size(); ++i)
        if (i != chosen) LevelUpCardSlots[i]->object().setActive(false);  // or they pass by as the dialog leaves
    SummonBtnCanvasGroup->object().setActive(false);
    SceneObject& card = LevelUpCardSlots[chosen]->object();
    if (card.localPosition().x != 0) {
        tween::moveLocalX(card, 0, kCardToMiddle);
        co_await seconds(kCardToMiddle);
    }
    shine(true);
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_COMPLETE_ACHIEVEMENT);
    tween::scale(card, {1.1f, 1.1f, 1}, 0.15f).thereAndBack();
    co_await seconds(0.15f);
    fadeIn(*OkieBtn, *OkieBtnCanvasGroup);
}

void LevelUpDialogController::OnBtnOkTouch() {
    if (!std::exchange(OkieBtn->isInteractable, false)) return;
    const CharacterSoldierKind kind = offer_.Kinds.at(static_cast<std::size_t>(_SelectedCardIndex));
    PlayerData& player = *PlayerData::Instance;
    player.UnlockCharacterCard(kind);
    player.SetOffBonusCharacter();
    player.SavePlayerData();
    IMenuScreen& screen = menuScreen();
    if (IHomeTab* home = screen.GetTabStartBattleGUI()) home->UnlockUltimateRewardGift();
    screen.FlyToTab(TAB_GUI::CARDS, *LevelUpCardSlots[static_cast<std::size_t>(_SelectedCardIndex)]->CardImg, 0);
    screen.dialogs()->HideDialog([kind] { IMenuScene::Instance->DoneShowLevelUpProcess(kind); }, true);
    playButtonRelease(ButtonReleaseEffectPrefab, OkieBtn->object());
}

void LevelUpDialogController::HideDialog(Action callback, bool isAnim) {
    IMenuScreen& screen = menuScreen();
    if (screen.CheckActiveTab(TAB_GUI::START_BATTLE)) screen.GetTabStartBattleGUI()->RefreshAchievementNotification();
    IDialogGUIPanel::HideDialog(std::move(callback), isAnim);
}

COMPONENT(LevelUpBonusCardSlot) {
    NEEDS(CardImg, HighlightCardImg, NameTxt, ReviewController);
    TAKES(AnimTime);
    HANDLES(OnTouchEvent);
}
COMPONENT(LevelUpDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(LevelUpPnl, TitleSummonCanvasGroup, TapToOpenBtnCanvasGroup, SummonBtnCanvasGroup, OkieBtnCanvasGroup);
    NEEDS(LevelTxt, TitleLevelUpTxt, CrestImg, ChestSke, ChestTouchArea, SummonCardGroupPnl, TapToOpenBtn, SummonBtn,
          OkieBtn);
    NEEDS(LightColumnImg, LightColumnEffect);
    TAKES(LevelUpSlotPrefab, ButtonReleaseEffectPrefab);
    HANDLES(OnChestTouch, OnBtnTapTouch, OnBtnSummonTouch, OnBtnOkTouch);
}
