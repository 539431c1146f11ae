#pragma once
// The daily tournament: the face that suits the player.
#include "menu/home/DailyReviewController.h"

class DailyContentController : public VornGameObject {
public:
    void Initialize();
    void Refresh();
    void Hide();
    void OnEventTouch();  // the player joins

    DailyReviewController* ReviewContent = nullptr;
    DailyActiveController* ActiveContent = nullptr;
};
