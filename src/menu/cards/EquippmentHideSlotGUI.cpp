/*
 * Shows the card of a unit that is still to be unlocked. Initialize fills in its texts and prices
 * and leaves it locked; SetLockCardSlot can later exchange the required level for the unlock
 * button, whose touch asks for confirmation. A touch on the info button opens the unit's detail
 * instead. Both hand on SoldierKind, so Initialize must have run before.
 */
#include "menu/cards/EquippmentHideSlotGUI.h"

#include "design/DesignHelper.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/Resources.h"
#include "menu/cards/EquippmentSlotGUI.h"
#include "menu/shell/Menu.h"
#include "profile/PlayerData.h"
#include "services/AudioController.h"
#include "services/ResourceManager.h"

using namespace engine;

void EquippmentHideSlotGUI::Initialize(const CharacterSoldierKind& kind) {
    SoldierKind = kind;
    UnlockMoney = DesignHelper::GetDesignOverallCharacterCardMoney(kind.SoldierRace, kind.SoldierClass);
    RequireLevel = DesignHelper::GetDesignRequireLevelOfCharacter(kind.SoldierRace, kind.SoldierClass);
    const Ser_Soldier soldier = DesignHelper::GetDesignSoldierData(kind.SoldierRace, kind.SoldierClass, 1);
    Nametxt->setText(std::string(DesignHelper::GetDesignLanguageSoldierName(soldier.SoldierNameTxtID)));
    ArmyTypeTxt->setText(std::string(DesignHelper::GetRaceNameText(kind.SoldierRace)));
    EnergyTxt->setText(text(soldier.Cost));
    UnlockBtnPriceTxt->setText(text(UnlockMoney));
    NewLabelImg->object().setActive(false);
    // A level equal to the required one counts as reached.
    if (RequireLevel <= PlayerData::Instance->PlayerDataFile.Level) showCoins();
    ChangeSkin(kind.SoldierSkinType);
    SetLockCardSlot(true);
}

// No further level brings it, but its sheet sells it.
void EquippmentHideSlotGUI::showCoins() {
    // This price in coins is looked up separately from UnlockMoney, which the unlock button shows.
    MarkerImg->sprite = load<Sprite>("screen/icons/icon_coin");
    MarkerTxt->setText(
        text(DesignHelper::GetDesignUnlockCharacterPrice(SoldierKind.SoldierRace, SoldierKind.SoldierClass).coins));
}

void EquippmentHideSlotGUI::SetLockCardSlot(bool isLock) {
    // Exactly one of the two is active.
    UnlockBtn->setActive(!isLock);
    RequireUnlockLvTxt->setActive(isLock);
}

void EquippmentHideSlotGUI::ChangeSkin(SOLDIER_SKIN_TYPE skinType) {
    SoldierKind.SoldierSkinType = skinType;
    // The fourth argument is true whatever the skin; the unit dialog passes true there for a skin
    // that isn't owned.
    AvatarImg->sprite =
        ResourceManager::GetSlotSprite(SoldierKind.SoldierRace, SoldierKind.SoldierClass, false, true, skinType);
}

void EquippmentHideSlotGUI::OnBtnUnlockBtnTouch() {
    menuScreen().dialogs()->ShowConfirmDialog({SoldierKind, UnlockMoney}, true);
}

void EquippmentHideSlotGUI::OnBtnInfoTouch() {
    // During a lesson the touch is swallowed, without even a sound.
    if (menuScreen().lesson()) return;
    AudioController::get().PlayButtonSound();
    showUnitDetail(SoldierKind);
}

COMPONENT(EquippmentHideSlotGUI) {
    NEEDS(AvatarImg, NewLabelImg, Nametxt, ArmyTypeTxt, EnergyTxt, UnlockBtn, UnlockBtnPriceTxt, RequireUnlockLvTxt,
          MarkerImg, MarkerTxt);
    HANDLES(OnBtnUnlockBtnTouch, OnBtnInfoTouch);
}
