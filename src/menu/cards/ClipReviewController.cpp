/*
 * Holds at most one clip as a child of its object: a new unit discards the old clip and spawns its
 * own, and the other calls do nothing while there is none.
 */
#include "menu/cards/ClipReviewController.h"

#include "engine/scene/ComponentTable.h"
#include "engine/templates/Template.h"

using namespace engine;

void ClipReviewController::DisplayReview(const CharacterSoldierKind& kind) {
    StopReview();
    const ClipRow* row = clipOf(kind.SoldierClass);
    // The old clip is already gone here, so a class without a row leaves the window empty.
    if (!row) return;
    clip_ = load<Template>("layouts/menu/clip")->spawn(&object()).component<ClipSpineReviewController>();
    clip_->Initialize(kind, *row);
    clip_->StartReview();
}

void ClipReviewController::StopReview() {
    if (clip_) clip_->object().discard();
    clip_.reset();
}

void ClipReviewController::ChangeSkin(SOLDIER_SKIN_TYPE skin) {
    if (clip_) clip_->ChangeSkin(skin);
}

void ClipReviewController::Display(bool isDisplay) {
    if (!clip_) return;
    if (isDisplay)
        clip_->StartReview();
    else
        clip_->StopReview();
}

COMPONENT(ClipReviewController) {}
