#pragma once
// Asks for one to five stars; five lead to the game's page in the store.
#include <array>

#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "menu/shell/IDialogGUIPanel.h"

class RatingDialogController : public IDialogGUIPanel {
public:
    void Initialize() override;
    void OnStarTouch(int index);  // from 0
    void OnYesBtnnTouch();
    void OnLateBtnTouch();  // it asks again another day

    engine::CanvasGroup* ContentRatingCG = nullptr;
    engine::TextControl* GoodbyeTxt = nullptr;
    std::array<engine::Image*, 5> Stars{};

private:
    engine::Routine HideDialogCoroutine();
    int _RatingStarScore = 0;
};
