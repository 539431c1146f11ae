#pragma once
// A land as the home tab and the question whether to buy it show it: an island with its name, or behind a lock with its
// price.
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "menu/shell/Menu.h"
#include "services/VornGameObject.h"

class MapContentSlot : public VornGameObject {
public:
    // With a window it fades and shrinks the farther it is from its middle.
    void Initialize(const engine::Rectangle* window, bool isLocked, int orderID);
    void SetLockMapSlot(bool isLocked);
    void UpdateMapContent(float updateTime);  // every frame
    void SetPlayEffects(bool isPlay);

    MINI_MAP MapId{};
    engine::SceneObject* ContainerRectTransform = nullptr;                                         // all that it shows
    engine::SceneObject *MapUnlockableRectTransform = nullptr, *MapLockedRectTransform = nullptr;  // one of them
    engine::Image* MapDisplayImg = nullptr;
    engine::TextControl *GemTxt = nullptr, *NameUnlockableTxt = nullptr, *NameLockedTxt = nullptr;

private:
    void fadeWithDistance();

    const engine::Rectangle* window_ = nullptr;
    bool isLocked_ = false;
    float floating_ = 0;  // seconds
};
