#pragma once
// What is kept of a finished battle: its commands for the replay, its result and its statistics.
#include <span>
#include <string>
#include <vector>

#include "names/CharacterSoldierKind.h"
#include "services/SaveGame.h"

struct SavedBattleData : SaveGame {
    std::string HomeClientID, ClientID;  // this device's and the opponent's
    bool IsHost = false;
    int HomeTrophyScore = 0, ClientTroyScore = 0;
    std::vector<float> BattleDataIndex;   // the frame of each command group, ascending
    std::vector<std::string> BattleData;  // the command groups as they travel
    FIELDS_AFTER(SaveGame, HomeClientID, ClientID, IsHost, HomeTrophyScore, ClientTroyScore, BattleDataIndex,
                 BattleData)
};

struct SavedBattleResultData : SaveGame {
    std::string HomeClientID, ClientID, HomeName, ClientName;
    int HomeClientScores = 0, ClientScores = 0;
    std::string HomeClientAnnounce, ClientAnnounce;
    // Of the deck slots.
    std::vector<SOLDIER_RACE> HomeClientRaces;
    std::vector<SOLDIER_CLASS> HomeClientClasses;
    std::vector<SOLDIER_SKIN_TYPE> HomeSkinTypes;
    std::vector<SOLDIER_RACE> ClientRaces;
    std::vector<SOLDIER_CLASS> ClientClasses;
    std::vector<SOLDIER_SKIN_TYPE> ClientSkinTypes;
    FIELDS_AFTER(SaveGame, HomeClientID, ClientID, HomeName, ClientName, HomeClientScores, ClientScores,
                 HomeClientAnnounce, ClientAnnounce, HomeClientRaces, HomeClientClasses, HomeSkinTypes, ClientRaces,
                 ClientClasses, ClientSkinTypes)
};

struct UnitStatisticsInformation {
    CharacterSoldierKind Kind;
    int Cost = 0;  // at level 1 with these talents
    int DeployedNumber = 0, KillEnemyNumber = 0;
    float DMGBuilding = 0, TotalEnergy = 0;  // damage done to buildings, stamina spent
    FIELDS(Kind, Cost, DeployedNumber, KillEnemyNumber, DMGBuilding, TotalEnergy)
};

// The first of those with the most kills; null when there is none.
const UnitStatisticsInformation* bestUnit(std::span<const UnitStatisticsInformation> units);
// The first of that class, or null.
const UnitStatisticsInformation* findUnit(std::span<const UnitStatisticsInformation> units, SOLDIER_CLASS soldierClass);

// "Player" is this device's side. One entry a deck card, then the wall archers.
struct StatisticsInformation : SaveGame {
    std::string PlayerName, EnemyName;
    float BattleDuration = 0;             // seconds
    int PlayerScore = 0, EnemyScore = 0;  // buildings destroyed
    std::vector<UnitStatisticsInformation> PlayerUnitStatistics, EnemyUnitStatistics;
    FIELDS_AFTER(SaveGame, PlayerName, EnemyName, BattleDuration, PlayerScore, EnemyScore, PlayerUnitStatistics,
                 EnemyUnitStatistics)
};
