#include "menu/shell/MenuController.h"

#include "design/DesignHelper.h"
#include "engine/controls/Input.h"
#include "engine/scene/ComponentTable.h"
#include "menu/shell/MenuBackgroundApplicationController.h"
#include "names/TextIds.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/RemoteConfigController.h"
#include "services/Analytics.h"
#include "services/AudioController.h"
#include "services/ChangingSettings.h"
#include "services/DeviceUtil.h"
#include "services/ISceneLoader.h"
#include "services/PopUpDialogController.h"

using namespace engine;

void MenuController::created() {
    VornGameObject::created();
    IMenuScene::Instance = this;
    Search_GC = &object().add<MatchSearch>();
    Comparison_GC = &object().add<SaveFileComparison>();
    VertifyFirebaseController_GO = &object().add<VertifyFirebaseController>();
    object().add<MenuBackgroundApplicationController>();
    if (GAME_SETTING::GAME_MODE == GAME_MODE::REPLAY) GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
}

void MenuController::destroyed() {
    world().system<Input>().setMultiTouch(true);  // a battle takes several fingers
    if (IMenuScene::Instance.get() == this) IMenuScene::Instance = nullptr;
    VornGameObject::destroyed();
}

void MenuController::started() {
    world().system<Input>().setMultiTouch(false);
    const SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
    const bool isMeeting = MatchSearch::IsMeeting;
    const bool isTakenOut = std::exchange(PLAYER_SCENE_DATA::IS_TAKEN_OUT_OF_BATTLE.get(), false);
    if (!profile.IsPassedGamePlayTutorial && !isMeeting && !isTakenOut) return GotoTutorialGameScene();
    AudioController::get().PlayMusic(AudioClipDefines::BG_INGAME_MAIN_MENU, true, 2, 3);
    if (!profile.IsPassedMenuTutorial && !isMeeting) GAME_SETTING::GAME_MODE = GAME_MODE::TUTORIAL;
    MenuGUI->Initialize();
    VertifyFirebaseController_GO->Initialize(MenuGUI->VertifyDialog_GO, MenuGUI->LostConnectionDialog_GO,
                                             MenuGUI->VersionUpdateDialog_GO);
    StaminaBattle_GC->StartStaminaBattleControllerUpdate(*MenuGUI->TopGUIPanel_GC);
    start(AutoDisplayBattleLog());
    after(3, [level = profile.Level] {
        IAnalytics::get().LogEventGMTOpen(VornUtil::GetGMTTimeWithStringFormat(), VornUtil::GetTimeZoneAnalytic());
        IAnalytics::get().LogEventDailyUserLevel(level);
    });
    if (isTakenOut)
        tellWhyBattleEnded();
    else
        VertifyFirebaseProcessing();
}

// Nothing else opens until he has read it.
void MenuController::tellWhyBattleEnded() {
    MenuGUI->DisplayDeActiveDialog(MENU_BLOCKER::VISIT, true);
    PopUpDialogController::Open(
        std::string(DesignHelper::GetDesignText(LANGUAGE_TEXT_ID::DISCONNECT_WARNING_OWN_PLAYER)), [this] {
            const bool isNew = !PlayerData::Instance->PlayerDataFile.IsPassedGamePlayTutorial;
            isNew && !MatchSearch::IsMeeting ? GotoTutorialGameScene() : VertifyFirebaseProcessing();
        });
}

// ---- what every visit brings ----

void MenuController::VertifyFirebaseProcessing() {
    if (MenuGUI->lesson()) return OnVertifyFirebaseProcessingComplete();
    MenuGUI->DisplayDeActiveDialog(MENU_BLOCKER::VISIT, true);  // what the player would change now could be replaced
    VertifyFirebaseController_GO->StartVertify(
        [this] { Comparison_GC->CompareOnVisit([this] { OnVertifyFirebaseProcessingComplete(); }); });
}

void MenuController::OnVertifyFirebaseProcessingComplete() {
    MenuGUI->DisplayDeActiveDialog(MENU_BLOCKER::VISIT, false);
    if (ILesson* lesson = MenuGUI->lesson()) {
        if (!MenuGUI->IsBlocked()) lesson->DisplayTutorial();  // the account dialog may be open
        return;
    }
    if (MatchSearch::IsMeeting || showLevelUp()) return;
    StartDailyCountdown();
    UpdateRotationUnitsFromServer();
    askForRating();
}

// The experience of the old level fills up, then the player chooses one of the kinds that the new one brings; after
// that the visit goes on.
bool MenuController::showLevelUp() {
    const PlayerData& player = *PlayerData::Instance;
    if (!MenuTopPanelController::IsLevelUpAhead(player)) return false;
    if (!MenuGUI->DialogPnl->GetDialogByID(DIALOG_MENU_GUI::LEVEL_UP_DIALOG)) return false;
    MenuGUI->DisplayDeActiveDialog(MENU_BLOCKER::LEVEL_UP, true);
    MenuGUI->TopGUIPanel_GC->FillOldLevel(player, [this] {
        const PlayerData& now = *PlayerData::Instance;
        MenuGUI->DisplayDeActiveDialog(MENU_BLOCKER::LEVEL_UP, false);
        MenuGUI->DialogPnl->ShowLevelUp({now.PlayerDataFile.Level, false, now.BonusSoldierKinds}, true);
    });
    return true;
}

void MenuController::DoneShowLevelUpProcess(const CharacterSoldierKind& kind) {
    MenuGUI->DisplayDeActiveDialog(MENU_BLOCKER::VISIT, true);  // the check that follows belongs to no battle search
    if (ICardsTab* cards = MenuGUI->GetTabCardEquipment()) cards->UnlockHideCardSlot(kind);
    MenuGUI->RefreshLeftTab();
    MenuGUI->TopGUIPanel_GC->AnimateTextTopPanelAfterLevelUp(*PlayerData::Instance,
                                                             [this] { VertifyFirebaseProcessing(); });
}

void MenuController::UpdateRotationUnitsFromServer() {
    const FirebaseModuleManagerController* online = FirebaseModuleManagerController::Instance;
    if (!online) return;
    std::vector<CharacterSoldierKind> kinds;
    for (const std::string& name : online->RemoteConfig_GC->GetRotationHeroes())
        kinds.push_back(DesignHelper::ConvertDesignNameToClassName(name));
    PlayerData& player = *PlayerData::Instance;
    if (!player.CompareWithNewRotationHeroes(kinds)) return;
    if (ICardsTab* cards = MenuGUI->GetTabCardEquipment()) cards->UpdateUnlockRotationHeroes(kinds);
    player.UpdateNewRotationHeroes(kinds);
    std::erase_if(kinds, [](const CharacterSoldierKind& kind) { return kind.isEmpty(); });
    if (kinds.empty()) return;
    const auto dialogs = MenuGUI->dialogs();
    dialogs->AddToQueue(DIALOG_MENU_GUI::ROTATION_UNIT_DIALOG,
                        [dialogs, kinds] { dialogs->ShowRotationUnitDialog({kinds}, true); });
}

// Without a store the stars would reach nobody.
void MenuController::askForRating() {
    constexpr int kBattles = GAME_SETTING::TOTAL_BATTLE_TO_RATING_GAME;
    if (GAME_SETTING::PLAY_STORE_URL->empty()) return;
    const SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
    if (profile.IsRatedGame || kBattles < 0 || profile.TotalWin + profile.TotalLose < kBattles) return;
    const auto dialogs = MenuGUI->dialogs();
    dialogs->AddToQueue(DIALOG_MENU_GUI::RATING_DIALOG, [dialogs] { dialogs->ShowRatingGameDialog(true); });
}

Routine MenuController::AutoDisplayBattleLog() {
    co_await nextFrame();
    if (!PLAYER_SCENE_DATA::SHOW_BATTLE_LOG_IN_MENU) co_return;
    MenuGUI->dialogs()->ShowActivityLog(false);
    PLAYER_SCENE_DATA::SHOW_BATTLE_LOG_IN_MENU = false;
}

// ---- other ways out ----

void MenuController::PrepareTutorialBattle() {
    AudioController::get().PlayMusic(AudioClipDefines::BG_INGAME_LOADING, true, 0.01f, 0.2f);
    chooseTutorialBattle();
    MatchSearch::ReportDeck(4);  // the fifth card comes in the battle
}

void MenuController::GotoTutorialGameScene() {
    PrepareTutorialBattle();
    object().setActive(false);
    world().loadScene(std::string(SCENE_NAME::TUT_GAMEPLAY));
}

void MenuController::PlayPreviousVideo(int replayIndex) {
    PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = replayIndex;
    GAME_SETTING::GAME_MODE = GAME_MODE::REPLAY;
    ISceneLoader::open(SCENE_NAME::REPLAY);
}

COMPONENT(MenuController) { NEEDS(MenuGUI, StaminaBattle_GC, DailyCountdownManager_GO); }
