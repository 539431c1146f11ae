#pragma once
// The face that presents the daily tournament. A profile that it is not meant for sees it closed.
#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "menu/home/DailyFaceController.h"

class DailyReviewController : public DailyFaceController {
public:
    void Show(bool isAnim, Action callback) override;

    engine::Image *RewardImg_1 = nullptr, *BtnFreeDiableImg = nullptr;  // the card to win | over the closed button
    engine::Button* BtnFree = nullptr;
    std::string OpenTxt = "Open in", EndTxt = "End in";

private:
    void ShowOpen(bool isOpen) override;
    void Refresh();
    void setJoinable(bool isJoinable);
};
