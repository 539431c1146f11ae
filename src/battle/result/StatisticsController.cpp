/*
 * Turns the cards of both decks into entries once, then adds each report of a battle to the entry
 * of its side and kind. The four counting methods share one lookup, which answers with a spare
 * entry when a kind has none, so they need no check of their own. Initialize has to come before
 * the first report, or the report lands in that spare entry. The end data is stored beside the
 * tallies and leaves them alone.
 */
#include "battle/result/StatisticsController.h"

#include "design/DesignHelper.h"

// Entries keep the order of the cards. The cost depends on the chosen talent branches, so each
// kind must carry at least three indices.
static std::vector<UnitStatisticsInformation> unitsOf(std::span<const CharacterSoldierKind> kinds) {
    std::vector<UnitStatisticsInformation> units;
    for (const CharacterSoldierKind& kind : kinds) {
        const auto& branches = kind.TalentBranchSelectedIndices;
        units.emplace_back().Kind = kind;
        units.back().Cost = DesignHelper::GetDesignSoldierData(kind.SoldierRace, kind.SoldierClass, 1, branches[0],
                                                               branches[1], branches[2])
                                .Cost;
    }
    return units;
}

void StatisticsController::Initialize(std::span<const CharacterSoldierKind> player,
                                      std::span<const CharacterSoldierKind> enemy) {
    // Both lists are replaced whole, so a second call drops the unit counts gathered before.
    information_.PlayerUnitStatistics = unitsOf(player);
    information_.EnemyUnitStatistics = unitsOf(enemy);
}

// A linear search that returns a reference into the side's list. Callers add to it at once and
// must not keep it, since Initialize replaces the lists.
UnitStatisticsInformation& StatisticsController::find(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer) {
    if (race == SOLDIER_RACE::NONE) return uncounted_;  // the archers on the wall, not an empty card
    for (auto& unit : isPlayer ? information_.PlayerUnitStatistics : information_.EnemyUnitStatistics)
        if (unit.Kind.SoldierRace == race && unit.Kind.SoldierClass == soldierClass) return unit;
    return uncounted_;
}

void StatisticsController::StatisticDeploy(int count, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer) {
    find(race, soldierClass, isPlayer).DeployedNumber += count;
}

void StatisticsController::StatisticKill(int count, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, bool isPlayer) {
    find(race, soldierClass, isPlayer).KillEnemyNumber += count;
}

void StatisticsController::StatisticDmgBuilding(int damage, SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                                bool isPlayer) {
    find(race, soldierClass, isPlayer).DMGBuilding += static_cast<float>(damage);
}

void StatisticsController::StatisticTotalEnergy(float energy, SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                                bool isPlayer) {
    find(race, soldierClass, isPlayer).TotalEnergy += energy;
}

void StatisticsController::SetEndBattleData(const std::string& playerName, const std::string& enemyName,
                                            int playerScore, int enemyScore, float duration) {
    information_.PlayerName = playerName;
    information_.EnemyName = enemyName;
    information_.PlayerScore = playerScore;
    information_.EnemyScore = enemyScore;
    information_.BattleDuration = duration;
}
