#pragma once
// What the player of this device decides, paid from his stamina at once. Card drag, upgrade button, scripts and tests
// all take this road. False when he cannot do it now; nothing has happened then.
#include "battle/session/GameManagerController.h"

// The place is as this device shows it, with the own side on the left. The pending id comes back with the host's
// answer.
bool deployArmy(GameManagerController& battle, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, engine::Vec2 place,
                int pendingID = 0);
bool upgradeKingdom(GameManagerController& battle);
