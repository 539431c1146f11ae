/*
 * Shows a player's rewards leaving a chest and then sends them off to their tabs. AssignData lays
 * the rewards hidden in the chest's opening, ShowDialog starts the routine Show, and Show opens
 * the chest, lets each item fly to its place in a row and at last enables the claim button.
 * AssignData has to come before ShowDialog, because Show reads the number of rewards it stored.
 * _IsFinished joins the two halves: Show sets it at its end, and OnTouchEvent does nothing without
 * it. The items are spawned once and used again for each chest.
 */
#include "menu/dialogs/UnlockTreasureItemDialog.h"

#include <algorithm>
#include <utility>

#include "engine/pictures/Figure.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "engine/scene/Resources.h"
#include "menu/shell/Pulse.h"
#include "names/AssetNames.h"
#include "services/AudioController.h"

using namespace engine;

namespace {

constexpr float kWait = 0.5f, kUntilClaim = 2, kFadeIn = 0.2f, kFadeOut = 0.1f;  // seconds
constexpr float kMove = 0.35f, kBetween = 0.25f, kSpacing = 200, kLarge = 1.5f, kAlone = 1.3f;
constexpr float kHeight = 143;       // of a reward's picture
constexpr float kChestHeight = 120;  // of its opening above its foot

}  // namespace

// ---- a reward ----

void UnlockTreasureItem::AssignData(const UnlockTreasureItemsDescrition& reward) {
    home_ = reward.Home;
    DisplayImage->sprite = reward.ItemSprite;
    // The height is fixed and the width follows: a picture of 200 by 286 is scaled by 143 / 286
    // and becomes 100 by 143. Without a picture the old size stays.
    if (const Sprite* picture = reward.ItemSprite)  // books and cards are as high as each other
        DisplayImage->object().rectangle()->setSize(picture->size * (kHeight / picture->size.y));
    // A single piece shows no number.
    NumberTxt->setText(reward.ItemAmount > 1 ? text(reward.ItemAmount) : "");
    TextCanvasGroup_GC->setAlpha(0);
    FireworkEffect->stop();
    for (SceneObject* effect : {FrontEffectContent, BackEffectContent}) effect->setActive(false);
    // Scale 0 keeps the item out of sight although its group becomes opaque below; flyTo lets it
    // grow.
    object().setLocalScale(0);
    CanvasGroup_GC->setAlpha(1);
}

void UnlockTreasureItem::hide() {
    // The hovering that flyTo starts has no end of its own, so it has to be cancelled here.
    tween::cancel(object());
    FireworkEffect->stop();
    CanvasGroup_GC->setAlpha(0);
}

Routine UnlockTreasureItem::flyTo(Vec3 place, float size, float delay) {
    // Growing and shrinking take 0.14 seconds each, 0.28 together, so the item is back at rest
    // size before it lands after 0.35 and the next pulse begins.
    constexpr float kGrow = 0.4f * kMove, kPulse = 0.2f;
    const Vec3 rest{size, size, 1}, large{size * kLarge, size * kLarge, 1};
    SceneObject& item = object();
    // The delay staggers the items, since all flights are started in the same moment.
    co_await seconds(delay);
    tween::moveLocal(item, place, kMove).ease(Ease::OUT_CUBIC);
    tween::turn(item, 360, kMove).from(0);
    tween::scale(item, large, kGrow).then([&item, rest] { tween::scale(item, rest, kGrow); });
    co_await seconds(kMove);
    FireworkEffect->play();
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_COLLECT_ACHIEVEMENT);
    for (SceneObject* effect : {FrontEffectContent, BackEffectContent}) effect->setActive(true);
    tween::scale(item, large, kPulse).thereAndBack();
    // The pulse goes there and back, 0.2 seconds each way; only then does the amount appear.
    co_await seconds(2 * kPulse);
    tween::fade(item, *TextCanvasGroup_GC, 1, kPulse);
    constexpr float kHover = 8, kHoverSeconds = 1.1f;
    tween::moveLocalY(item, place.y + kHover, kHoverSeconds).ease(Ease::IN_OUT_CUBIC).thereAndBack(Tween::kForever);
}

void UnlockTreasureItem::goHome(float delay) { menuScreen().FlyToTab(home_, *DisplayImage, delay); }

// ---- the chest ----

void UnlockTreasureItemDialog::created() {
    IDialogGUIPanel::created();
    for (auto& item : items_) {
        item = ItemPrefab->spawn(&object()).component<UnlockTreasureItem>();
        item->CanvasGroup_GC->setAlpha(0);
    }
    // The touch area goes behind the items just spawned in the order of children, so it is the
    // last one.
    TouchArea->setSiblingIndex(object().childCount() - 1);
}

void UnlockTreasureItemDialog::AssignData(const TreasureArguments& arguments) {
    _IsHideAll = arguments.IsHideAll;
    close_ = arguments.OnClose;
    _IsFinished = false;
    // A reveal from an earlier chest must not go on with the new rewards.
    reveal_.stop();

    // Rewards beyond REWARD_CACHE_SIZE are not shown: of seven, the first five appear.
    shown_ = std::min(arguments.Items.size(), items_.size());
    const Vec3 chest = TreasureSkeleton->object().localPosition() + Vec3{0, kChestHeight, 0};
    for (std::size_t i = 0; i < items_.size(); ++i) {
        // Every item is cleared first, also those this chest does not use, so none is left from a
        // fuller one.
        items_[i]->hide();
        if (i >= shown_) continue;
        items_[i]->AssignData(arguments.Items[i]);
        items_[i]->object().setLocalPosition(chest);
    }

    const std::string& look = arguments.TreasureSkeletonDataAsset;
    const auto figure =
        load<Figure>(look.empty() ? std::string(GAME_PATH::DEFAULT_TREASURE_SKELETON_DATA_ASSET) : look);
    // If the figure cannot be loaded, the chest keeps the look it has.
    if (figure) TreasureSkeleton->skeleton->wear(figure->look);
    TreasureSkeleton->Wait();
    TreasureDuskEffect->stop();
    // The pulse of the last showing may have stopped at any size, hence the scale is set back
    // after it.
    tween::cancel(BtnClaim->object());
    BtnClaim->object().setLocalScale(1);
    BtnClaim->isInteractable = false;
    BtnClaimImg->setAlpha(0);
    ClaimTxt->setAlpha(0);
}

void UnlockTreasureItemDialog::ShowDialog(Action callback, bool isAnim) {
    IDialogGUIPanel::ShowDialog(std::move(callback), isAnim);
    reveal_ = start(Show());
}

Routine UnlockTreasureItemDialog::Show() {
    co_await seconds(kWait);
    TreasureSkeleton->Open();
    co_await seconds(TreasureChest::kUntilOpen);
    TreasureDuskEffect->play();
    AudioController::get().PlaySound(AudioClipDefines::EFFECT_UNLOCK_NEW_UNIT);
    // The row is centred on x = 0: three rewards give half = 200 and stand at -200, 0 and 200.
    const float half = static_cast<float>(shown_ - 1) * kSpacing / 2;
    for (std::size_t i = 0; i < shown_; ++i) {
        const float place = static_cast<float>(i);
        const Vec3 goal{place * kSpacing - half, CenterRewardLocalPosition.y, 0};
        // Each flight is a routine of its own, so they overlap. The fifth starts after 1 second
        // and needs 0.35 + 0.4 + 0.2 more, so its amount is there at 1.95, just before the claim
        // button comes at 2.
        items_[i]->start(items_[i]->flyTo(goal, shown_ == 1 ? kAlone : 1, place * kBetween));
    }
    co_await seconds(kUntilClaim);
    pulse(BtnClaim->object(), kButtonPulse);
    tween::fade(BtnClaimImg->object(), *BtnClaimImg, 1, kFadeIn);
    tween::fade(ClaimTxt->object(), *ClaimTxt, 1, kFadeIn);
    co_await seconds(kFadeIn);
    BtnClaim->isInteractable = true;
    _IsFinished = true;
}

void UnlockTreasureItemDialog::OnTouchEvent() {
    constexpr float kBetweenLeaving = 0.06f;
    // Taking the flag back at once makes a second touch do nothing while the dialog closes.
    if (!std::exchange(_IsFinished, false)) return;
    // The items leave before the dialog is told to close, because HideDialog makes them invisible.
    for (std::size_t i = 0; i < shown_; ++i) items_[i]->goHome(static_cast<float>(i) * kBetweenLeaving);
    IDialogs& dialogs = *menuScreen().dialogs();
    _IsHideAll ? dialogs.HideAllDialog({}, true) : dialogs.HideDialog({}, true);
}

void UnlockTreasureItemDialog::HideDialog(Action callback, bool) {
    reveal_.stop();
    for (UnlockTreasureItem* item : items_) item->hide();
    // Both actions wait for the chest to fade, the caller's first. close_ is emptied now, so it
    // runs once, and an AssignData during the fade can store a new one.
    tween::fade(TreasureSkeleton->object(), *TreasureSkeleton->skeleton, 0, kFadeOut)
        .then([callback = std::move(callback), close = std::exchange(close_, {})] {
            if (callback) callback();
            if (close) close();
        });
}

COMPONENT(UnlockTreasureItem) {
    NEEDS(DisplayImage, CanvasGroup_GC, TextCanvasGroup_GC, NumberTxt, FrontEffectContent, BackEffectContent);
    NEEDS(FireworkEffect);
}
COMPONENT(UnlockTreasureItemDialog) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(TreasureSkeleton, TreasureDuskEffect, TouchArea, BtnClaim, BtnClaimImg, ClaimTxt);
    TAKES(ItemPrefab, CenterRewardLocalPosition);
    HANDLES(OnTouchEvent);
}
