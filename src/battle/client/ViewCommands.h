#pragma once
// What each command of the host does to the units, teams and buildings that it names.
#include "battle/protocol/Command.h"

class KingdomManagerClient;

// One that names what this device does not show changes nothing.
void applyToViews(KingdomManagerClient& client, const Command& command);
