#pragma once
// What a side of a battle decides. Card drag, upgrade button, scripts, tests and the computer all take this road. False
// when the side cannot do it now; nothing has happened then.
//
// The side is this device's own one, which pays at once, or one that plays beside the host model: that is the kingdom
// in the model, which pays when the order is carried out.
#include "battle/session/GameManagerController.h"

// The place is as this device shows it, with the own side on the left. The pending id comes back with the host's
// answer.
bool deployArmy(GameManagerController& battle, const KingdomEconomy& side, SOLDIER_RACE race,
                SOLDIER_CLASS soldierClass, engine::Vec2 place, int pendingID = 0);
// On credit it rises also with too little stamina, which it then keeps.
bool upgradeKingdom(GameManagerController& battle, const KingdomEconomy& side, bool isOnCredit = false);

// The same for the player of this device.
bool deployArmy(GameManagerController& battle, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, engine::Vec2 place,
                int pendingID = 0);
bool upgradeKingdom(GameManagerController& battle);
