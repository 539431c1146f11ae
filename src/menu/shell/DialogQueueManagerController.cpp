#include "menu/shell/DialogQueueManagerController.h"

#include "engine/scene/ComponentTable.h"
#include "menu/shell/DialogController.h"

void DialogQueueManagerController::started() { dialogs_ = object().component<DialogController>(); }

void DialogQueueManagerController::Add(DIALOG_MENU_GUI dialogID, Action showMethod) {
    entries_.push_back({dialogID, showMethod});
    if (entries_.size() == 1) showMethod();
}

void DialogQueueManagerController::update(float) {
    if (entries_.empty()) return;
    const IDialogGUIPanel* shown = dialogs_->GetDialogByID(entries_.front().DialogID);
    if (shown && shown->IsActive) return;
    entries_.pop_front();
    if (entries_.empty()) return;
    const Action next = entries_.front().Show;
    next();
}

COMPONENT(DialogQueueManagerController) {}
