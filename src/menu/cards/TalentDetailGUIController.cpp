/*
 * Shows the talent trees of one unit and lets the player choose or buy one. AssignData has to come
 * first, because the other steps read kind_ and price_. What is owned and chosen lives in
 * PlayerData: a change is made there, and RefreshTalentTreeGUI then derives the buttons and plates
 * from it. A touch on an owned tree stores the choice, while one on a locked tree opens a dialog
 * that calls back to buy it.
 */
#include "menu/cards/TalentDetailGUIController.h"

#include <algorithm>

#include "design/DesignHelper.h"
#include "design/TalentTrees.h"
#include "engine/scene/ComponentTable.h"
#include "profile/IAPManagerController.h"
#include "profile/PlayerData.h"

using namespace engine;

namespace {
constexpr float kFade = 0.35f;  // seconds
}

void TalentBranchGUIButton::created() {
    VornGameObject::created();
    TalentTreeImg->sprite = TreeSprite;
}

void TalentBranchGUIButton::SetState(TALENT_BRANCH_BUTTON_STATE state) {
    state_ = state;
    // The tree in use has nothing to press for. A locked one stays open to touches, since that is
    // the way to buy it.
    GUIButton->isInteractable = state != TALENT_BRANCH_BUTTON_STATE::SELECTED;
    LockImg->setActive(state == TALENT_BRANCH_BUTTON_STATE::LOCKED);
    BgImg->sprite = state == TALENT_BRANCH_BUTTON_STATE::NORMAL     ? NormalSprite
                    : state == TALENT_BRANCH_BUTTON_STATE::SELECTED ? SelectedSprite
                                                                    : DisableSprite;
}

void TalentDetailGUIController::AssignData(const CharacterSoldierKind& kind, int unlockTalentPrice) {
    kind_ = kind;
    price_ = unlockTalentPrice;
    for (int branch = 0; branch < 2; ++branch) {
        TalentDescriptionsAtLevel2[static_cast<std::size_t>(branch)]->setText(describe(2, branch));
        TalentDescriptionsAtLevel3[static_cast<std::size_t>(branch)]->setText(describe(3, branch));
    }
    RefreshTalentTreeGUI();
}

// The text of a branch with the values of its talent.
std::string TalentDetailGUIController::describe(int level, int branch) const {
    const SoldierTalentDesign* design = GetTalentBySoldier(kind_.SoldierClass);
    const Talent* talent = design ? design->at(level, branch) : nullptr;
    if (!talent) return "NONE";
    std::string description(
        DesignHelper::GetSoldierTalentDescription(kind_.SoldierRace, kind_.SoldierClass, level, branch));
    const std::vector<std::string> values = talent->GetDisplayValueParameter();
    // Markers count from 1, values from 0. "+[param1]% for [param2]s" with the values 20 and 3
    // becomes "+20% for 3s". Each search starts at the beginning again, so a value must not
    // contain its own marker, or the loop would not end.
    for (std::size_t i = 0; i < values.size(); ++i) {
        const std::string marker = join("[param", i + 1, "]");
        for (std::size_t at; (at = description.find(marker)) != std::string::npos;)
            description.replace(at, marker.size(), values[i]);
    }
    return description;
}

bool TalentDetailGUIController::isOwned(const TalentTree& tree) const {
    // Trees are owned per class, while the chosen one is looked up by race and class.
    const std::vector<TalentTree>& owned = PlayerData::Instance->GetSoldierTalentTreeUnlockables(kind_.SoldierClass);
    return std::ranges::find(owned, tree) != owned.end();
}

void TalentDetailGUIController::RefreshTalentTreeGUI() {
    const TalentTree chosen =
        PlayerData::Instance->GetDataSoldierTalentBranchIndices(kind_.SoldierRace, kind_.SoldierClass);
    for (TalentBranchGUIButton* button : TalentSelectBtns) {
        const TalentTree tree = button->TalentBranches();
        // Ownership is asked first, so a tree that is stored as chosen but not owned still shows
        // as locked.
        button->SetState(!isOwned(tree)   ? TALENT_BRANCH_BUTTON_STATE::LOCKED
                         : tree == chosen ? TALENT_BRANCH_BUTTON_STATE::SELECTED
                                          : TALENT_BRANCH_BUTTON_STATE::NORMAL);
    }
    for (int branch = 0; branch < 2; ++branch) {
        auto show = [&](auto& plates, int chosenBranch) {
            plates[static_cast<std::size_t>(branch)]->sprite =
                branch == chosenBranch ? TalentDescriptionBGActiveSprite : TalentDescriptionBGDeActiveSprite;
        };
        // Index 0 of a tree belongs to level 1, which has no plates. The tree {0, 1, 0} lights the
        // second plate of level 2 and the first of level 3.
        show(TalentDescriptionBGsAtLevel2, chosen[1]);
        show(TalentDescriptionBGsAtLevel3, chosen[2]);
    }
}

void TalentDetailGUIController::OnBtnTouch(int index) {
    const TalentBranchGUIButton& button = *TalentSelectBtns.at(static_cast<std::size_t>(index));
    const TalentTree tree = button.TalentBranches();
    // Choosing refreshes the buttons, so the state read by the next condition is already the new
    // one. An owned tree is never LOCKED there, and no dialog follows a choice.
    if (button.State() == TALENT_BRANCH_BUTTON_STATE::NORMAL) OnTalentBranchIndexSelected(tree);
    if (button.State() == TALENT_BRANCH_BUTTON_STATE::LOCKED)
        menuScreen().dialogs()->ShowConfirmUnlockTalentTreeDialog(
            {button.TalentTreeImg->sprite, price_, [this, tree] { OnUnlockNewTalentTree(tree); }}, true);
}

void TalentDetailGUIController::OnTalentBranchIndexSelected(const TalentTree& tree) {
    PlayerData::Instance->ChangeDataSoldierTalentBranchIndices(kind_.SoldierRace, kind_.SoldierClass, tree);
    RefreshTalentTreeGUI();
    if (OnChosen) OnChosen();
}

// The new tree is there to be chosen.
void TalentDetailGUIController::OnUnlockNewTalentTree(const TalentTree& tree) {
    // Keeps a tree from being paid for a second time if the confirmation arrives again.
    if (isOwned(tree)) return;
    IMenuScreen& screen = menuScreen();
    if (IAPManagerController::Instance->BuyTalent(price_, kind_, tree)) {
        RefreshTalentTreeGUI();
        return screen.RefreshTopGUI();
    }
    // Holds the screen and not this panel, so it can run after the dialogs have closed. The shop
    // is selected before the scrolling.
    auto offerStones = [&screen] {
        screen.SelectTab(TAB_GUI::SHOP, false);
        if (IShopTab* shop = screen.GetTabShopGUI()) shop->ScrollToTalentStoneItems();
    };
    screen.dialogs()->HideAllDialog(offerStones, true);
}

void TalentDetailGUIController::Show() {
    CanvasGroup& panel = *object().component<CanvasGroup>();
    object().setActive(true);
    panel.setAlpha(0);
    // An animated Hide turned this off, and the panel would come back deaf to touches.
    panel.isInteractable = true;
    tween::fade(object(), panel, 1, kFade);
}

void TalentDetailGUIController::Hide(Action callback, bool isAnim) {
    CanvasGroup& panel = *object().component<CanvasGroup>();
    tween::cancel(object());
    // The callback belongs to the end of the fade; hidden at once, the panel doesn't call it.
    if (!isAnim) return object().setActive(false);
    panel.isInteractable = false;
    tween::fade(object(), panel, 0, kFade).then([this, callback = std::move(callback)] {
        object().setActive(false);
        if (callback) callback();
    });
}

COMPONENT(TalentBranchGUIButton) {
    NEEDS(GUIButton, BgImg, TalentTreeImg, LockImg);
    TAKES(Level2Branch, Level3Branch, NormalSprite, SelectedSprite, DisableSprite, TreeSprite);
}
COMPONENT(TalentDetailGUIController) {
    NEEDS(TalentSelectBtns, TalentDescriptionsAtLevel2, TalentDescriptionsAtLevel3, TalentDescriptionBGsAtLevel2,
          TalentDescriptionBGsAtLevel3);
    TAKES(TalentDescriptionBGActiveSprite, TalentDescriptionBGDeActiveSprite);
    HANDLES(OnBtnTouch);
}
