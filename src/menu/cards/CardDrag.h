#pragma once
// A finger carries the picture of a card. Over the deck row a deck card trades places with those it passes; everything
// else happens when the card is dropped. There is one drag at a time: other fingers take no card.
#include "engine/controls/Input.h"
#include "menu/cards/EquippmentSlotGUI.h"

class CardTabGUIController;

class CardDrag {
public:
    explicit CardDrag(CardTabGUIController& tab) : tab_(tab) {}

    EquippmentSlotGUI* card() const { return card_.get(); }  // null when nothing is dragged

    void begin(EquippmentSlotGUI& card, const engine::PointerEvent& event);
    void move(const engine::PointerEvent& event);
    void drop(EquippmentSlotGUI& target, const engine::PointerEvent& event);
    void end(const engine::PointerEvent& event);
    void cancel();  // the picture is home at once, whatever the finger does

private:
    bool isHeldBy(const engine::PointerEvent& event) const { return card_ && finger_ == event.finger; }
    EquippmentSlotGUI* deckCardUnder(engine::Vec2 finger, float part) const;  // of its width and height
    EquippmentSlotGUI* collectionCardUnder(engine::Vec2 finger) const;
    bool isAboveDeckRow(const EquippmentSlotGUI& card) const;  // the list goes on behind it
    void highlight(EquippmentSlotGUI* target);
    void release();
    void placeName();

    CardTabGUIController& tab_;
    engine::Ref<EquippmentSlotGUI> card_, target_;
    int finger_ = 0;
};

// On the picture of a card.
class DragHandeler : public VornGameObject, public engine::DragHandler {
public:
    void OnBeginDrag(const engine::PointerEvent& event) override;
    void OnDrag(const engine::PointerEvent& event) override;
    void OnEndDrag(const engine::PointerEvent& event) override;

    EquippmentSlotGUI* EquippmentSlot = nullptr;
};

// On the card.
class DroppedSlot : public VornGameObject, public engine::DropHandler {
public:
    void OnDrop(const engine::PointerEvent& event) override;

    EquippmentSlotGUI* EquipmentSlot = nullptr;
};
