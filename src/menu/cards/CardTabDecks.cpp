// The deck row of the cards tab.
#include <algorithm>

#include "engine/scene/Rectangle.h"
#include "menu/cards/CardTabGUIController.h"
#include "names/VornUtil.h"
#include "profile/PlayerData.h"
#include "services/ChangingSettings.h"

using namespace engine;

namespace {
// Seconds of a change of decks: the old one goes, then the new cards land one after the other, the last one first.
constexpr float kOldGoes = 0.14f, kCardLands = 0.208f, kNextCard = 0.052f, kListComes = 0.234f;
// Added to each card's own place, so the whole row comes in from the same direction.
constexpr Vec3 kLandsFrom{-300, 50, 0};
constexpr float kLandsFromSize = 1.35f;
}  // namespace

void CardTabGUIController::OnDeckPressed(int deckIndex) {
    if (GAME_SETTING::GAME_MODE != GAME_MODE::TUTORIAL) ChangeBottomDeck(deckIndex, true);
}

void CardTabGUIController::ChangeBottomDeck(int deckIndex, bool isAnim) {
    // The selected deck is not loaded again, and an index outside the decks is ignored.
    if (deckIndex == SelectedDeckIndex || deckIndex < 0 || deckIndex >= kDecks) return;
    selectDeck(deckIndex);
    // The order matters: the dragged picture goes home before its card is refilled, and a running
    // change is brought to its end before a new one starts on the same cards.
    Drag.cancel();
    endDeckChange();
    if (isAnim)
        deckChange_ = start(changeDeck());
    else
        RefreshCardGUIFollowDeck();
}

void CardTabGUIController::selectDeck(int deckIndex) {
    SelectedDeckIndex = deckIndex;
    for (int i = 0; i < kDecks; ++i) DeckActiveImgs[static_cast<std::size_t>(i)]->setAlpha(i == deckIndex ? 1 : 0);
}

Routine CardTabGUIController::changeDeck() {
    CanvasGroup& list = *CardEquipmentPnl->component<CanvasGroup>();
    menuScreen().DisplayDeActiveDialog(MENU_BLOCKER::DECK, true);
    tween::fade(*CardEquipmentPnl, list, 0, kOldGoes);
    for (EquippmentSlotGUI* card : EquippmentSlots) tween::fade(card->object(), *card->CanvasGroupSlot, 0, kOldGoes);
    // Until the refresh below, equipped_ still holds the old deck while SelectedDeckIndex names
    // the new one. Calling OnUpdateEquippentSlots in between would save the old cards into the new
    // deck.
    co_await seconds(kOldGoes);

    RefreshCardGUIFollowDeck();
    tween::fade(*CardEquipmentPnl, list, 1, kListComes).from(0);
    for (std::size_t i = 0; i < kDeckSlots; ++i) {
        SceneObject& card = EquippmentSlots[i]->object();
        // The last card waits one step of 0.052 seconds and the first one kDeckSlots steps.
        const float delay = kNextCard * static_cast<float>(kDeckSlots - i);
        card.setLocalPosition(places_[i] + kLandsFrom);
        card.setLocalScale(kLandsFromSize);
        tween::moveLocal(card, places_[i], kCardLands).delay(delay).ease(Ease::OUT_BACK);
        tween::scale(card, {1, 1, 1}, kCardLands).delay(delay);
        tween::fade(card, *EquippmentSlots[i]->CanvasGroupSlot, 1, kCardLands).delay(delay);
    }
    // The longest delay plus one landing; five slots would give 0.26 + 0.208 = 0.468 seconds.
    co_await seconds(kNextCard * kDeckSlots + kCardLands);
    endDeckChange();
}

// Serves both the normal end and an interruption: it stops the tweens and sets the final places,
// sizes and alphas itself, so it doesn't matter how far the change had come. It also lifts the
// blocker that changeDeck put up. It doesn't load a deck, so after an interruption
// ChangeBottomDeck has to do that.
void CardTabGUIController::endDeckChange() {
    if (!deckChange_.wasSet()) return;
    deckChange_.stop();
    deckChange_.reset();
    tween::cancel(*CardEquipmentPnl);
    CardEquipmentPnl->component<CanvasGroup>()->setAlpha(1);
    for (std::size_t i = 0; i < kDeckSlots; ++i) {
        SceneObject& card = EquippmentSlots[i]->object();
        tween::cancel(card);
        card.setLocalPosition(places_[i]);
        card.setLocalScale(1);
        EquippmentSlots[i]->CanvasGroupSlot->setAlpha(1);
    }
    menuScreen().DisplayDeActiveDialog(MENU_BLOCKER::DECK, false);
}

void CardTabGUIController::RefreshCardGUIFollowDeck() {
    const auto deck = static_cast<std::size_t>(SelectedDeckIndex);
    // The deck comes first, because the loop over the collection compares with equipped_ to hide
    // the units that are already in the deck.
    for (std::size_t i = 0; i < kDeckSlots; ++i)
        showInPlace(static_cast<int>(i),
                    {EQUIPPMENT_SLOTS::SOLDIER_RACES.get()[deck][i], EQUIPPMENT_SLOTS::SOLDIER_CLASSES.get()[deck][i]});
    for (EquippmentSlotGUI* card : ScrollViewSlots) {
        card->SetActiveDisplay(
            std::ranges::none_of(equipped_, [&](const auto& kind) { return kind.isSameUnit(card->Kind); }));
        // Moving each card to the front in turn leaves them in reverse order of ScrollViewSlots,
        // whatever SetSlot had exchanged before.
        card->object().setFirstSibling();
    }
    RefreshCardScrollview();
    OnUpdateEquippentSlots();
}

// With the skin that the unit wears.
void CardTabGUIController::showInPlace(int place, const CharacterSoldierKind& kind) {
    const auto i = static_cast<std::size_t>(place);
    equipped_[i] = PlayerData::Instance->GetDataSoldierWithSkinAndTalents(kind.SoldierRace, kind.SoldierClass);
    EquippmentSlots[i]->AssignData(equipped_[i]);
}

// Copies equipped_ into the settings of the selected deck and saves it. It has to follow each
// change of equipped_, or the change is lost at the next RefreshCardGUIFollowDeck.
void CardTabGUIController::OnUpdateEquippentSlots() {
    const auto deck = static_cast<std::size_t>(SelectedDeckIndex);
    for (std::size_t i = 0; i < kDeckSlots; ++i) {
        EQUIPPMENT_SLOTS::SOLDIER_RACES.get()[deck][i] = equipped_[i].SoldierRace;
        EQUIPPMENT_SLOTS::SOLDIER_CLASSES.get()[deck][i] = equipped_[i].SoldierClass;
    }
    UpdateAvarageText();
    PlayerData::Instance->SavePlayerDeckData(SelectedDeckIndex);
}

void CardTabGUIController::UpdateAvarageText() {
    int sum = 0;
    for (const EquippmentSlotGUI* card : EquippmentSlots) sum += card->CostNumber;
    // The sum becomes a float before the division, which keeps the fraction: 17 over five slots is
    // 3.4.
    AverageTxt->setText(text(static_cast<float>(sum) / kDeckSlots));
}

// Compares addresses, so the argument has to be one of the deck's own cards. The answer holds
// until the next SwapSlot, which reorders the array.
int CardTabGUIController::placeOf(const EquippmentSlotGUI& deckCard) const {
    return VornUtil::ArrayExistObject(EquippmentSlots, [&](auto* card) { return card == &deckCard; });
}

void CardTabGUIController::SetSlot(int place, EquippmentSlotGUI& card, Vec3 fromPlace) {
    EquippmentSlotGUI& seat = *EquippmentSlots[static_cast<std::size_t>(place)];
    // The leaving unit and the place of its picture are read before showInPlace gives the seat its
    // new unit.
    EquippmentSlotGUI* leaving = collectionCard(seat.Kind);
    const Vec3 seatPlace = seat.AvatarImg->object().position();
    showInPlace(place, card.Kind);
    card.SetActiveDisplay(false);
    seat.PlayEquipFromScrollViewAnim(fromPlace);
    if (leaving) {
        // The two collection cards exchange their positions in the list, so the returning card
        // appears where the chosen one stood and the others keep their order.
        const int place1 = card.object().siblingIndex(), place2 = leaving->object().siblingIndex();
        card.object().setSiblingIndex(place2);
        leaving->object().setSiblingIndex(place1);
        // Set by hand so that the flight from the seat starts with the card already at its new
        // place.
        leaving->object().setLocalPosition(card.object().localPosition());
        leaving->SetActiveDisplay(true);
        leaving->PlayEquipFromScrollViewAnim(seatPlace);
    }
    RefreshCardScrollview();
    OnUpdateEquippentSlots();
}

void CardTabGUIController::SwapSlot(int place1, int place2) {
    const auto a = static_cast<std::size_t>(place1), b = static_cast<std::size_t>(place2);
    // A card still on its way can't be swapped again, so the row settles before the next exchange.
    if (tween::isTweening(EquippmentSlots[a]->object()) || tween::isTweening(EquippmentSlots[b]->object())) return;
    // Both arrays are exchanged together, because index i has to mean the same seat in each;
    // places_ stays fixed and gives the cards their new goals.
    std::swap(equipped_[a], equipped_[b]);
    std::swap(EquippmentSlots[a], EquippmentSlots[b]);
    EquippmentSlots[a]->PlaySwapAnimation(places_[a]);
    EquippmentSlots[b]->PlaySwapAnimation(places_[b]);
    // Each swap is saved at once, even while the finger still holds the card.
    OnUpdateEquippentSlots();
}
