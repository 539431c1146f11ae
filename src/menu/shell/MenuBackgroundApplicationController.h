#pragma once
// Ends a search when the player leaves the game for another application.
#include "menu/shell/Menu.h"
#include "services/VornGameObject.h"

class MenuBackgroundApplicationController : public VornGameObject {
public:
    void paused(bool isInBackground) override { OnApplicationBackground(isInBackground); }
    void OnApplicationBackground(bool pauseStatus) {
        IMenuScreen* screen = IMenuScene::Instance ? IMenuScene::Instance->screen() : nullptr;
        IHomeTab* home = screen ? screen->GetTabStartBattleGUI() : nullptr;
        if (pauseStatus && home) home->OnBtnCancelSearchingTouch();
    }
};
