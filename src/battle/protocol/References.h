#pragma once
// Who is meant in a command.
#include <string>

#include "engine/base/Fields.h"

struct TeamRef {
    std::string ClientID;
    int TeamID = -1;
    FIELDS(ClientID, TeamID)
};
struct UnitRef {
    std::string ClientID;
    int TeamID = -1, SoldierID = -1;
    FIELDS(ClientID, TeamID, SoldierID)
};
struct PillarRef {
    std::string ClientID;
    int PillarID = -1;  // 0 the castle, 1 the wall
    FIELDS(ClientID, PillarID)
};
// A unit or a building. The ids of what it is not are negative, and all of them when there is no target.
struct TargetRef {
    std::string ClientID = "-1";
    int TeamID = -1, SoldierID = -1, PillarID = -1;
    FIELDS(ClientID, TeamID, SoldierID, PillarID)
};
