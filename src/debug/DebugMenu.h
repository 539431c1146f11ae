#pragma once
// The developers' menu, over every scene: switches for what a battle hides, and in the game's menu a short way to other
// levels.
#include "debug/DebugViews.h"
#include "engine/controls/Toggle.h"
#include "services/VornGameObject.h"

// After startGame. Without this call nothing of it is there.
void addDebugMenu(engine::World& world);

class DebugMenu : public VornGameObject {
public:
    void update(float) override;
    void OnOpenBtnTouch();

    engine::SceneObject *Panel = nullptr, *WinLosePnl = nullptr;  // the second only has a meaning in the game's menu
    engine::Toggle *TargetsToggle = nullptr, *RangesToggle = nullptr, *TeamsToggle = nullptr, *TouchToggle = nullptr;
    DebugViews* Views = nullptr;
};
