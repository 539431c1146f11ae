#pragma once
// Base of the five tab contents. A layout sets TabID; TabPnl holds all that the tab shows.
#include "menu/shell/SlideMotion.h"
#include "services/VornGameObject.h"

class TabGUI : public VornGameObject {
public:
    virtual void Initialize();  // once, at the start of the menu; overrides call the base first

    // The tab slides in or out, then the callback runs. A call while it moves cuts that motion, whose callback never
    // comes.
    void Open(Action callback, bool isAnim);
    void Close(Action callback, bool isAnim);

    virtual void OnPrepareOpen() {}  // before every opening
    virtual void OnOpen() {}         // after an animated one
    virtual void OnClose() {}

    TAB_GUI TabID{};
    engine::SceneObject* TabPnl = nullptr;
    engine::Checked<engine::CanvasGroup> CanvasGroupTab;  // of the tab itself
    bool IsActive = false;                                // its panel is shown

protected:
    void SetActiveTabGUI(bool isActive);

private:
    SlideMotion motion_;
};
