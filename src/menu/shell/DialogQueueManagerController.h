#pragma once
// Dialogs that open by themselves, one after the other: the next comes when the one before it is closed.
#include <deque>

#include "menu/shell/Menu.h"
#include "services/VornGameObject.h"

class DialogController;

class DialogQueueManagerController : public VornGameObject {
public:
    void started() override;
    void update(float) override;
    void Add(DIALOG_MENU_GUI dialogID, Action showMethod);  // shown at once when nothing waits

private:
    struct Entry {
        DIALOG_MENU_GUI DialogID;
        Action Show;
    };
    std::deque<Entry> entries_;  // the first one is shown, or was asked to
    engine::Checked<const DialogController> dialogs_;
};
