// The place around the numbers of the decks: a touch takes the nearest.
#include <algorithm>
#include <array>

#include "engine/controls/Input.h"
#include "engine/scene/ComponentTable.h"
#include "menu/cards/CardTabGUIController.h"
#include "services/AudioController.h"

using namespace engine;

class DeckTouchAreaController : public VornGameObject, public PointerDownHandler {
public:
    void OnPointerDown(const PointerEvent& event) override {
        auto way = [&](const SceneObject* button) { return distance(button->position().xy(), event.position); };
        // However far away the touch is, some button is taken; of two equally near, the first
        // wins.
        const auto nearest = std::ranges::min_element(DeckCardBtns, {}, way);
        AudioController::get().PlayButtonSound();
        // The index in DeckCardBtns is passed on as the deck, so the buttons must be listed in the
        // order of the decks.
        CardTabGUIController::Instance->OnDeckPressed(static_cast<int>(nearest - DeckCardBtns.begin()));
    }

    std::array<SceneObject*, kDecks> DeckCardBtns{};
};

COMPONENT(DeckTouchAreaController) { NEEDS(DeckCardBtns); }
