/*
 * Fills the battle log from the saved results and starts replays from it. The list is built once
 * in Initialize, without the entries that have no result; after that, each slot only renews the
 * age of its battle. Pressing watch stores the horizontal scroll position in PLAYER_SCENE_DATA,
 * and PrepareShowDialog reads it back when the log is to be shown again in the menu.
 */
#include "menu/cards/ActivityLogController.h"

#include <algorithm>
#include <span>

#include "engine/controls/LayoutGroup.h"
#include "engine/scene/ComponentTable.h"
#include "names/VornUtil.h"
#include "profile/Decks.h"
#include "profile/GameDataHelper.h"
#include "services/PlayerText.h"
#include "services/ResourceManager.h"

using namespace engine;

namespace {

constexpr Color kWon{1, 1, 1, 1}, kNotWon{0, 0, 0, 1};

// Holds references only, so it must not outlive the result it is made from; here it lasts for one
// call of showDeck.
struct Side {
    const std::vector<SOLDIER_RACE>& races;
    const std::vector<SOLDIER_CLASS>& classes;
    const std::vector<SOLDIER_SKIN_TYPE>& skins;  // older records have none
    bool isEnemy;
};

void showDeck(std::span<Image* const> pictures, const Side& side) {
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        // A picture needs both a race and a class. With four units saved, the fifth picture is
        // hidden.
        const bool isThere = i < side.races.size() && i < side.classes.size();
        pictures[i]->object().setActive(isThere);
        if (!isThere) continue;
        // Skins count only when there is one for each picture; a shorter list is ignored as a
        // whole and all units appear in the normal skin.
        const SOLDIER_SKIN_TYPE skin = side.skins.size() >= pictures.size() ? side.skins[i] : SOLDIER_SKIN_TYPE::NORMAL;
        pictures[i]->sprite = ResourceManager::GetSlotSprite(side.races[i], side.classes[i], side.isEnemy, false, skin);
    }
}

}  // namespace

void BattleContentLogSlot::Initialize(int number, const SavedBattleResultData& result, DateTime time) {
    SlotID = number;
    // Two points win. At 2 to 1 the win title shows, both player marks are white, and the enemy
    // has one white and one black; any other home score than 2 shows the lose title.
    const bool isWon = result.HomeClientScores == 2;
    TitleResultWinTxt->setActive(isWon);
    TitleResultLoseTxt->setActive(!isWon);
    setPlayerText(*PlayerNameTxt, result.HomeName);
    setPlayerText(*PlayerAnnounceTxt, result.HomeClientAnnounce);
    setPlayerText(*EnemyNameTxt, result.ClientName);
    setPlayerText(*EnemyAnnounceTxt, result.ClientAnnounce);
    PlayerScoreImg_1->setColor(result.HomeClientScores >= 1 ? kWon : kNotWon);
    PlayerScoreImg_2->setColor(result.HomeClientScores >= 2 ? kWon : kNotWon);
    EnemyScoreImg_1->setColor(result.ClientScores >= 1 ? kWon : kNotWon);
    EnemyScoreImg_2->setColor(result.ClientScores >= 2 ? kWon : kNotWon);
    showDeck(PlayerEquippmentImgs, {result.HomeClientRaces, result.HomeClientClasses, result.HomeSkinTypes, false});
    showDeck(EnemyEquippmentImgs, {result.ClientRaces, result.ClientClasses, result.ClientSkinTypes, true});
    start(tellAge(time));
}

// The time is taken by value because the routine runs on after the list of battles in
// ActivityLogController::Initialize is gone.
Routine BattleContentLogSlot::tellAge(DateTime time) {
    for (;;) {
        DateTimeTxt->setText(VornUtil::GetDatetimeString(world().clock().utcNow(), time));
        co_await seconds(1);
    }
}

void BattleContentLogSlot::OnWatchBtnTouch() {
    // Climbs to the nearest parent with a ScrollView, so the slot needs no pointer to the dialog.
    // If there is none, the stored offset stays as it was.
    const SceneObject* object = this->object().parent();
    while (object && !object->component<ScrollView>()) object = object->parent();
    if (object)
        PLAYER_SCENE_DATA::BATTLE_LOG_SCROLLVIEW_OFFSET = object->component<ScrollView>()->normalizedPosition().x;
    IMenuScene::Instance->PlayPreviousVideo(SlotID);
}

// ---- the list ----

void ActivityLogController::Initialize() {
    IDialogGUIPanel::Initialize();
    std::vector<GameDataHelper::BattleResult> battles = GameDataHelper::LoadDataBattleResults();
    // Goes before the empty check and the loop: entries without a result must not hide the
    // NoBattleTxt, and the loop dereferences each result.
    std::erase_if(battles, [](const auto& battle) { return !battle.result; });
    NoBattleTxt->setActive(battles.empty());
    std::ranges::stable_sort(battles, std::ranges::greater(), &GameDataHelper::BattleResult::time);
    for (const auto& battle : battles) {
        // A line goes before each slot but the first, so three battles get two lines. Comparing
        // addresses works because the loop variable is a reference.
        if (&battle != &battles.front()) BattleContentLogSpacingLinePrefabs->spawn(BattleContentScrollViewSlots);
        BattleContentLogSlotPrefab->spawn(BattleContentScrollViewSlots)
            .component<BattleContentLogSlot>()
            ->Initialize(battle.number, *battle.result, battle.time);
    }
}

void ActivityLogController::PrepareShowDialog() {
    if (!PLAYER_SCENE_DATA::SHOW_BATTLE_LOG_IN_MENU) return;
    BattleContentScrollViewSlots->component<LayoutGroup>()->layoutNow();  // it was never seen yet
    // Set after the layout, because a normalized offset has a meaning only once the content has
    // its size.
    BattleLogScrollView->setNormalizedPosition({PLAYER_SCENE_DATA::BATTLE_LOG_SCROLLVIEW_OFFSET, 0});
}

void ActivityLogController::OnBtnCloseBtnTouch() { menuScreen().HideDialog(true); }

COMPONENT(BattleContentLogSlot) {
    NEEDS(TitleResultWinTxt, TitleResultLoseTxt, PlayerScoreImg_1, PlayerScoreImg_2, EnemyScoreImg_1, EnemyScoreImg_2);
    NEEDS(PlayerNameTxt, PlayerAnnounceTxt, EnemyNameTxt, EnemyAnnounceTxt, DateTimeTxt);
    NEEDS(PlayerEquippmentImgs, EnemyEquippmentImgs);
    HANDLES(OnWatchBtnTouch);
}
COMPONENT(ActivityLogController) {
    EXTENDS(IDialogGUIPanel);
    NEEDS(BattleLogScrollView, BattleContentScrollViewSlots, NoBattleTxt);
    TAKES(BattleContentLogSlotPrefab, BattleContentLogSpacingLinePrefabs);
    HANDLES(OnBtnCloseBtnTouch);
}
