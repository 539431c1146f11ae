#include "menu/shell/TabGUI.h"

#include "engine/scene/ComponentTable.h"

namespace {
constexpr float kOpenSeconds = 0.35f, kCloseSeconds = 0.3f;
}

void TabGUI::Initialize() {
    CanvasGroupTab = object().component<engine::CanvasGroup>();
    SetActiveTabGUI(false);
}

void TabGUI::SetActiveTabGUI(bool isActive) {
    IsActive = isActive;
    CanvasGroupTab->blocksTouches = true;
    TabPnl->setActive(true);
    setLocalY(*TabPnl, isActive ? 0 : SlideMotion::kHiddenY);
}

void TabGUI::Open(Action callback, bool isAnim) {
    motion_.cut();
    OnPrepareOpen();
    SetActiveTabGUI(true);
    if (!isAnim) {
        setLocalY(object(), 0);
        if (callback) callback();
        return;
    }
    motion_.rise(object(), *CanvasGroupTab, kOpenSeconds, [this, callback = std::move(callback)] {
        OnOpen();
        if (callback) callback();
    });
}

void TabGUI::Close(Action callback, bool isAnim) {
    motion_.cut();
    if (!isAnim) {
        SetActiveTabGUI(false);
        if (callback) callback();
        return;
    }
    CanvasGroupTab->blocksTouches = false;  // nobody would see what a touch begins there
    motion_.sink(object(), *CanvasGroupTab, kCloseSeconds, [this, callback = std::move(callback)] {
        SetActiveTabGUI(false);
        OnClose();
        if (callback) callback();
    });
}

COMPONENT(TabGUI) {
    NEEDS(TabPnl);
    TAKES(TabID);
}
