#pragma once
// The face that presents the daily tournament. Only a profile that it is meant for is invited.
#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "menu/home/DailyFaceController.h"

class DailyReviewController : public DailyFaceController {
public:
    void Show(bool isAnim, Action callback) override;

    engine::Image *RewardImg_1 = nullptr, *BtnFreeDiableImg = nullptr;  // the card to win | over the closed button
    engine::Button* BtnFree = nullptr;
    engine::SceneObject *InvitationPnl = nullptr, *ClosedPnl = nullptr;  // one or the other
    std::string OpenTxt = "Open in", EndTxt = "End in";

private:
    void ShowOpen(bool isOpen) override;
    void Refresh();
};
