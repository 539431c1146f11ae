#pragma once
// How the clip of each unit class is staged: assets/clips.csv.
#include <string>

#include "engine/base/NamedEnum.h"
#include "names/Enumerations.h"

// Strikes again where it stands, or comes from afar each time, so that its charge is seen.
NAMED_ENUM(CLIP_REPEAT, STAYS, COMES_ANEW)
// Goes up with its strike, sits on an animal, or calls other units, which then fight.
NAMED_ENUM(CLIP_ACT, NONE, VANISHES, RIDES, SUMMONS)

struct ClipRow {
    int Units = 0, Dummies = 0;  // of a summoner: those that he calls
    CLIP_REPEAT Repeat{};
    bool IsAOEDamage = false;   // every blow hits all dummies
    float Reach = 0;            // of the weapon, in logical pixels at size 1
    float Size = 1;             // of all figures
    std::string Burst, Effect;  // in Prefabs/Pool: where the blow lands, and what stays on who was hit
    float EffectY = 0;          // above his feet
    CLIP_ACT Act{};
};

// Null for a class that has none.
const ClipRow* clipOf(SOLDIER_CLASS soldierClass);
