/*
 * Fills the home tab with the player's data and answers its buttons. Initialize writes the texts
 * once and keeps the resting places and the text that the search for an opponent changes later.
 * Opening the tab brings back the saved land, the effects and the gift, while update keeps the
 * battle button and the price of practice in step with dialogs and stamina. During the lesson most
 * buttons stay silent.
 */
#include "menu/home/StartBattleTabGUI.h"

#include "design/DesignHelper.h"
#include "engine/controls/Highlight.h"
#include "engine/scene/ComponentTable.h"
#include "menu/shell/Pulse.h"
#include "names/VornUtil.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/RemoteConfigController.h"
#include "profile/AchievementManagerController.h"
#include "profile/PlayerData.h"
#include "services/ChangingSettings.h"
#include "services/PlayerText.h"

using namespace engine;

namespace {
constexpr int kNameStep = 5;  // of the lesson: the avatar leads to the player's name

bool isLesson() { return GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL; }
// There may be no lesson at all, so the pointer is checked first.
bool isNameStep() { return menuScreen().lesson() && menuScreen().lesson()->IsInStep(kNameStep); }
}  // namespace

void StartBattleTabGUI::Initialize() {
    TabGUI::Initialize();
    MapSlotManager_GC->Initialize();
    const SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
    SetPlayerName(profile.PlayerName);
    SetAnnouceText(profile.WinnerAnnouncer);
    // A negative bonus counts as none: 120 with a bonus of 30 shows 150, with -5 it shows 120.
    TrophyTxt->setText(text(profile.TrophyEXP + std::max(profile.BonusTrophy, 0)));
    for (TextControl* price : {StaminaPerBattleTxt, StaminaPerPracticeTxt})
        price->setText(text(DesignHelper::GetDesignStaminaCostPerBattle()));
    RefreshAchievementNotification();
    UpdateDailyCooldownText();
    // Both heights have to be taken before the first search moves the controls.
    cancelY_ = CancelBtn->localPosition().y;
    textY_ = SearchingBattleTxt->object().localPosition().y;
    // tellSearch overwrites this text, so the usual one is kept here.
    searching_ = SearchingBattleTxt->PreDefineText;
    TomeBookDialog->Initialize(*TrophyTomeBtn);
    TutAvatarProfileHighlight->setActive(isLesson());
}

void StartBattleTabGUI::OnPrepareOpen() {
    TomeBookDialog->Hide(false);
    MapSlotManager_GC->ResetMapScrollViewPosition();
    // OnClose turns the effects off again when the tab is left.
    MapSlotManager_GC->SetPlayEffects(true);  // the castles are among them
    // The gift is always hidden first, because UnlockUltimateRewardGift can only show it.
    DisableUltimateRewardGift(false);
    UnlockUltimateRewardGift();
}

void StartBattleTabGUI::OnOpen() {
    RefreshAchievementNotification();
    if (isNameStep()) menuScreen().lesson()->DisplayTutorial();
}

void StartBattleTabGUI::OnClose() { MapSlotManager_GC->SetPlayEffects(false); }

// The battle button draws the eye, but not from an open dialog.
void StartBattleTabGUI::update(float) {
    const bool isCalm = menuScreen().dialogs()->IsDialogActive();
    auto& button = *FightBtn->object().component<Highlight>();
    // A trigger is sent only when the state has to change: playing under an open dialog leads to
    // Idle, resting without one to Play. Sent every frame, it would be repeated without need.
    if (button.isPlaying() == isCalm) button.trigger(isCalm ? "Idle" : "Play");

    // Asked every frame, so the price or the word for free practice follows the stamina at once.
    // Exactly one of the two is active.
    const bool isPaid = IMenuScene::Instance->CheckEnoughStaminaForBattle();  // practice goes on without
    PracticePriceImg->setActive(isPaid);
    PracticeFreeTxt->setActive(!isPaid);
}

// ---- what stands around the lands ----

void StartBattleTabGUI::SetPlayerName(const std::string& name) { setPlayerText(*PlayerNameTxt, name); }
void StartBattleTabGUI::SetAnnouceText(const std::string& text) { setPlayerText(*AnnounceTxt, text); }

void StartBattleTabGUI::RefreshAchievementNotification() {
    const int count = std::max(AchievementManagerController::Instance->GetTotalCanGetRewardAchievement(), 0);
    SceneObject& badge = NotificationImg->object();
    NotificationTxt->setText(text(count));
    badge.setActive(count > 0);
    // The old pulse is ended before the scale is set back, or it would go on changing the badge's
    // size. Only a count above 0 starts a new one.
    tween::cancel(badge);
    badge.setLocalScale(1);
    if (count > 0) pulse(badge);
}

void StartBattleTabGUI::UpdateDailyCooldownText() {
    // The time left is measured with the local clock, unlike the count of the tournament's faces,
    // which uses UTC. It is worked out once per call and does not run on by itself.
    const TimeSpan left = PlayerData::Instance->PlayerDataFile.DailyDateDayBeginTimeData - world().clock().localNow();
    DailyCooldownTxt->setText(VornUtil::GetDayClockText(left));
}

void StartBattleTabGUI::DisableUltimateRewardGift(bool) { EventRewardBtn->setActive(false); }

// Its word stands on the maker's page.
void StartBattleTabGUI::UnlockUltimateRewardGift() {
    const SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
    const FirebaseModuleManagerController* online = FirebaseModuleManagerController::Instance;
    // The gift needs level 2 or more, must not be claimed yet, and needs a page to lead to.
    if (profile.Level < 2 || profile.IsClaimedUltimateThankYouReward || GAME_SETTING::FACEBOOK_LINK->empty()) return;
    // Without the online part nobody can say that the event is active, so the gift stays hidden.
    if (!online || !online->RemoteConfig_GC->GetActiveUltimateRewardEvent()) return;
    EventRewardBtn->setActive(true);
}

void StartBattleTabGUI::OnBtnAvatarInfoTouch() {
    if (!isLesson()) return menuScreen().dialogs()->ShowProfileDialog(true);
    LoginArguments name;
    name.IsFocusInput = true;
    // In the lesson the avatar works only at the step for the name; at any other step the touch
    // does nothing.
    if (!isNameStep()) return;
    // The lesson's display is put away before the login for the name appears.
    menuScreen().lesson()->HideTutorial();
    menuScreen().ShowLogin(name);
}
void StartBattleTabGUI::OnBtnActivityLogTouch() {
    if (!isLesson()) menuScreen().dialogs()->ShowActivityLog(true);
}
void StartBattleTabGUI::OnBtnAchievementTouch() {
    if (!isLesson()) menuScreen().dialogs()->ShowAchievementDialog(true);
}
void StartBattleTabGUI::OnBtnSettingTouch() {
    if (!isLesson()) menuScreen().dialogs()->ShowSettingDialog(true);
}
void StartBattleTabGUI::OnBtnEventRewardTouch() { menuScreen().dialogs()->ShowUltimateThankYouDialog(true); }
void StartBattleTabGUI::OnTrophyTomeBookTouch() {
    if (!isLesson()) TomeBookDialog->OnTrophyTomeBookTouch();
}

COMPONENT(StartBattleTabGUI) {
    EXTENDS(TabGUI);
    NEEDS(PlayerNameTxt, AnnounceTxt, TrophyTxt, StaminaPerBattleTxt, NotificationTxt, DailyCooldownTxt);
    NEEDS(StaminaPerPracticeTxt, PracticePriceImg, PracticeFreeTxt);
    NEEDS(NotificationImg, TutAvatarProfileHighlight, EventRewardBtn, TrophyTomeBtn, TomeBookDialog);
    NEEDS(MapSlotManager_GC, DeactiveScrollview, DeactiveCanvasGroup, FightBtn, DeactivePanel, CancelBtn,
          SearchingBattleTxt);
    HANDLES(OnBtnStarBattleOnlinePressed, OnBtnStartBattleOfflinePressed, OnBtnCancelSearchingTouch,
            OnBtnAvatarInfoTouch, OnBtnActivityLogTouch, OnBtnAchievementTouch, OnBtnSettingTouch,
            OnBtnEventRewardTouch, OnTrophyTomeBookTouch);
}
