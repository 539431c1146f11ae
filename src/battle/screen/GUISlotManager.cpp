/*
 * Builds one side's row of cards from a prefab and hands stamina, new costs and resets on to them.
 * Slots is the list that the other methods walk; a card hidden for the tutorial stays in it and is
 * still updated. Without a tutorial GetTutCard gives null, and no highlight is touched.
 */
#include "battle/screen/GUISlotManager.h"

#include "battle/screen/ITutorialSteps.h"
#include "battle/session/GameManagerController.h"
#include "engine/scene/ComponentTable.h"

namespace {
constexpr std::size_t kTutorialCards = 4;
}

void GUISlotManager::AddNewSlot(const CharacterSoldierKind& kind, int cost, bool isEnemy) {
    GUISlot& slot = *SlotPrefab->spawn(&object()).component<GUISlot>();
    slot.Initialize(kind, cost, isEnemy);
    Slots.push_back(&slot);
    // The card is in the list by now, so the size counts it: the fifth own card is the first to be
    // hidden.
    if (!isEnemy && ITutorialSteps::current() && Slots.size() > kTutorialCards) slot.object().setActive(false);
}

void GUISlotManager::UpdateGUISlot(float currentStamina) {
    for (GUISlot* slot : Slots) slot->UpdateSlot(currentStamina);
}

void GUISlotManager::Upgrade(int level) {
    const BattleSide* side = GameManagerController::Instance->Sides.find(ClientID);
    if (!side) return;
    for (GUISlot* slot : Slots)
        slot->SetCost(side->design(slot->Kind.SoldierRace, slot->Kind.SoldierClass, level).Cost);
}

void GUISlotManager::ShowHiddenCard(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    // Stops at the first covered match, so of two equal covered cards one call opens only one.
    for (GUISlot* slot : Slots)
        if (!slot->IsShowed && slot->Kind.SoldierRace == race && slot->Kind.SoldierClass == soldierClass)
            return slot->ShowCard();
}

void GUISlotManager::ResetSlots() {
    for (GUISlot* slot : Slots) slot->Reset();
}

GUISlot* GUISlotManager::GetTutCard() const {
    const ITutorialSteps* tutorial = ITutorialSteps::current();
    if (!tutorial || Slots.empty()) return nullptr;
    for (GUISlot* slot : Slots)
        if (slot->Kind.SoldierClass == tutorial->DeployTutClass()) return slot;
    // No card of the wanted class: the first one stands in.
    return Slots[0];
}

void GUISlotManager::DisplayHighlightCardForTutorial(bool isDisplay) {
    if (GUISlot* card = GetTutCard()) card->TutHighlight->setActive(isDisplay);
    // One thing at a time should draw the eye.
    for (GUISlot* slot : Slots) slot->PossibleDeployImg->setEnabled(!isDisplay);
}

COMPONENT(GUISlotManager) { TAKES(SlotPrefab); }
