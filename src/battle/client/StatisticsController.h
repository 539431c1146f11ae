#pragma once
// Counts what each unit kind of the two decks does in a battle. Titans and summoned units have no entry.
#include "battle/core/BattleSide.h"
#include "design/SavedBattle.h"

class StatisticsController {
public:
    void Initialize(const BattleSide& home, const BattleSide& enemy);

    void StatisticDeploy(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);
    void StatisticKill(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);
    void StatisticDmgBuilding(int damage, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);
    void SetEndBattleData(const BattleSide& home, const BattleSide& enemy, float duration);

    StatisticsInformation Information;

private:
    // The first of that kind, or one that nobody reads.
    UnitStatisticsInformation& find(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);
    UnitStatisticsInformation uncounted_;
};
