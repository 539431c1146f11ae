#pragma once
// A quick swipe up or down over the open tab leads to the next one in the bar.
#include "menu/shell/MenuGUIController.h"

class MenuSwipeTabController : public VornGameObject {
public:
    void started() override;
    void update(float updateTime) override;

private:
    bool isAllowed() const;
    bool isListAtItsEnd() const;  // a list in the tab moves first

    MenuGUIController* menu_ = nullptr;
    bool isHeld_ = false;
    float heldFor_ = 0;  // seconds
    engine::Vec2 heldAt_;
};
