#pragma once
// Base of all dialogs of the menu. The dialog layer shows and hides them; a dialog adds what it does itself. Its
// layout's root is as high as what stands there: so far it slides.
//
// It is opened in this order: SetActiveDialogGUI(true), AssignData of ITakes<…>, PrepareShowDialog, the layer slides it
// in, ShowDialog. Closing begins with HideDialog; only when that calls back does the layer slide it out.
#include "menu/shell/SlideMotion.h"
#include "services/VornGameObject.h"

class IDialogGUIPanel : public VornGameObject {
public:
    virtual void Initialize();  // once, at the start of the menu; overrides call the base first
    virtual void PrepareShowDialog() {}
    virtual void ShowDialog(Action callback, bool isAnim);  // after an animated opening only
    virtual void HideDialog(Action callback, bool isAnim);  // must call back
    virtual void SetActiveDialogGUI(bool isActive);

    DIALOG_MENU_GUI DialogID{};
    engine::Vec3 OriginPosition;  // its place while it is shown; only y counts
    engine::Checked<engine::CanvasGroup> CanvasGroupComponent;
    bool IsActive = false;  // shown, from the first moment of opening to the last of closing
};
