#pragma once
// All that is known of every class of units: the rows of UnitClasses.def and assets/units.csv.
#include <string_view>

#include "engine/base/Fields.h"
#include "names/Enumerations.h"

enum class ATTACK_RULE { RANDOM, FIRST, SECOND, FLYER_FIRST, RUN_FIRST, RUN_SECOND, OWN };

// What a class shoots or throws; none has no name.
struct UnitShot {
    std::string_view Name;
    bool IsSided = false;
    float Near = 0, Far = 0;                    // world units to the target
    float NearTime = 0, Time = 0, FarTime = 0;  // seconds of flight below, between and beyond them
    bool IsFarArc = false;
};

// A round of a frenzy: two throws, of which the second flies slower. All 0 for a class that has none.
struct UnitFrenzy {
    float First = 0, Second = 0, End = 0;  // seconds from its beginning
    float FlightScale = 0;                 // of the second throw
};

// Numbers and rules of a class: a row of assets/units.csv. Lengths are world units, times seconds.
struct UnitFigures {
    SOLDIER_CLASS Class = SOLDIER_CLASS::NONE;
    float BoundRange = 0;  // radius of its body
    // One attack, and from its start to the blow; to rise when it is summoned.
    float AttackFrames = 0, AttackDealDamageFrameIndex = 0, RaiseFrameTimes = 0;
    bool IsRanger = false;      // fights from afar; all others are melee, whatever their weapon looks like
    bool FightsAtOnce = false;  // where it was put, without a march

    float GlowScaleX = 0, GlowScaleY = 0, GlowOffsetY = 0;  // light when its kingdom levels up
    float FeetSpeed = 0;                                    // over the ground when it runs, a second; 0: it flies
    float BarY = 0;                                         // height of its hit point bar
    float Bulk = 0;                                         // size of what is wrapped around its body, such as a rope
    UnitShot Shot;
    UnitFrenzy Frenzy;
    FIELDS(Class, BoundRange, AttackFrames, AttackDealDamageFrameIndex, RaiseFrameTimes, IsRanger, FightsAtOnce,
           GlowScaleX, GlowScaleY, GlowOffsetY, FeetSpeed, BarY, Bulk, Shot.Near, Shot.Far, Shot.NearTime, Shot.Time,
           Shot.FarTime, Shot.IsFarArc, Frenzy.First, Frenzy.Second, Frenzy.End, Frenzy.FlightScale)
};

// With what UnitClasses.def says in words.
struct UnitClass : UnitFigures {
    SOLDIER_RACE Race = SOLDIER_RACE::NONE;
    std::string_view StatsTable;
    int SummaryRow = 0;
    std::string_view DesignName, TalentWord, NameTxtID, DescriptionTxtID, Prefab;
    std::string_view SkeletonFolder, SkeletonFile, CardSprite, Sound, Rig, Drawing, Death;
    ATTACK_RULE Attack = ATTACK_RULE::RANDOM;
    std::string_view Effect;  // a template that it brings along
    bool IsEffectSided = false;
    SOLDIER_CLASS Minion = SOLDIER_CLASS::NONE;  // whom it summons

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

inline bool isRangerClass(SOLDIER_CLASS soldierClass) { return unitClass(soldierClass).IsRanger; }
inline bool isMeleeClass(SOLDIER_CLASS soldierClass) { return !isRangerClass(soldierClass); }
