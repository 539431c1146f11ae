#include "menu/shell/MenuController.h"

#include <algorithm>
#include <utility>

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "profile/AchievementManagerController.h"
#include "services/AudioController.h"
#include "services/ISceneLoader.h"

using namespace engine;

void MenuController::created() {
    VornGameObject::created();
    IMenuScene::Instance = this;
    if (GAME_SETTING::GAME_MODE == GAME_MODE::REPLAY) GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
}

void MenuController::destroyed() {
    if (IMenuScene::Instance.get() == this) IMenuScene::Instance = nullptr;
    VornGameObject::destroyed();
}

void MenuController::started() {
    if (AudioController* audio = AudioController::Instance)
        audio->PlayMusic(AudioClipDefines::BG_INGAME_MAIN_MENU, true, 2, 3);
    MenuGUI->Initialize();
}

void MenuController::DoneShowLevelUpProcess(const CharacterSoldierKind& kind) {
    if (ICardsTab* cards = MenuGUI->GetTabCardEquipment()) cards->UnlockHideCardSlot(kind);
    MenuGUI->RefreshLeftTab();
    MenuGUI->TopGUIPanel_GC->AnimateTextTopPanelAfterLevelUp(*PlayerData::Instance, nullptr);
}

bool MenuController::CheckEnoughStaminaForBattle() const {
    return PlayerData::Instance->PlayerDataFile.RemainStaminaForEnterBattle >=
           DesignHelper::GetDesignStaminaCostPerBattle();
}

// ---- into a battle ----

void MenuController::UpdatePlayerSceneData() {
    const PlayerData& player = *PlayerData::Instance;
    const PlayerDecks& decks = player.PlayerDecksData;
    const SoldierEquippedSlotDeck& deck = decks.Decks[std::min<std::size_t>(decks.DeckActiveIndex, kDecks - 1)];
    for (std::size_t i = 0; i < kDeckSlots; ++i)
        PLAYER_SCENE_DATA::SLOTS.get()[i] = player.GetDataSoldierWithSkinAndTalents(deck.RACES[i], deck.CLASSES[i]);
}

void MenuController::StartFindingMatchProcessing() { PlayOfflineMode(); }

void MenuController::PlayOfflineMode() {
    GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
    UpdatePlayerSceneData();
    OnMatchFound();
}

void MenuController::OnMatchFound() {
    if (std::exchange(isLeaving_, true)) return;
    AchievementManagerController::Instance->ReportEnterBattle();
    ISceneLoader::open(SCENE_NAME::GAMEPLAY);
    if (AudioController* audio = AudioController::Instance)
        audio->PlaySound(AudioClipDefines::EFFECT_FINDING_MATCH_ENTER_LOADING);
}

void MenuController::PlayPreviousVideo(int replayIndex) {
    PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = replayIndex;
    GAME_SETTING::GAME_MODE = GAME_MODE::REPLAY;
    ISceneLoader::open(SCENE_NAME::REPLAY);
}

COMPONENT(MenuController) { NEEDS(MenuGUI); }
