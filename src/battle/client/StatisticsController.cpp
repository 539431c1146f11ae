/*
 * Keeps a tally for each unit kind of both sides in Information. Initialize has to come first,
 * since it makes the entries that the Statistic calls find and add to; SetEndBattleData then fills
 * in names, scores and duration. An event whose kind has no entry lands in uncounted_ and does not
 * reach the results.
 */
#include "battle/client/StatisticsController.h"

#include "design/DesignHelper.h"

static std::vector<UnitStatisticsInformation> unitsOf(const BattleSide& side) {
    std::vector<UnitStatisticsInformation> units;
    for (const CharacterSoldierKind& kind : side.Deck) {
        units.emplace_back().Kind = kind;
        units.back().Cost = side.design(kind.SoldierRace, kind.SoldierClass, 1).Cost;
    }
    // Bowmen get an entry beside the deck on both sides, and no cost is set for it here.
    units.emplace_back().Kind = {SOLDIER_RACE::HUMAN, SOLDIER_CLASS::BOW_MAN};
    return units;
}

void StatisticsController::Initialize(const BattleSide& home, const BattleSide& enemy) {
    Information.PlayerUnitStatistics = unitsOf(home);
    Information.EnemyUnitStatistics = unitsOf(enemy);
}

UnitStatisticsInformation& StatisticsController::find(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer) {
    // If a deck held the same kind twice, the first entry would take all the counts and the second
    // would stay as it was made.
    for (auto& unit : isPlayer ? Information.PlayerUnitStatistics : Information.EnemyUnitStatistics)
        if (unit.Kind.SoldierRace == race && unit.Kind.SoldierClass == soldierClass) return unit;
    return uncounted_;
}

void StatisticsController::StatisticDeploy(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer) {
    UnitStatisticsInformation& unit = find(race, soldierClass, isPlayer);
    ++unit.DeployedNumber;
    // Uses the cost stored by Initialize: three deployments at a cost of 4 add up to 12.
    unit.TotalEnergy += static_cast<float>(unit.Cost);
}

void StatisticsController::StatisticKill(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer) {
    ++find(race, soldierClass, isPlayer).KillEnemyNumber;
}

void StatisticsController::StatisticDmgBuilding(int damage, SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                                bool isPlayer) {
    find(race, soldierClass, isPlayer).DMGBuilding += static_cast<float>(damage);
}

void StatisticsController::SetEndBattleData(const BattleSide& home, const BattleSide& enemy, float duration) {
    Information.PlayerName = home.Name;
    Information.EnemyName = enemy.Name;
    Information.PlayerScore = home.Scores;
    Information.EnemyScore = enemy.Scores;
    Information.BattleDuration = duration;
}
