#pragma once
#include "menu/cards/ClipSpineReviewController.h"

// The window in which the clip of one unit plays.
class ClipReviewController : public VornGameObject, public IClipReview {
public:
    void DisplayReview(const CharacterSoldierKind& kind) override;
    void StopReview() override;
    void ChangeSkin(SOLDIER_SKIN_TYPE skin) override;
    void Display(bool isDisplay);  // makes room for something else, and begins anew

    ClipSpineReviewController* clip() const { return clip_.get(); }  // null when there is none

private:
    engine::Ref<ClipSpineReviewController> clip_;
};
