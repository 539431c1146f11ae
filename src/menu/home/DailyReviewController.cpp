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
    const int level = PlayerData::Instance->PlayerDataFile.TournamentDailyData.Level;
    if (level >= 0) return setJoinable(false);
    const CharacterSoldierKind reward = DesignHelper::GetDesignTournamentDailyUltimateCardReward(0);
    RewardImg_1->sprite = ResourceManager::GetLargeSlotSprite(reward.SoldierRace, reward.SoldierClass,
                                                              SOLDIER_SKIN_TYPE::GOLDEN, false, false);
    ProcessTimeOfEvent();
}

void DailyReviewController::ShowOpen(bool isOpen) {
    TimeTitleTxt->setText(isOpen ? EndTxt : OpenTxt);
    setJoinable(isOpen);
}

void DailyReviewController::setJoinable(bool isJoinable) {
    BtnFree->isInteractable = isJoinable;
    BtnFreeDiableImg->setAlpha(isJoinable ? 0 : 1);
}

COMPONENT(DailyReviewController) {
    EXTENDS(DailyFaceController);
    NEEDS(RewardImg_1, BtnFreeDiableImg, BtnFree);
    TAKES(OpenTxt, EndTxt);
}
