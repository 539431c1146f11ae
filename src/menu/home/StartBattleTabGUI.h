#pragma once
// The home tab: the player, the land of the next battle, and the way into it.
#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "menu/shell/TabGUI.h"

class StartBattleTabGUI : public TabGUI, public IHomeTab {
public:
    void Initialize() override;
    void OnOpen() override;

    void SetPlayerName(const std::string& name) override;
    void SetAnnouceText(const std::string& text) override;
    void RefreshAchievementNotification() override;
    void RefreshMap() override {}
    void OnBtnStarBattleOnlinePressed() override;
    void OnBtnStartBattleOnlinePressedWithoutCheckStamina() override;
    void OnBtnCancelSearchingTouch() override {}
    void DisplaySelectMapPanel(bool) override {}
    void DisableUltimateRewardGift(bool) override {}
    void UnlockUltimateRewardGift() override {}
    void UpdateDailyCooldownText() override {}
    bool IsSearchingBattle() const override { return false; }
    engine::SceneObject* tutAvatarProfileHighlight() override { return nullptr; }

    void OnBtnStartBattleOfflinePressed();
    void OnBtnAvatarInfoTouch();
    void OnBtnActivityLogTouch();
    void OnBtnAchievementTouch();
    void OnBtnSettingTouch();
    void OnBtnEventRewardTouch();

    engine::TextControl *PlayerNameTxt = nullptr, *AnnounceTxt = nullptr, *TrophyTxt = nullptr,
                        *StaminaPerBattleTxt = nullptr, *NotificationTxt = nullptr;
    engine::Image* NotificationImg = nullptr;  // achievements to claim

private:
    void startBattle(bool isWithoutReward);
};
