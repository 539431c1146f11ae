#pragma once
// The card of a unit that the player has, in the collection or in the deck row. Its picture can leave it: it follows a
// finger, or flies between the collection and the deck, and always finds home.
#include "engine/controls/CanvasGroup.h"
#include "engine/controls/Image.h"
#include "engine/controls/TextControl.h"
#include "engine/templates/Template.h"
#include "names/CharacterSoldierKind.h"
#include "services/VornGameObject.h"

class EquippmentSlotGUI : public VornGameObject {
public:
    static constexpr float EquipAnimTime = 0.2f;  // seconds, of a flight or fade

    void created() override;
    void destroyed() override;

    void AssignData(const CharacterSoldierKind& kind);  // as it is at unit level 1
    void ChangeSkin(SOLDIER_SKIN_TYPE skinType);
    void DisplayRotationHeroesTxt(bool isDisplay);  // only lent to the player
    void SetNewLabel(bool isActive);

    void SetHightLight(bool isHightLight, bool isAnim = false);  // the light frame
    void SetEmpty(bool isEmpty);                                 // a place of the deck without a unit
    void FadeSlot(float alpha);                                  // the whole card
    void SetActiveDisplay(bool isActive);                        // fades in, or is gone
    void PlaySwapAnimation(engine::Vec3 localPlace);             // slides there

    // ---- the picture away from its card ----

    void LiftAvatar(engine::SceneObject& layer);               // hangs there now, in the same place
    void PlayEquipFromScrollViewAnim(engine::Vec3 fromPlace);  // flies home from there, in world units
    void ReturnAvatar();                                       // flies home from where it is
    void PutAvatarHome();                                      // at once

    void ShowNewCardEffect();  // sparkles circle around the picture
    void StopNewCardEffect();
    void OnBtnInfoPressed();  // all about the unit

    CharacterSoldierKind Kind;
    int CostNumber = 0;
    std::string_view SoldierName;
    bool IsOnScrollView = true;  // of the collection, not of the deck row

    engine::Image *AvatarImg = nullptr, *ChosenImg = nullptr;
    engine::Image *FixAvatarImg = nullptr, *NewLabelImg = nullptr;  // the first stays when the picture leaves
    engine::TextControl *SoldierNameTxt = nullptr, *TroopNameTxt = nullptr, *NumberEnergyTxt = nullptr,
                        *RotationHeroesTxt = nullptr;
    engine::SceneObject *EnergyPnl = nullptr, *InfoBtn = nullptr;
    engine::Checked<const engine::Template> NewCardUnitPrefab;
    engine::Checked<engine::CanvasGroup> CanvasGroupSlot;

private:
    engine::SceneObject& avatar() const { return AvatarImg->object(); }

    engine::Vec3 home_;                      // of the picture, in the card's space
    int homeIndex_ = 0;                      // among the card's children
    engine::Ref<engine::SceneObject> away_;  // the picture, while it hangs elsewhere
    engine::Ref<engine::SceneObject> newCardEffect_;
};

// Opens the dialog with all about a unit: as everybody gets it, without its skin and talents.
void showUnitDetail(const CharacterSoldierKind& kind);
