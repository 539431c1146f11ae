#pragma once
// A search for another player in a dialog of its own. It never dims the screen.
#include "menu/shell/IDialogGUIPanel.h"
#include "services/DotsAnimation.h"

class SearchBattleDialogController : public IDialogGUIPanel {
public:
    void PrepareShowDialog() override;
    void OnBtnCancelTouch();

    DotsAnimation* FindingTxt = nullptr;
};
