#pragma once
// The talents of a unit. At its levels 2 and 3 it gets one of two; a tree is a choice of both. The player has some of
// the four trees, buys the others with talent stones, and uses one.
#include <array>

#include "engine/controls/Button.h"
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "menu/shell/Menu.h"
#include "services/VornGameObject.h"

enum class TALENT_BRANCH_BUTTON_STATE { NORMAL, SELECTED, LOCKED };  // owned, in use, to buy

class TalentBranchGUIButton : public VornGameObject {
public:
    void created() override;
    void SetState(TALENT_BRANCH_BUTTON_STATE state);
    TALENT_BRANCH_BUTTON_STATE State() const { return state_; }
    TalentTree TalentBranches() const { return {0, Level2Branch, Level3Branch}; }

    int Level2Branch = 0, Level3Branch = 0;
    engine::Button* GUIButton = nullptr;
    engine::Image *BgImg = nullptr, *TalentTreeImg = nullptr;
    engine::SceneObject* LockImg = nullptr;
    const engine::Sprite *NormalSprite = nullptr, *SelectedSprite = nullptr, *DisableSprite = nullptr,
                         *TreeSprite = nullptr;

private:
    TALENT_BRANCH_BUTTON_STATE state_ = TALENT_BRANCH_BUTTON_STATE::LOCKED;
};

class TalentDetailGUIController : public VornGameObject {
public:
    void AssignData(const CharacterSoldierKind& kind, int unlockTalentPrice);  // talent stones for a tree
    void Show();
    void Hide(Action callback, bool isAnim);
    void OnBtnTouch(int index);  // a tree

    Action OnChosen;  // another tree than before
    std::vector<TalentBranchGUIButton*> TalentSelectBtns;
    std::array<engine::TextControl*, 2> TalentDescriptionsAtLevel2{}, TalentDescriptionsAtLevel3{};
    std::array<engine::Image*, 2> TalentDescriptionBGsAtLevel2{}, TalentDescriptionBGsAtLevel3{};
    const engine::Sprite *TalentDescriptionBGActiveSprite = nullptr, *TalentDescriptionBGDeActiveSprite = nullptr;

private:
    std::string describe(int level, int branch) const;
    void RefreshTalentTreeGUI();
    void OnTalentBranchIndexSelected(const TalentTree& tree);
    void OnUnlockNewTalentTree(const TalentTree& tree);
    bool isOwned(const TalentTree& tree) const;

    CharacterSoldierKind kind_;
    int price_ = 0;
};
