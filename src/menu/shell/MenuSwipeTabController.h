#pragma once
// A quick swipe up or down over the open tab leads to the next one in the bar, unless a list there has moved with it.
#include "engine/controls/ScrollView.h"
#include "menu/shell/MenuGUIController.h"

class MenuSwipeTabController : public VornGameObject {
public:
    void started() override;
    void update(float updateTime) override;

private:
    bool isAllowed() const;
    const engine::ScrollView* openList() const;  // null: the open tab has none
    bool isListAtItsEnd() const;
    float listPlace() const;

    MenuGUIController* menu_ = nullptr;
    bool isHeld_ = false;
    float heldFor_ = 0;  // seconds
    engine::Vec2 heldAt_;
    float listAt_ = 0;  // when it began
};
