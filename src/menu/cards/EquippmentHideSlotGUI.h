#pragma once
// The card of a unit that the player has yet to win.
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "names/CharacterSoldierKind.h"
#include "services/VornGameObject.h"

class EquippmentHideSlotGUI : public VornGameObject {
public:
    void Initialize(const CharacterSoldierKind& kind);
    // Locked: only levels bring the unit. Else it is for sale.
    void SetLockCardSlot(bool isLock);
    void SetEnable(bool isEnable) { object().setActive(isEnable); }
    void ChangeSkin(SOLDIER_SKIN_TYPE skinType);
    void OnBtnUnlockBtnTouch();
    void OnBtnInfoTouch();

    CharacterSoldierKind SoldierKind;
    int UnlockMoney = 0;   // gems
    int RequireLevel = 0;  // of the player

    engine::Image *AvatarImg = nullptr, *NewLabelImg = nullptr;
    engine::TextControl *Nametxt = nullptr, *ArmyTypeTxt = nullptr, *EnergyTxt = nullptr, *UnlockBtnPriceTxt = nullptr;
    engine::SceneObject *UnlockBtn = nullptr, *RequireUnlockLvTxt = nullptr;  // one of them shows
    engine::Image* MarkerImg = nullptr;  // on the latter: "Level up", or what the unit costs
    engine::TextControl* MarkerTxt = nullptr;

private:
    void showCoins();
};
