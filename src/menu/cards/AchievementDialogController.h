#pragma once
// All achievements, a row each: what can be claimed comes first, what is finished last.
#include "engine/controls/ScrollView.h"
#include "engine/templates/Template.h"
#include "menu/cards/AchievementGUISlotController.h"
#include "menu/shell/IDialogGUIPanel.h"

class AchievementDialogController : public IDialogGUIPanel {
public:
    void Initialize() override;
    void PrepareShowDialog() override;
    void HideDialog(Action callback, bool isAnim) override;

    void OnBtnCloseBtnTouch();
    void SetEnableDeactivePnl(bool isActive) { DeactivePnl->setActive(isActive); }  // while a row pays
    void OnClaimRewardAchievementCallback(ACHIEVEMENT achievementID);

    engine::ScrollView* QuestScrollView = nullptr;
    engine::SceneObject *QuestScrollViewSlotContent = nullptr, *DeactivePnl = nullptr;
    engine::Checked<const engine::Template> AchievementGUISlotPrefab, AchieveGUILinePrefab;

private:
    void SortAchievementSlots();
    std::vector<AchievementGUISlotController*> _AchievementGUISlots;  // in the order of the screen
};
