#pragma once
// The energy that entering a battle costs: one point comes back each time a period is over. The profile's next save
// takes it along.
#include "menu/shell/MenuTopPanelController.h"

class StaminaBattleController : public VornGameObject {
public:
    void StartStaminaBattleControllerUpdate(MenuTopPanelController& display);
    bool CheckEnoughStaminaForBattle() const;

private:
    engine::Routine refill(MenuTopPanelController& display);
    engine::RoutineHandle refilling_;
};
