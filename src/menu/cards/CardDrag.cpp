/*
 * Carries out a card drag from the first touch to the drop. begin takes hold of a card, move looks
 * for what lies under the finger, and drop or end lets go; events of other fingers are ignored
 * through isHeldBy. Deck cards swap seats during move, while an exchange with the collection waits
 * for drop. The changes to the deck itself are made by the tab's SwapSlot and SetSlot.
 */
#include "menu/cards/CardDrag.h"

#include "engine/scene/ComponentTable.h"
#include "engine/scene/Rectangle.h"
#include "menu/cards/CardTabGUIController.h"

using namespace engine;

namespace {
constexpr float kLeftBehind = 0.25f;  // alpha of a collection card without its picture
// How much of a deck card's width and height a finger has to hit.
constexpr float kDropPart = 2.0f / 3, kSwapPart = 1;

bool isNear(const EquippmentSlotGUI& card, Vec2 finger, float part) {
    // Half of the part counts to each side of the card's position: a card of 90 by 120 with part
    // 2/3 is hit within 30 and 40.
    const Vec2 way = finger - card.object().position().xy(), reach = card.object().rectangle()->size() * (part / 2);
    return std::abs(way.x) <= reach.x && std::abs(way.y) <= reach.y;
}
ILesson* currentLesson() { return menuScreen().lesson(); }
}  // namespace

void CardDrag::begin(EquippmentSlotGUI& card, const PointerEvent& event) {
    ILesson* lesson = currentLesson();
    // One drag at a time and none during a change of decks. In a lesson only step 3 allows a drag,
    // and only of a collection card.
    if (card_ || tab_.IsChangingDeck() || (lesson && !(lesson->IsInStep(3) && card.IsOnScrollView))) return;
    card_ = card;
    finger_ = event.finger;
    card.LiftAvatar(menuScreen().dragLayer());
    card.SetHightLight(false);
    if (card.IsOnScrollView) {
        card.FadeSlot(kLeftBehind);
        card.SetNewLabel(false);
    }
    if (lesson) lesson->HideTutorial();
    tab_.DragCardInfoTxt->setText(std::string(card.SoldierName));
    placeName();
}

void CardDrag::move(const PointerEvent& event) {
    if (!isHeldBy(event)) return;
    card_->AvatarImg->object().setPosition(Vec3(event.position));
    placeName();
    // A collection card only marks its target here; the deck changes on drop.
    if (card_->IsOnScrollView) return highlight(deckCardUnder(event.position, kDropPart));
    // The finger often stays over the neighbour after a swap. SwapSlot refuses while either card
    // is still moving, which keeps the two from trading places on each event.
    if (EquippmentSlotGUI* neighbour = deckCardUnder(event.position, kSwapPart))
        tab_.SwapSlot(tab_.placeOf(*card_.get()), tab_.placeOf(*neighbour));
    highlight(collectionCardUnder(event.position));
}

EquippmentSlotGUI* CardDrag::deckCardUnder(Vec2 finger, float part) const {
    for (EquippmentSlotGUI* card : tab_.EquippmentSlots)
        if (!(card_ == card) && isNear(*card, finger, part)) return card;
    return nullptr;
}

EquippmentSlotGUI* CardDrag::collectionCardUnder(Vec2 finger) const {
    // The list scrolls on behind the deck row, so a finger at or below the row's upper edge means
    // the deck, even if a collection card lies there.
    if (finger.y <= tab_.BottomEquipmentCardPnl->worldBounds().max.y ||
        !tab_.EquippedScrollview->object().rectangle()->contains(finger))
        return nullptr;
    for (EquippmentSlotGUI* card : tab_.ScrollViewSlots)
        if (card->object().isActive() && card->object().rectangle()->contains(finger))
            return isAboveDeckRow(*card) ? card : nullptr;
    return nullptr;
}

bool CardDrag::isAboveDeckRow(const EquippmentSlotGUI& card) const {
    return card.object().position().y > tab_.BottomEquipmentCardPnl->worldBounds().max.y;
}

void CardDrag::highlight(EquippmentSlotGUI* target) {
    // Moves arrive constantly; without this check each one would set the same highlight again.
    if (target_ == target) return;
    if (target_) target_->SetHightLight(false, true);
    if (target) target->SetHightLight(true, true);
    target_ = target;
}

void CardDrag::drop(EquippmentSlotGUI& target, const PointerEvent& event) {
    // A drop counts only between deck and collection, and only while the card is held: after end()
    // it would be ignored.
    if (!isHeldBy(event) || card_->IsOnScrollView == target.IsOnScrollView) return;
    // The card stays held in a lesson, so a following end() still brings its picture back.
    if (currentLesson()) return tab_.TutEquipCard();
    if (target.IsOnScrollView && !isAboveDeckRow(target)) return;
    // Whichever of the two was dragged, the collection card enters and the deck card gives the
    // seat.
    EquippmentSlotGUI &entering = card_->IsOnScrollView ? *card_.get() : target,
                      &seat = card_->IsOnScrollView ? target : *card_.get();
    const Vec3 place = card_->AvatarImg->object().position();
    // Letting go first clears the highlight and the hold, so the end event of the same finger
    // finds nothing to do.
    release();
    tab_.SetSlot(tab_.placeOf(seat), entering, place);
}

void CardDrag::end(const PointerEvent& event) {
    if (!isHeldBy(event)) return;
    // Fetched before release(), which empties card_.
    EquippmentSlotGUI& card = *card_.get();
    release();
    card.ReturnAvatar();
    if (ILesson* lesson = currentLesson()) lesson->DisplayTutorial();
}

void CardDrag::cancel() {
    if (!card_) return;
    EquippmentSlotGUI& card = *card_.get();
    release();
    card.PutAvatarHome();
}

// Needs a held card, so callers check first. It leaves the picture where it is: end, cancel and
// drop each deal with that in their own way.
void CardDrag::release() {
    highlight(nullptr);
    if (card_->IsOnScrollView) card_->FadeSlot(1);
    tab_.DragCardInfoTxt->setText("");
    card_.reset();
}

void CardDrag::placeName() {
    const Rect picture = card_->AvatarImg->object().rectangle()->worldBounds();
    SceneObject& name = tab_.DragCardInfoTxt->object();
    // Half the name's height above the picture's upper edge: with the edge at 300 and a height of
    // 40, the name is placed at 320.
    name.setPosition({picture.center().x, picture.max.y + name.rectangle()->size().y / 2, 0});
}

// ---- what the cards hear ----

void DragHandeler::OnBeginDrag(const PointerEvent& event) {
    if (CardTabGUIController* tab = CardTabGUIController::Instance) tab->Drag.begin(*EquippmentSlot, event);
}
void DragHandeler::OnDrag(const PointerEvent& event) {
    if (CardTabGUIController* tab = CardTabGUIController::Instance) tab->Drag.move(event);
}
void DragHandeler::OnEndDrag(const PointerEvent& event) {
    if (CardTabGUIController* tab = CardTabGUIController::Instance) tab->Drag.end(event);
}
// Without a cards tab there is nothing to drop into, and the event is ignored.
void DroppedSlot::OnDrop(const PointerEvent& event) {
    if (CardTabGUIController* tab = CardTabGUIController::Instance) tab->Drag.drop(*EquipmentSlot, event);
}

COMPONENT(DragHandeler) { NEEDS(EquippmentSlot); }
COMPONENT(DroppedSlot) { NEEDS(EquipmentSlot); }
