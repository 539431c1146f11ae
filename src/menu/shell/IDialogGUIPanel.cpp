#include "menu/shell/IDialogGUIPanel.h"

#include "engine/scene/ComponentTable.h"

void IDialogGUIPanel::Initialize() { CanvasGroupComponent = object().component<engine::CanvasGroup>(); }

void IDialogGUIPanel::ShowDialog(Action callback, bool) {
    if (callback) callback();
}

void IDialogGUIPanel::HideDialog(Action callback, bool) {
    if (callback) callback();
}

void IDialogGUIPanel::SetActiveDialogGUI(bool isActive) {
    object().setActive(true);
    IsActive = isActive;
    setLocalY(object(), isActive ? OriginPosition.y : SlideMotion::kHiddenY);
}

COMPONENT(IDialogGUIPanel) { TAKES(DialogID, OriginPosition); }
