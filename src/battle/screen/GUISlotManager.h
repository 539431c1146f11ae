#pragma once
// The row of cards of one side, in the order of its deck.
#include <string>
#include <vector>

#include "battle/screen/GUISlot.h"
#include "engine/templates/Template.h"

class GUISlotManager : public VornGameObject {
public:
    void Initialize(const std::string& clientID) { ClientID = clientID; }
    void AddNewSlot(const CharacterSoldierKind& kind, int cost, bool isEnemy);
    void UpdateGUISlot(float currentStamina);
    void Upgrade(int level);                                             // to the costs of that kingdom level
    void ShowHiddenCard(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);  // one that is still covered
    void ResetSlots();

    GUISlot* GetTutCard() const;  // the one that the tutorial talks about; null outside of it
    void DisplayHighlightCardForTutorial(bool isDisplay);

    std::string ClientID;
    std::vector<GUISlot*> Slots;
    engine::Checked<const engine::Template> SlotPrefab;
};
