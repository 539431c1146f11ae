#pragma once
// The player's upgrade control: how long the next kingdom level is away and what it costs, and the button for it.
#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "services/VornGameObject.h"

class GUIUpgrade : public VornGameObject {
public:
    void created() override;
    // Every frame. Ready: the wait is over and the host allows it.
    void UpdateGUI(float cooldownTime, float energyNextUpgrade, int level, bool isReadyUpgrade, bool isEnoughEnergy);
    void SetRunning(bool isRunning) { _IsRunning = isRunning; }  // false: the last level is reached
    void OnUpgradeBtnPress();

    engine::SceneObject *UpgradeReadyPnl = nullptr, *UpgradeProcessPnl = nullptr;  // one of them is shown
    engine::Image* CrownFill = nullptr;                                            // rises while the player waits
    engine::SceneObject* CostPnl = nullptr;            // of the next level; none after the last
    engine::SceneObject* LevelUpAlertGUI = nullptr;    // draws the eye to the button
    engine::SceneObject* UpgradeDisableImg = nullptr;  // over a button that costs too much
    engine::Button* UpgradeBtn = nullptr;
    engine::TextControl *LevelTxt = nullptr, *CooldownUpgradeTxt = nullptr;
    engine::TextControl *NextToUpgradeTxt = nullptr, *NextToUpgradeTxt2 = nullptr;  // the cost, on either panel

private:
    void show(bool isReady);
    bool _IsRunning = true;
    int waitsFor_ = 0;        // the level whose wait is the one below
    float wholeWait_ = 0.1f;  // seconds
};
