#pragma once
// Makes a unit of each class that fights in its own way; the class itself is known to its file alone.
#include <memory>

#include "battle/model/ServerSoldier.h"

using NewUnit = std::unique_ptr<ServerSoldier>;

NewUnit makeBowman();
NewUnit makePriest();
NewUnit makeBalloon();
NewUnit makeHuntress();
NewUnit makeCentaurus();
NewUnit makeTreant();
NewUnit makeDruid();
NewUnit makeBeast();
NewUnit makeSpearman();
NewUnit makeShaman();
NewUnit makeAxe();
NewUnit makeHorde();
NewUnit makeWingsRider();
NewUnit makeFletcher();
NewUnit makeNecromancer();
NewUnit makeDragon();
NewUnit makeBombBat();
NewUnit makeBombShip();
NewUnit makeBombShipMinion();
