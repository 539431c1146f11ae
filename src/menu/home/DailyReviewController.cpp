/*
 * Presents the tournament to those who have not joined. Show first lets Refresh choose the panel
 * and start the count, and the base class then calls ShowOpen every second, which switches title
 * and button when the event opens or ends.
 */
#include "menu/home/DailyReviewController.h"

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "profile/PlayerData.h"
#include "services/ResourceManager.h"

void DailyReviewController::Show(bool isAnim, Action callback) {
    Refresh();
    DailyFaceController::Show(isAnim, std::move(callback));
}

void DailyReviewController::Refresh() {
    // A negative level stands for an invited player; from 0 on the closed panel is shown.
    const bool isInvited = PlayerData::Instance->PlayerDataFile.TournamentDailyData.Level < 0;
    InvitationPnl->setActive(isInvited);
    ClosedPnl->setActive(!isInvited);
    // Without an invitation neither the reward is loaded nor the count started here.
    if (!isInvited) return;
    const CharacterSoldierKind reward = DesignHelper::GetDesignTournamentDailyUltimateCardReward(0);
    RewardImg_1->sprite = ResourceManager::GetLargeSlotSprite(reward.SoldierRace, reward.SoldierClass,
                                                              SOLDIER_SKIN_TYPE::GOLDEN, false, false);
    ProcessTimeOfEvent();
}

void DailyReviewController::ShowOpen(bool isOpen) {
    TimeTitleTxt->setText(isOpen ? EndTxt : OpenTxt);
    BtnFree->isInteractable = isOpen;
    BtnFreeDiableImg->setAlpha(isOpen ? 0 : 1);
}

COMPONENT(DailyReviewController) {
    EXTENDS(DailyFaceController);
    NEEDS(RewardImg_1, BtnFreeDiableImg, BtnFree, InvitationPnl, ClosedPnl);
    TAKES(OpenTxt, EndTxt);
}
