/*
 * Starts the search for an opponent when the dialog is prepared; cancelling stops the dots, calls
 * off the match, closes the dialog and fades the choice of lands back in.
 */
#include "menu/home/SearchBattleDialogController.h"

#include "engine/scene/ComponentTable.h"

void SearchBattleDialogController::PrepareShowDialog() {
    FindingTxt->StartAnim();
    IMenuScene::Instance->ConnectToServer();
}

void SearchBattleDialogController::OnBtnCancelTouch() {
    FindingTxt->StopAnim();
    IMenuScene::Instance->CancelFindingMatch();
    IMenuScreen& screen = menuScreen();
    screen.HideDialog(true);
    screen.GetTabStartBattleGUI()->DisplaySelectMapPanel(true);
}

COMPONENT(SearchBattleDialogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(FindingTxt);
    HANDLES(OnBtnCancelTouch);
}
