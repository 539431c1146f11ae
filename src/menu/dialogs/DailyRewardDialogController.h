#pragma once
// The calendar of daily rewards. One day can be claimed a day; the next one waits for midnight.
#include "design/Rewards.h"
#include "engine/controls/Button.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/templates/Template.h"
#include "menu/shell/IDialogGUIPanel.h"

class DailyRewardDialogController;

class DailyRewardDialogSlot : public VornGameObject {
public:
    void Initialize(DailyRewardDialogController& dialog, int dayIndex, const DailyReward& reward);
    void RefreshSlot();
    void OnTriggerEvent();  // claims it, when it is this day's

    engine::Image *BackgroundImg = nullptr, *IconImg = nullptr;
    engine::TextControl *DayTxt = nullptr, *AmountTxt = nullptr;
    engine::Button* AreaTouch = nullptr;
    engine::SceneObject* ChosenLight = nullptr;  // circles around the day that can be claimed

private:
    bool isClaimable() const;
    void showState(bool isNow, bool isPast);
    void showIcon(const engine::Sprite* picture);
    void showBox();  // of a day that brings several things
    engine::Routine showEarnings();

    DailyRewardDialogController* dialog_ = nullptr;
    int DayIndex = 0;
    DailyReward Reward;
};

class DailyRewardDialogController : public IDialogGUIPanel, public ITakes<DailyRewardArguments> {
public:
    void Initialize() override;
    void AssignData(const DailyRewardArguments& arguments) override;
    void HideDialog(Action callback, bool isAnim) override;

    void OnTrigger();  // claims today's
    void OnBtnBackTouch();
    void OnClaimReward(const DailyReward& reward);

    engine::Button *ClaimBtn = nullptr, *BackBtn = nullptr;
    engine::TextControl* NextRewardTimeTxt = nullptr;
    engine::SceneObject* RewardGroup = nullptr;
    engine::Checked<const engine::Template> RewardSlotPrefabs;

private:
    void showButtons(bool isClaim, bool isAnim);
    engine::Routine UpdateTime();
    std::vector<DailyRewardDialogSlot*> _RewardSlots;
    engine::RoutineHandle counting_;
};
