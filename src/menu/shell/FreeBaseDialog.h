#pragma once
// Base of the dialogs that stand by themselves, above the dialog layer and the menu's blocker: account, connection and
// version. The layout of each covers the screen with something that catches touches.
#include "engine/controls/Image.h"
#include "menu/shell/SlideMotion.h"
#include "services/VornGameObject.h"

class FreeBaseDialog : public VornGameObject {
public:
    virtual void Initialize();
    // The callback comes when it stands, or is gone. A call while it moves cuts that motion, whose callback never
    // comes.
    virtual void ShowDialog(Action callback, bool isAnim);
    virtual void HideDialog(Action callback, bool isAnim);
    void SetActiveDialogGUI(bool isActive);

    engine::Checked<engine::CanvasGroup> CanvasGroupComponent;
    engine::Image* BackgroundPnl = nullptr;  // darkens the menu; high enough to cover it while the dialog moves
    engine::Image* DeactivePnl = nullptr;    // its own blocker, for while it waits for an answer
    engine::Vec3 OriginPosition;             // its place while it is shown; only y counts
    bool IsActive = false;                   // from the start of an opening to the end of a closing

protected:
    void setBlocked(bool isBlocked);  // by its own blocker
    bool isClosing() const { return isClosing_; }
    float dimsAfter_ = 0;  // seconds of an opening

private:
    void dim(bool isDark);

    SlideMotion motion_;
    float dark_ = 0;  // alpha of the backdrop
    bool isClosing_ = false;
};
