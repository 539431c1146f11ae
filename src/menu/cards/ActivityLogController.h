/*
 * Declares the battle log and its slots. The dialog spawns a slot for each saved battle and hands
 * it the number, result and time; the slot then runs on its own and starts the replay by that
 * number.
 */
#pragma once
// The last battles, newest first, each ready to be watched again.
#include <array>

#include "engine/base/DateTime.h"
#include "engine/controls/Image.h"
#include "engine/controls/ScrollView.h"
#include "engine/controls/TextControl.h"
#include "engine/templates/Template.h"
#include "menu/shell/IDialogGUIPanel.h"
#include "profile/SavedBattle.h"

class BattleContentLogSlot : public VornGameObject {
public:
    // The result is only read during this call and need not outlive it.
    void Initialize(int number, const SavedBattleResultData& result, engine::DateTime time);
    void OnWatchBtnTouch();

    engine::SceneObject *TitleResultWinTxt = nullptr, *TitleResultLoseTxt = nullptr;
    engine::Image *PlayerScoreImg_1 = nullptr, *PlayerScoreImg_2 = nullptr, *EnemyScoreImg_1 = nullptr,
                  *EnemyScoreImg_2 = nullptr;
    engine::TextControl *PlayerNameTxt = nullptr, *PlayerAnnounceTxt = nullptr, *EnemyNameTxt = nullptr,
                        *EnemyAnnounceTxt = nullptr, *DateTimeTxt = nullptr;
    // The length is also the number of skins a record must have for them to be shown.
    std::array<engine::Image*, 5> PlayerEquippmentImgs{}, EnemyEquippmentImgs{};

private:
    // Rewrites the age once a second, without end of its own.
    engine::Routine tellAge(engine::DateTime time);

    int SlotID = 0;  // of the battle in the history
};

class ActivityLogController : public IDialogGUIPanel {
public:
    void Initialize() override;
    void PrepareShowDialog() override;  // after a replay the list stands where it was left
    void OnBtnCloseBtnTouch();

    engine::ScrollView* BattleLogScrollView = nullptr;
    engine::SceneObject *BattleContentScrollViewSlots = nullptr, *NoBattleTxt = nullptr;
    engine::Checked<const engine::Template> BattleContentLogSlotPrefab, BattleContentLogSpacingLinePrefabs;
};
