#pragma once
// The rows of UnitClasses.def.
#include <string_view>

#include "names/Enumerations.h"

enum class ATTACK_RULE { RANDOM, FIRST, SECOND, FLYER_FIRST, RUN_FIRST, RUN_SECOND, OWN };

// What a class shoots or throws; none has no name.
struct UnitShot {
    std::string_view Name;
    bool IsSided = false;
    float Near = 0, Far = 0;                    // world units
    float NearTime = 0, Time = 0, FarTime = 0;  // seconds
    bool IsFarArc = false;
};

struct UnitClass {
    SOLDIER_CLASS Class = SOLDIER_CLASS::NONE;
    SOLDIER_RACE Race = SOLDIER_RACE::NONE;
    std::string_view StatsTable;
    int SummaryRow = 0;
    std::string_view DesignName, TalentWord, NameTxtID, DescriptionTxtID, Prefab;
    float BoundRange = 0, AttackFrames = 0, AttackDealDamageFrameIndex = 0,
          RaiseFrameTimes = 0;  // world units, seconds

    std::string_view SkeletonFolder, SkeletonFile, CardSprite, Sound, Rig, Drawing;
    float GlowScaleX = 0, GlowScaleY = 0, GlowOffsetY = 0;
    float FeetSpeed = 0, BarY = 0, Bulk = 0;
    std::string_view Death;
    ATTACK_RULE Attack = ATTACK_RULE::RANDOM;

    UnitShot Shot;

    bool isCard() const { return !CardSprite.empty(); }
    bool isMinion() const { return RaiseFrameTimes > 0 || Class == SOLDIER_CLASS::BOMB_SHIP_MINION; }
};

// The row of a class; an empty one for NONE, for the classes without a unit and for numbers that are no class.
const UnitClass& unitClass(SOLDIER_CLASS soldierClass);

struct SoldierRaceHelperClass {
    static SOLDIER_RACE DetermindRace(SOLDIER_CLASS soldierClass) { return unitClass(soldierClass).Race; }
};

// The row of each class in the summary table of its race.
struct SUMMARY_ORDER {
#define UNIT(class, race, table, row, ...) static constexpr int class = row;
#include "names/UnitClasses.def"
};

// Classes that fight from afar; every other one is melee, whatever its weapon looks like.
bool isRangerClass(SOLDIER_CLASS soldierClass);
inline bool isMeleeClass(SOLDIER_CLASS soldierClass) { return !isRangerClass(soldierClass); }
