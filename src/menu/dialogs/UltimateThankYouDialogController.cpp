/*
 * Gives a fixed unit to a player who types the right word. PrepareShowDialog puts the reward card
 * out of sight and shows the unit's clip; OnInputFieldEndEdit checks the word, brings the card up
 * and claims the reward. Fireworks from a fixed pool run in a routine that ShowDialog starts and
 * HideDialog stops.
 */
#include "menu/dialogs/UltimateThankYouDialogController.h"

#include <utility>

#include "design/DesignHelper.h"
#include "engine/scene/Browser.h"
#include "engine/scene/ComponentTable.h"
#include "names/GameSettings.h"
#include "profile/PlayerData.h"
#include "services/AudioController.h"
#include "services/ButtonRelease.h"
#include "services/ChangingSettings.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {

constexpr int kFireworks = 10;
constexpr float kBelow = -1000;  // local y of what is out of sight
constexpr Color kWrong{1, 0, 0, 1}, kPlain{1, 1, 1, 1};

const CharacterSoldierKind kReward{GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_RACE,
                                   GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_CLASS,
                                   GAME_SETTING::ULTIMATE_THANKYOU_SOLDIER_SKIN_TYPE};

}  // namespace

void UltimateThankYouDialogController::Initialize() {
    IDialogGUIPanel::Initialize();
    // These ten are used again and again by UpdateFirework, which spawns none itself.
    for (int i = 0; i < kFireworks; ++i)
        _FirewordEffects.push_back(FireworkEffectPrefab->spawn(FireworkGroup).component<ParticleSystem>());
}

void UltimateThankYouDialogController::PrepareShowDialog() {
    const Ser_Soldier design = DesignHelper::GetDesignSoldierData(kReward.SoldierRace, kReward.SoldierClass, 1);
    NameTxt->setText(upperCase(DesignHelper::GetDesignText(design.SoldierNameTxtID)));
    RewardSlotImg->sprite = ResourceManager::GetLargeSlotSprite(kReward.SoldierRace, kReward.SoldierClass,
                                                                kReward.SoldierSkinType, false, false);
    // An earlier visit may have left the card at 0, the button disabled and the text red, so all
    // three are put back at each opening.
    setLocalY(*RewardDialog, kBelow);
    JoinBtn->isInteractable = true;
    InputTxt->setColor(kPlain);
    LightColumnEffect->play();
    // The clip may be missing, and the dialog then works without it. The skin is changed after the
    // unit is on display.
    if (auto clip = ReviewController->component<IClipReview>()) {
        clip->DisplayReview(kReward);
        clip->ChangeSkin(kReward.SoldierSkinType);
    }
}

void UltimateThankYouDialogController::ShowDialog(Action callback, bool isAnim) {
    // The old routine is stopped first, so that two openings without a closing between them don't
    // leave two loops sharing the pool.
    _FirewordCoroutine.stop();
    _FirewordCoroutine = start(UpdateFirework());
    IDialogGUIPanel::ShowDialog(std::move(callback), isAnim);
}

void UltimateThankYouDialogController::HideDialog(Action callback, bool isAnim) {
    LightColumnEffect->stop();
    _FirewordCoroutine.stop();
    if (auto clip = ReviewController->component<IClipReview>()) clip->StopReview();
    InputTxt->setText("");
    IHomeTab* home = menuScreen().GetTabStartBattleGUI();
    // The gift on the home tab is switched off only once the reward is claimed; a player who
    // leaves without the word can come back to it.
    if (home && PlayerData::Instance->PlayerDataFile.IsClaimedUltimateThankYouReward)
        home->DisableUltimateRewardGift(false);
    IDialogGUIPanel::HideDialog(std::move(callback), isAnim);
}

Routine UltimateThankYouDialogController::UpdateFirework() {
    for (;;) {
        for (ParticleSystem* firework : _FirewordEffects) {
            // One that still plays is passed over without a wait, so it isn't moved in the middle
            // of its burst.
            if (firework->isPlaying()) continue;
            Random& dice = world().cosmetic;
            firework->object().setLocalPosition({dice.real(-500, 500), dice.real(-300, 300), 0});
            firework->play();
            co_await seconds(0.75f);
        }
        // Needed for more than the pace: when all ten still play, the inner loop never waits, and
        // without this pause the outer one would spin forever. A round with all ten free takes 10
        // * 0.75 + 1 = 8.5 s.
        co_await seconds(1);
    }
}

// ---- the word ----

bool UltimateThankYouDialogController::CheckCode(const std::string& inputCode) {
    const std::string& code = GAME_SETTING::ULTIMATE_THANK_YOU_CODE;
    // An unset code matches nothing, not even an empty field. Only the input is put in capitals,
    // so the player may type small letters but the stored code must be in capitals itself.
    return !code.empty() && code == upperCase(inputCode);
}

void UltimateThankYouDialogController::OnInputFieldValueChange() {
    // The first change after a wrong word takes the red away.
    if (InputTxt->color() == kWrong) InputTxt->setColor(kPlain);
}

void UltimateThankYouDialogController::OnInputFieldEndEdit() {
    PlayerData& player = *PlayerData::Instance;
    // The end of an edit can come more than once, and a reward already claimed must not be given
    // again.
    if (player.PlayerDataFile.IsClaimedUltimateThankYouReward) return;
    if (CheckCode(InputTxt->text())) {
        // Brings the card from kBelow to its place at 0, a little past it and back.
        tween::moveLocalY(*RewardDialog, 0, 0.35f).ease(Ease::OUT_BACK);
        AudioController::get().PlaySound(AudioClipDefines::EFFECT_UNLOCK_NEW_UNIT);
        JoinBtn->isInteractable = false;
        player.ClaimUltimateThankYouReward();
    } else {
        InputTxt->setColor(kWrong);
    }
    // Played for a right and a wrong word alike.
    playButtonRelease(ButtonReleaseEffectPrefab, JoinBtn->object());
}

void UltimateThankYouDialogController::OnJoinBtnTouch() { world().part<Browser>().open(GAME_SETTING::FACEBOOK_LINK); }
void UltimateThankYouDialogController::OnRewardDialogTouch() {
    // The flight starts from the card's picture, so it is asked for before the dialog closes.
    menuScreen().FlyToTab(TAB_GUI::CARDS, *RewardSlotImg, 0);
    OnBtnCloseTouch();
}
void UltimateThankYouDialogController::OnBtnCloseTouch() { menuScreen().HideDialog(true); }

COMPONENT(UltimateThankYouDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(NameTxt, InputTxt, FireworkGroup, ReviewController, LightColumnEffect, RewardDialog, RewardSlotImg, JoinBtn);
    TAKES(FireworkEffectPrefab, ButtonReleaseEffectPrefab);
    HANDLES(OnBtnCloseTouch, OnRewardDialogTouch, OnJoinBtnTouch, OnInputFieldValueChange, OnInputFieldEndEdit);
}
