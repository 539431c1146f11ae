#include "menu/home/StartBattleTabGUI.h"

#include "battle/screen/PlayerText.h"
#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "menu/shell/Pulse.h"
#include "profile/AchievementManagerController.h"
#include "profile/PlayerData.h"

using namespace engine;

namespace {
IMenuScreen& menu() { return *IMenuScene::Instance->screen(); }
}  // namespace

void StartBattleTabGUI::Initialize() {
    TabGUI::Initialize();
    const SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
    SetPlayerName(profile.PlayerName);
    SetAnnouceText(profile.WinnerAnnouncer);
    TrophyTxt->setText(text(profile.TrophyEXP + std::max(profile.BonusTrophy, 0)));
    StaminaPerBattleTxt->setText(text(DesignHelper::GetDesignStaminaCostPerBattle()));
    RefreshAchievementNotification();
}

void StartBattleTabGUI::OnOpen() { RefreshAchievementNotification(); }

void StartBattleTabGUI::SetPlayerName(const std::string& name) { setPlayerText(*PlayerNameTxt, name); }
void StartBattleTabGUI::SetAnnouceText(const std::string& text) { setPlayerText(*AnnounceTxt, text); }

void StartBattleTabGUI::RefreshAchievementNotification() {
    const int count = std::max(AchievementManagerController::Instance->GetTotalCanGetRewardAchievement(), 0);
    SceneObject& badge = NotificationImg->object();
    NotificationTxt->setText(text(count));
    badge.setActive(count > 0);
    tween::cancel(badge);
    badge.setLocalScale(1);
    if (count > 0) pulse(badge);
}

// ---- into a battle ----

void StartBattleTabGUI::startBattle(bool isWithoutReward) {
    PLAYER_SCENE_DATA::SELECTED_MINI_MAP = PlayerData::Instance->PlayerDataFile.SelectedMiniMap;
    PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD = isWithoutReward;
}

void StartBattleTabGUI::OnBtnStarBattleOnlinePressed() {
    if (!IMenuScene::Instance->CheckEnoughStaminaForBattle())
        return menu().dialogs()->ShowBuyFullStaminaDialog({true}, true);
    startBattle(false);
    IMenuScene::Instance->StartFindingMatchProcessing();
}

void StartBattleTabGUI::OnBtnStartBattleOnlinePressedWithoutCheckStamina() {
    startBattle(true);
    IMenuScene::Instance->StartFindingMatchProcessing();
}

void StartBattleTabGUI::OnBtnStartBattleOfflinePressed() {
    startBattle(!IMenuScene::Instance->CheckEnoughStaminaForBattle());
    IMenuScene::Instance->PlayOfflineMode();
}

// ---- dialogs ----

void StartBattleTabGUI::OnBtnAvatarInfoTouch() { menu().dialogs()->ShowProfileDialog(true); }
void StartBattleTabGUI::OnBtnActivityLogTouch() { menu().dialogs()->ShowActivityLog(true); }
void StartBattleTabGUI::OnBtnAchievementTouch() { menu().dialogs()->ShowAchievementDialog(true); }
void StartBattleTabGUI::OnBtnSettingTouch() { menu().dialogs()->ShowSettingDialog(true); }
void StartBattleTabGUI::OnBtnEventRewardTouch() { menu().dialogs()->ShowUltimateThankYouDialog(true); }

COMPONENT(StartBattleTabGUI) {
    EXTENDS(TabGUI);
    NEEDS(PlayerNameTxt, AnnounceTxt, TrophyTxt, StaminaPerBattleTxt, NotificationTxt, NotificationImg);
    HANDLES(OnBtnStarBattleOnlinePressed, OnBtnStartBattleOfflinePressed, OnBtnAvatarInfoTouch, OnBtnActivityLogTouch,
            OnBtnAchievementTouch, OnBtnSettingTouch, OnBtnEventRewardTouch);
}
