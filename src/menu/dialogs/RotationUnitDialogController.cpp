/*
 * Shows the lent units in up to four portraits and sends the player to the cards tab when the
 * dialog closes.
 */
#include "menu/dialogs/RotationUnitDialogController.h"

#include <utility>

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "services/ResourceManager.h"

using namespace engine;

void RotationUnitDialogController::AssignData(const RotationUnitArguments& arguments) {
    for (std::size_t i = 0; i < Portraits.size(); ++i) {
        // The three arrays share one index. With two units, portraits 2 and 3 are hidden and their
        // pictures and texts left alone; units after the fourth aren't shown.
        Portraits[i]->setActive(i < arguments.Units.size());
        if (i >= arguments.Units.size()) continue;
        const auto& kind = arguments.Units[i];
        const Ser_Soldier design = DesignHelper::GetDesignSoldierData(kind.SoldierRace, kind.SoldierClass, 1);
        RotationUnitImages[i]->sprite = ResourceManager::GetSlotSprite(kind.SoldierRace, kind.SoldierClass, false,
                                                                       false, SOLDIER_SKIN_TYPE::NORMAL);
        RotationUnitTexts[i]->setText(std::string(DesignHelper::GetDesignText(design.SoldierNameTxtID)));
    }
}

void RotationUnitDialogController::OnOkBtnTouch() { menuScreen().HideDialog(true); }

// The tab is chosen here and not in OnOkBtnTouch, so that a closing by another way that comes
// through HideDialog leads to the cards too.
void RotationUnitDialogController::HideDialog(Action callback, bool isAnim) {
    menuScreen().SelectTab(TAB_GUI::CARDS, false);
    IDialogGUIPanel::HideDialog(std::move(callback), isAnim);
}

COMPONENT(RotationUnitDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(Portraits, RotationUnitImages, RotationUnitTexts);
    HANDLES(OnOkBtnTouch);
}
