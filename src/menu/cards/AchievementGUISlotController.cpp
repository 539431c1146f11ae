/*
 * Shows one achievement and pays for its next star. The row keeps only the ID and reads the
 * achievement anew from the manager whenever it paints, sorts or claims. A claim changes the
 * profile first and repaints later: a gem reward through ShowRewardEffect, which ends in
 * RefreshGUI and fades the new state in, a treasure through a dialog and an immediate RefreshGUI.
 * RefreshGUI also undoes what the effect has moved or faded, so it must not run while those tweens
 * are still going.
 */
#include "menu/cards/AchievementGUISlotController.h"

#include <algorithm>

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "menu/cards/AchievementDialogController.h"
#include "menu/shell/SlideMotion.h"
#include "menu/shell/TreasureBonusManager.h"
#include "names/VornUtil.h"
#include "profile/AchievementManagerController.h"
#include "services/AudioController.h"

using namespace engine;

namespace {

// StarLevel counts the stars already won. At 0 and 1 the next star pays gems, at 2 it pays a
// treasure, and at 3 nothing is left to win.
constexpr int kTreasureStar = 2, kAllStars = 3;
constexpr Color kGreen{0, 1, 0, 1}, kYellow{1, 235 / 255.0f, 4 / 255.0f, 1};

bool isReached(const Achievement& achievement) { return achievement.ProcessCount >= achievement.MaxRequireProcess; }

}  // namespace

// Returns a copy, so a caller that keeps it across a claim still has the values from before.
Achievement AchievementGUISlotController::current() const {
    return AchievementManagerController::Instance->GetAchievement(id_);
}

void AchievementGUISlotController::Initialize(AchievementDialogController& dialog, ACHIEVEMENT achievementID) {
    dialog_ = &dialog;
    id_ = achievementID;
    // The bar's full size and the home heights are measured before the first RefreshGUI, which
    // already resizes the bar and puts the reward back at these heights.
    fullBar_ = ProcessCoreImg->object().rectangle()->size();
    iconHome_ = RewardIconImg->object().localPosition().y;
    valueHome_ = RewardValueAnimTxt->object().localPosition().y;
    RefreshGUI();
}

float AchievementGUISlotController::sortKey() const {
    const Achievement now = current();
    if (now.StarLevel >= kAllStars && now.GotReward) return -10;
    // The profile is read at each comparison. Claimable rows get 10 when the goal is met exactly
    // and 20 when it is passed, above any unfinished row: 3 of 4 gives 0.75. The equality test
    // also keeps 0 of 0 away from the division.
    if (now.ProcessCount == now.MaxRequireProcess) return 10;
    if (now.ProcessCount > now.MaxRequireProcess) return 20;
    return static_cast<float>(now.ProcessCount) / static_cast<float>(now.MaxRequireProcess);
}

// ---- what stands there ----

std::string AchievementGUISlotController::description(const Achievement& achievement) const {
    const AchievementGoals goals = DesignHelper::GetDesignAchivementDescription(achievement.AchievementID);
    std::string text = goals.description;
    // The goal being worked on is green, the others yellow: at StarLevel 1 that is [lv2]. The cap
    // keeps the third goal green once all the stars are won.
    const int now = std::min(achievement.StarLevel, kTreasureStar);
    for (int i = 0; i < kAllStars; ++i)
        text = VornUtil::CreateRichTextColorString(text, join("[lv", i + 1, "]"),
                                                   engine::text(goals.targets[static_cast<std::size_t>(i)]),
                                                   i == now ? kGreen : kYellow);
    return text;
}

void AchievementGUISlotController::showProgress(const Achievement& achievement) {
    // Surplus progress is cut for display, so 7 of 5 reads 5 of 5 with a full bar. A requirement
    // of zero leaves the bar empty instead of dividing by it. The width is taken from fullBar_,
    // not from the present size, or the bar would shrink with each refresh.
    const int done = std::min(achievement.ProcessCount, achievement.MaxRequireProcess);
    const float part = achievement.MaxRequireProcess > 0
                           ? static_cast<float>(done) / static_cast<float>(achievement.MaxRequireProcess)
                           : 0;
    ProcessCoreImg->object().rectangle()->setSize({fullBar_.x * part, fullBar_.y});
    ProcessNumberTxt->setText(text(done));
    ProcessNumberMaxTxt->setText(text(achievement.MaxRequireProcess));
    DescriptionTxt->setText(description(achievement));
}

void AchievementGUISlotController::showReward(const Achievement& achievement) {
    const float gems = achievement.StarLevel < kTreasureStar ? 1 : 0;
    RewardValueTxt->setText(text(achievement.GemeReward));
    RewardValueAnimTxt->setText(join("+", achievement.GemeReward));
    RewardValueTxt->setAlpha(gems);
    RewardIconImg->setAlpha(gems);
    TreasureImg->setAlpha(achievement.StarLevel == kTreasureStar ? 1 : 0);
    RewardTitleTxt->setAlpha(achievement.StarLevel < kAllStars ? 1 : 0);
    for (TextControl* flying : {RewardValueAnimTxt, RewardValuePlusAnimTxt}) flying->setAlpha(0);
    // Brings back what ShowRewardEffect has lifted, so that the next claim starts from the same
    // height.
    setLocalY(RewardIconImg->object(), iconHome_);
    setLocalY(RewardValueAnimTxt->object(), valueHome_);
}

void AchievementGUISlotController::RefreshGUI() {
    const Achievement now = current();
    AchievementNameTxt->setText(now.AchievementName);
    showProgress(now);
    showReward(now);
    for (std::size_t i = 0; i < StarImgs.size(); ++i)
        StarImgs[i]->object().setActive(static_cast<int>(i) < now.StarLevel);
    // One of three things is seen: the end text at three stars, the claim button when the goal is
    // reached, otherwise the progress.
    const bool isFinished = now.StarLevel >= kAllStars, canClaim = !isFinished && isReached(now);
    CompleteTxt->object().setActive(isFinished);
    ClaimRewardBtn->object().setActive(canClaim);
    ClaimRewardBtn->isInteractable = canClaim;
    // The effect fades this group out, so without the reset the button would stay invisible.
    ClaimBtnCanvasGroup->setAlpha(1);
    ProcessCanvasGroup->setAlpha(isFinished || canClaim ? 0 : 1);
}

// ---- the reward ----

void AchievementGUISlotController::OnClaimBtn() {
    AchievementManagerController& achievements = *AchievementManagerController::Instance;
    const Achievement now = current();
    // The state is checked again here, so a press that comes when nothing can be claimed pays
    // nothing.
    if (now.StarLevel >= kAllStars || !isReached(now)) return;
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_COLLECT_ACHIEVEMENT);
    // Stops a second press while the effect runs; RefreshGUI decides anew at its end.
    ClaimRewardBtn->isInteractable = false;
    IMenuScreen& screen = menuScreen();
    if (now.StarLevel < kTreasureStar) {
        achievements.ClaimBonusAchievement(id_);
        achievements.UpdateAchievement(id_);
        // The old StarLevel is also the index of the star just won: going from 0 to 1 star lights
        // StarImgs[0].
        start(ShowRewardEffect(now.StarLevel));
        constexpr float kUntilGemsRise = 1.1f;
        // The amount comes from the copy made before the claim, as the profile may already hold
        // the next reward. The icon is still at home here, since the effect lifts it only after
        // 0.4 + 0.5 seconds.
        screen.FlyToPurse(CURRENCY::GEM, now.GemeReward, RewardIconImg->object().position(), kUntilGemsRise);
    } else {
        achievements.UpdateAchievement(id_);
        const auto won = TreasureBonusManager::UnlockTreasureAchievement(now.AchievementID);
        TreasureArguments treasure;
        treasure.Items = {{won.picture, 1, won.home}};
        treasure.IsHideAll = true;
        screen.dialogs()->ShowUnlockTreasureItemDialog(treasure, true);
        // No effect runs for a treasure, so the row turns to its final state at once.
        RefreshGUI();
    }
    dialog_->OnClaimRewardAchievementCallback(id_);
    screen.RefreshTopGUI();
}

// The star falls into its place, then the gems rise and the row turns to its next star.
Routine AchievementGUISlotController::ShowRewardEffect(int newStar) {
    constexpr float kFall = 0.5f, kRise = 0.7f, kWay = 100, kLarge = 3, kChange = 0.35f, kNext = 0.5f;
    dialog_->SetEnableDeactivePnl(true);
    co_await nextFrame();
    Image& star = *StarImgs.at(static_cast<std::size_t>(newStar));
    star.object().setActive(true);
    tween::fade(star.object(), star, 1, kFall).from(0).ease(Ease::IN_OUT_CIRC);
    tween::scale(star.object(), {1, 1, 1}, kFall).from(kLarge).ease(Ease::IN_OUT_CIRC);
    RewardFirework->object().setPosition(star.object().position());
    // The firework starts 0.1 seconds before the star, which falls for 0.5 seconds, has landed.
    co_await seconds(0.4f);
    RewardFirework->play();
    co_await seconds(0.5f);

    tween::fade(RewardValueTxt->object(), *RewardValueTxt, 0, 0.2f);
    tween::fade(RewardValueAnimTxt->object(), *RewardValueAnimTxt, 1, 0.3f).from(0);
    tween::moveLocalY(RewardValueAnimTxt->object(), valueHome_ + kWay, kRise);
    tween::fade(RewardIconImg->object(), *RewardIconImg, 0, kRise);
    tween::moveLocalY(RewardIconImg->object(), iconHome_ + kWay, kRise);
    co_await seconds(0.5f);
    tween::fade(RewardValueAnimTxt->object(), *RewardValueAnimTxt, 0, 0.2f);
    // The two waits make 0.75 seconds, longer than the rise of 0.7, so no tween still moves the
    // reward when RefreshGUI puts it home.
    co_await seconds(0.25f);
    co_await tween::fade(ClaimRewardBtn->object(), *ClaimBtnCanvasGroup, 0, kChange);

    RefreshGUI();
    // RefreshGUI has made the group visible; it is hidden again so that a claim button for the
    // next star doesn't flash up before its turn.
    ClaimBtnCanvasGroup->setAlpha(0);
    auto appear = [](auto& control, float time) -> Tween& {
        return tween::fade(control.object(), control, 1, time).from(0);
    };
    // The profile was updated in OnClaimBtn, so this is already the next star with its own goal
    // and reward.
    const Achievement next = current();
    if (next.StarLevel < kTreasureStar) appear(*RewardIconImg, kNext), appear(*RewardValueTxt, kNext);
    if (next.StarLevel == kTreasureStar) appear(*TreasureImg, kNext);
    co_await appear(*ProcessCanvasGroup, kNext);
    // If the next goal is reached too, the progress is shown briefly and then gives way to the
    // claim button.
    if (isReached(next)) {
        co_await tween::fade(ProcessCanvasGroup->object(), *ProcessCanvasGroup, 0, kChange);
        co_await appear(*ClaimBtnCanvasGroup, kChange);
    }
    dialog_->SetEnableDeactivePnl(false);
}

COMPONENT(AchievementGUISlotController) {
    NEEDS(AchievementNameTxt, DescriptionTxt, RewardTitleTxt, RewardValueTxt, RewardValueAnimTxt, CompleteTxt);
    NEEDS(RewardValuePlusAnimTxt, ProcessNumberTxt, ProcessNumberMaxTxt, StarImgs, RewardIconImg, TreasureImg);
    NEEDS(ProcessCoreImg, ClaimRewardBtn, ClaimBtnCanvasGroup, ProcessCanvasGroup, RewardFirework);
    HANDLES(OnClaimBtn);
}
