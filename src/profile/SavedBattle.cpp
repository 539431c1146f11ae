#include "profile/SavedBattle.h"

#include <algorithm>

const UnitStatisticsInformation* bestUnit(std::span<const UnitStatisticsInformation> units) {
    auto best = std::max_element(units.begin(), units.end(),
                                 [](auto& a, auto& b) { return a.KillEnemyNumber < b.KillEnemyNumber; });
    return best == units.end() ? nullptr : &*best;
}

const UnitStatisticsInformation* findUnit(std::span<const UnitStatisticsInformation> units,
                                          SOLDIER_CLASS soldierClass) {
    auto unit = std::find_if(units.begin(), units.end(), [&](auto& u) { return u.Kind.SoldierClass == soldierClass; });
    return unit == units.end() ? nullptr : &*unit;
}
