#pragma once
// Counts what each unit kind of the two decks does in a battle. Titans and summoned units have no entry.
#include "profile/SavedBattle.h"

class StatisticsController {
public:
    // One entry for each kind; of two cards of one kind the first counts for both.
    void Initialize(std::span<const CharacterSoldierKind> player, std::span<const CharacterSoldierKind> enemy);

    void StatisticDeploy(int count, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);
    void StatisticKill(int count, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);
    void StatisticDmgBuilding(int damage, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);
    void StatisticTotalEnergy(float energy, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);
    void SetEndBattleData(const std::string& playerName, const std::string& enemyName, int playerScore, int enemyScore,
                          float duration);

    StatisticsInformation GetFullStatisticData() const { return information_; }
    const UnitStatisticsInformation* GetPlayerBestUnitStatistic() const {
        return bestUnit(information_.PlayerUnitStatistics);
    }
    const UnitStatisticsInformation* FindPlayerUnitStatistic(SOLDIER_CLASS soldierClass) const {
        return findUnit(information_.PlayerUnitStatistics, soldierClass);
    }

private:
    // The first of that kind, or one that nobody reads.
    UnitStatisticsInformation& find(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer);

    StatisticsInformation information_;
    UnitStatisticsInformation uncounted_;
};
