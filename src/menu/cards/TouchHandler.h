#pragma once
#include "engine/controls/Input.h"
#include "menu/cards/EquippmentSlotGUI.h"

// A finger on a card lights its frame, and a short tap shows all about the unit.
class TouchHandler : public VornGameObject,
                     public engine::PointerDownHandler,
                     public engine::PointerUpHandler,
                     public engine::PointerClickHandler {
public:
    void OnPointerDown(const engine::PointerEvent& event) override;
    void OnPointerUp(const engine::PointerEvent& event) override;
    void OnPointerClick(const engine::PointerEvent& event) override;

    EquippmentSlotGUI* EquippmentSlot = nullptr;

private:
    double pressedAt_ = 0;
};
