#include "menu/shell/MenuController.h"

#include <algorithm>
#include <utility>

#include "battle/screen/PlayerText.h"
#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "names/GameSettings.h"
#include "profile/AchievementManagerController.h"
#include "profile/PlayerData.h"
#include "services/AudioController.h"
#include "services/ISceneLoader.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {
constexpr float kCardJump = 60, kIslandWay = 9;  // logical pixels

// 12480 as "12 480".
std::string grouped(int number) {
    std::string digits = text(number);
    for (int i = static_cast<int>(digits.size()) - 3; i > 0; i -= 3) digits.insert(static_cast<std::size_t>(i), 1, ' ');
    return digits;
}
}  // namespace

void MenuController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, false, false);
    if (GAME_SETTING::GAME_MODE == GAME_MODE::REPLAY) GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;

    const PlayerData& player = *PlayerData::Instance;
    const SavedPlayerData& profile = player.PlayerDataFile;
    setPlayerText(*NameTxt, profile.PlayerName);
    setPlayerText(*AnnouncerTxt, profile.WinnerAnnouncer);
    LevelTxt->setText(text(profile.Level));
    const int nextLevel = std::max(1, profile.Design_Data.NextLevelExpPoint);
    XpTxt->setText(join(profile.LevelXP, " / ", nextLevel));
    XpBar->fillAmount = std::min(1.0f, static_cast<float>(profile.LevelXP) / static_cast<float>(nextLevel));
    TrophyTxt->setText(grouped(profile.TrophyEXP));
    CoinTxt->setText(grouped(profile.Coin));
    GemTxt->setText(grouped(profile.Money));
    TalentStoneTxt->setText(grouped(profile.TalentStone));
    StaminaTxt->setText(join(profile.RemainStaminaForEnterBattle, " / ", profile.MaxRemainStaminaForEnterBattle));

    BattleCostTxt->setText(text(DesignHelper::GetDesignStaminaCostPerBattle()));

    UpdatePlayerSceneData();
    for (std::size_t i = 0; i < CardImgs.size(); ++i) {
        const CharacterSoldierKind& card = PLAYER_SCENE_DATA::SLOTS.get()[i];
        CardImgs[i]->sprite =
            ResourceManager::GetSlotSprite(card.SoldierRace, card.SoldierClass, false, false, card.SoldierSkinType);
        CardCostTxts[i]->setText(text(DesignHelper::GetDesignSoldierData(card.SoldierRace, card.SoldierClass, 1).Cost));
    }
    enter();
    if (AudioController* audio = AudioController::Instance)
        audio->PlayMusic(AudioClipDefines::BG_INGAME_MAIN_MENU, true, 2, 3);
}

// The cards jump up one after the other; the island never stands quite still.
void MenuController::enter() {
    for (std::size_t i = 0; i < CardImgs.size(); ++i) {
        SceneObject& card = *CardImgs[i]->object().parent();
        const float y = card.localPosition().y;
        card.setLocalPosition(card.localPosition() - Vec3{0, kCardJump, 0});
        tween::moveLocalY(card, y, 0.35f).delay(0.1f + 0.06f * static_cast<float>(i)).ease(Ease::OUT_BACK);
    }
    const float y = Island->localPosition().y;
    tween::moveLocalY(*Island, y + kIslandWay, 2.6f).ease(Ease::IN_OUT_CUBIC).thereAndBack(Tween::kForever);
}

void MenuController::UpdatePlayerSceneData() {
    const PlayerData& player = *PlayerData::Instance;
    const PlayerDecks& decks = player.PlayerDecksData;
    const SoldierEquippedSlotDeck& deck = decks.Decks[std::min<std::size_t>(decks.DeckActiveIndex, kDecks - 1)];
    for (std::size_t i = 0; i < kDeckSlots; ++i)
        PLAYER_SCENE_DATA::SLOTS.get()[i] = player.GetDataSoldierWithSkinAndTalents(deck.RACES[i], deck.CLASSES[i]);
}

void MenuController::OnBattleTouch() {
    if (std::exchange(isLeaving_, true)) return;
    GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
    PLAYER_SCENE_DATA::SELECTED_MINI_MAP = PlayerData::Instance->PlayerDataFile.SelectedMiniMap;
    UpdatePlayerSceneData();
    OnMatchFound();
}

void MenuController::OnMatchFound() {
    AchievementManagerController::Instance->ReportEnterBattle();
    ISceneLoader::open(SCENE_NAME::GAMEPLAY);
    if (AudioController* audio = AudioController::Instance)
        audio->PlaySound(AudioClipDefines::EFFECT_FINDING_MATCH_ENTER_LOADING);
}

COMPONENT(MenuController) {
    NEEDS(NameTxt, AnnouncerTxt, LevelTxt, XpTxt, XpBar, TrophyTxt, CoinTxt, GemTxt, TalentStoneTxt, StaminaTxt);
    NEEDS(BattleCostTxt);
    NEEDS(CardImgs, CardCostTxts, Island);
    HANDLES(OnBattleTouch);
}
