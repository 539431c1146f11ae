// Which kinds a player level unlocks, and what else it brings.
#include "design/DesignHelper.h"
#include "design/tables/Parameters.h"
#include "engine/base/Text.h"
#include "names/UnitClass.h"

namespace DesignHelper {

namespace {

// Kinds in the order of the table; an empty slot names none.
struct Pool {
    std::vector<CharacterSoldierKind> kinds;
    // An empty or unknown name is dropped silently. Duplicates stay.
    void add(std::string_view name) {
        CharacterSoldierKind kind = ConvertDesignNameToClassName(name);
        if (!kind.isEmpty()) kinds.push_back(kind);
    }
    // Leaves out const_unit; callers add it where they want it.
    void add(const DesignRows::Unlock_Pool& row) {
        for (std::string_view name :
             std::initializer_list<std::string_view>{row.Pool_1, row.Pool_2, row.Pool_3, row.Pool_4})
            add(name);
    }
};

}  // namespace

// Tries the design names of the classes first, from number 1 on, then the NAMED lines of
// UnitClasses.def as further spellings. The first match wins, case is ignored, and an unknown name
// gives an empty kind.
CharacterSoldierKind ConvertDesignNameToClassName(std::string_view designName) {
    if (designName.empty()) return {};
    for (int i = 1; i < engine::enumCount<SOLDIER_CLASS>; ++i) {
        const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i));
        if (engine::equalIgnoringCase(unit.DesignName, designName)) return {unit.Race, unit.Class};
    }
#define NAMED(class, race, design, talent) \
    if (engine::equalIgnoringCase(design, designName)) return {SOLDIER_RACE::race, SOLDIER_CLASS::class};
#include "names/UnitClasses.def"
    return {};
}

std::vector<CharacterSoldierKind> GetDesignUnlockNewCharacterByLevel(int playerLevel) {
    // Levels above the table repeat the last row; level 0 asks for row -1 and throws.
    const auto& row = designTable<DesignRows::Unlock_Pool>().atMost(playerLevel - 1);
    Pool pool;
    if (playerLevel == 1) pool.add(row.const_unit);  // on higher levels it stands in the pools too
    pool.add(row);
    return pool.kinds;
}

std::vector<CharacterSoldierKind> GetDesignAllUnlockCharacterByLevel(int playerLevel) {
    Pool pool;
    for (const auto& row : designTable<DesignRows::Unlock_Pool>()) {
        // Counts down as it walks the rows: level 3 takes rows 0, 1 and 2, and level 0 none.
        if (playerLevel-- <= 0) break;
        // True at the first row, and again later only while no row has yielded a kind.
        if (pool.kinds.empty()) pool.add(row.const_unit);
        pool.add(row);
    }
    return pool.kinds;
}

CharacterSoldierKind GetDesignConstBonusCharacterByLevel(int playerLevel) {
    const auto& pools = designTable<DesignRows::Unlock_Pool>();
    // Above the table there is no bonus, while a level below 1 throws in at().
    if (playerLevel > pools.size()) return {};
    return ConvertDesignNameToClassName(pools.at(playerLevel - 1).const_unit);
}

// Searches the levels upwards and returns the first that brings the kind. A kind found nowhere
// also gives 1, so callers cannot tell it from one unlocked at level 1.
int GetDesignRequireLevelOfCharacter(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    for (int level = 1; level <= designTable<DesignRows::Unlock_Pool>().size(); ++level)
        for (const CharacterSoldierKind& kind : GetDesignUnlockNewCharacterByLevel(level))
            if (kind.SoldierRace == race && kind.SoldierClass == soldierClass) return level;
    return 1;
}

Ser_PlayerDesignData GetDesignPlayerData(int playerLevel) {
    // Uses at(), not atMost(), so a level outside the table throws std::out_of_range.
    const auto& row = designTable<DesignRows::Unlock>().at(playerLevel - 1);
    Ser_PlayerDesignData data;
    data.NextLevelExpPoint = row.exp_upgrade;
    data.BreakWallsXpPerBattle = row.exp_for_wall;
    data.BreakCastleXpPerBattle = row.exp_for_castle;
    // One parameter for all levels, unlike the figures above.
    data.TrophyBonusPerBattle = parameter(Parameter::TROPHY_RATE);
    return data;
}

}  // namespace DesignHelper
