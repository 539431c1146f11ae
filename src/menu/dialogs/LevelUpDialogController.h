#pragma once
// A new level: a chest to open, and out of it a few units, one of which the player may keep. The choice is on disk
// before the dialog closes; whoever leaves earlier finds the same offer again.
#include "engine/controls/Button.h"
#include "engine/controls/Image.h"
#include "engine/controls/LayoutGroup.h"
#include "engine/controls/TextControl.h"
#include "engine/pictures/Particles.h"
#include "engine/templates/Template.h"
#include "menu/dialogs/TreasureChest.h"
#include "menu/shell/IDialogGUIPanel.h"

class LevelUpDialogController;

class LevelUpBonusCardSlot : public VornGameObject {
public:
    void Initialize(LevelUpDialogController& dialog, const CharacterSoldierKind& kind, int indexID);
    void OnTouchEvent();
    void DisplayReview();
    void SelectedCard(bool isSelected);

    engine::Image *CardImg = nullptr, *HighlightCardImg = nullptr;
    engine::TextControl* NameTxt = nullptr;
    engine::SceneObject* ReviewController = nullptr;  // holds the clip
    float AnimTime = 0.35f;                           // seconds

private:
    LevelUpDialogController* dialog_ = nullptr;
    CharacterSoldierKind Kind;
    int IndexID = 0;
};

class LevelUpDialogController : public IDialogGUIPanel, public ITakes<LevelUpArguments> {
public:
    void Initialize() override;
    void AssignData(const LevelUpArguments& arguments) override;
    void PrepareShowDialog() override;
    void HideDialog(Action callback, bool isAnim) override;

    void OnChestTouch();
    void OnBtnTapTouch();
    void OnSummonCardTouch(int index);
    void OnBtnSummonTouch();
    void OnBtnOkTouch();

    engine::CanvasGroup *LevelUpPnl = nullptr, *TitleSummonCanvasGroup = nullptr, *TapToOpenBtnCanvasGroup = nullptr,
                        *SummonBtnCanvasGroup = nullptr, *OkieBtnCanvasGroup = nullptr;
    engine::TextControl *LevelTxt = nullptr, *TitleLevelUpTxt = nullptr;
    TreasureChest* ChestSke = nullptr;
    engine::SceneObject *CrestImg = nullptr, *ChestTouchArea = nullptr, *SummonCardGroupPnl = nullptr;
    engine::Button *TapToOpenBtn = nullptr, *SummonBtn = nullptr, *OkieBtn = nullptr;
    engine::Image* LightColumnImg = nullptr;
    engine::ParticleSystem* LightColumnEffect = nullptr;
    engine::Checked<const engine::Template> LevelUpSlotPrefab, ButtonReleaseEffectPrefab;

private:
    void InitCardStructure();
    void showLevel();
    void shine(bool isOn);  // the light from above
    engine::Routine ShowSummonCardsBonusState();
    engine::Routine ShowFinalState();

    LevelUpArguments offer_;
    std::vector<LevelUpBonusCardSlot*> LevelUpCardSlots;
    int _SelectedCardIndex = -1;
    float cardsHome_ = 0;  // local y
    bool isOpening_ = false, isDone_ = false;
};
