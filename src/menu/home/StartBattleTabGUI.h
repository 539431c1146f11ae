#pragma once
// The home tab: the player, the land of the next battle, and the way into it.
#include "engine/controls/Button.h"
#include "menu/home/MapContentManager.h"
#include "menu/home/TomeBookBonusController.h"
#include "menu/shell/TabGUI.h"
#include "services/DotsAnimation.h"

class StartBattleTabGUI : public TabGUI, public IHomeTab {
public:
    void Initialize() override;
    void OnPrepareOpen() override;
    void OnOpen() override;
    void OnClose() override;
    void update(float) override;

    void SetPlayerName(const std::string& name) override;
    void SetAnnouceText(const std::string& text) override;
    void RefreshAchievementNotification() override;
    void RefreshMap() override { MapSlotManager_GC->Refresh(); }
    void RefreshTrophyInformation(bool isBought) override { TomeBookDialog->RefreshTrophyInformation(isBought); }
    void DisplaySelectMapPanel(bool isDisplay) override;
    void DisableUltimateRewardGift(bool isDisplayCommingSoonTxt) override;
    void UnlockUltimateRewardGift() override;
    void UpdateDailyCooldownText() override;
    engine::SceneObject* tutAvatarProfileHighlight() override { return TutAvatarProfileHighlight; }

    void OnBtnStarBattleOnlinePressed() override;
    void OnBtnStartBattleOnlinePressedWithoutCheckStamina() override;
    void OnBtnStartBattleOfflinePressed();
    void OnBtnCancelSearchingTouch() override;
    bool IsSearchingBattle() const override { return isSearching_; }

    void OnBtnAvatarInfoTouch();
    void OnBtnActivityLogTouch();
    void OnBtnAchievementTouch();
    void OnBtnSettingTouch();
    void OnBtnEventRewardTouch();
    void OnTrophyTomeBookTouch();

    engine::TextControl *PlayerNameTxt = nullptr, *AnnounceTxt = nullptr, *TrophyTxt = nullptr,
                        *StaminaPerBattleTxt = nullptr, *NotificationTxt = nullptr, *DailyCooldownTxt = nullptr;
    engine::TextControl* StaminaPerPracticeTxt = nullptr;
    engine::SceneObject *PracticePriceImg = nullptr, *PracticeFreeTxt = nullptr;  // one or the other
    engine::Image* NotificationImg = nullptr;                                     // achievements to claim
    engine::SceneObject* TutAvatarProfileHighlight = nullptr;  // the lesson's light around the avatar
    engine::SceneObject* EventRewardBtn = nullptr;             // the thank-you gift, while there is one
    TomeBookButton* TrophyTomeBtn = nullptr;
    TomeBookBonusController* TomeBookDialog = nullptr;

    // While an opponent is searched for, a dim plane, the lands, the text and a button to cancel lie over the rest.
    MapContentManager* MapSlotManager_GC = nullptr;
    engine::Image* DeactiveScrollview = nullptr;  // keeps the lands from being turned
    engine::CanvasGroup *DeactiveCanvasGroup = nullptr, *FightBtn = nullptr;
    engine::SceneObject *DeactivePanel = nullptr, *CancelBtn = nullptr;
    DotsAnimation* SearchingBattleTxt = nullptr;

private:
    void prepareBattle(bool isWithoutReward);
    void search(bool isWithoutReward);
    engine::Routine displaySearch();
    void tellSearch(float waited);
    engine::Routine hideSearch();
    void setSearchShown(bool isShown);
    void changeSearchLook(bool isShown);

    bool isSearching_ = false;
    float cancelY_ = 0, textY_ = 0;  // where both rest, local
    std::string searching_;          // what the text says as long as a friend may still come by himself
    engine::RoutineHandle changing_;
};
