#pragma once
// Counts what the player does towards the 55 achievements, each with three stars. The progress lives in the profile.
//
// The game calls the Report… hooks; in the tutorial and in replays they do nothing. They save nothing themselves: the
// next save of the profile takes their changes along.
#include <span>

#include "design/Rewards.h"
#include "profile/SavedBattle.h"
#include "profile/SavedPlayerData.h"
#include "services/VornGameObject.h"

class AchievementManagerController : public VornGameObject {
public:
    static inline engine::Singleton<AchievementManagerController> Instance;
    void created() override;

    // ---- the achievements dialog ----

    const std::vector<AchievementData>& PlayerAchievements() const;
    Achievement GetAchievement(ACHIEVEMENT id) const;  // its current star, with the player's progress
    int GetTotalCanGetRewardAchievement() const;       // stars that wait to be claimed
    void ClaimBonusAchievement(ACHIEVEMENT id);        // pays the gems of the current star; saved
    void UpdateAchievement(ACHIEVEMENT id);            // then goes on to the next one; saved
    void SaveAchievements();

    // ---- what happened ----

    void ReportEnterBattle();
    // With the player's five deck kinds and what the battle's statistics say of them.
    void ReportCompleteBattle(int playerLevel, int enemyLevel, bool won, bool isOwnWallStanding,
                              std::span<const CharacterSoldierKind> deck,
                              std::span<const UnitStatisticsInformation> units);
    void ReportIncreaseGem(int change, int owned);
    void ReportSpendGem(int spent);  // a negative number
    // The victim is a unit, or one of the opponent's buildings: its castle (main) or its wall.
    void ReportUnitKillEnemy(const CharacterSoldierKind& killer, const CharacterSoldierKind& victim, bool isWall,
                             bool isMainBuilding);
    void ReportUnitAttackSuccessful(const CharacterSoldierKind& attacker, bool isWall, bool isMainBuilding, int damage,
                                    int kingdomLevel);
    void ReportRecieveNewUnit(const CharacterSoldierKind& kind);
    void ReportUnitShowSkill(const CharacterSoldierKind& kind);

    void ReportFirstWinIntoDay();  // also in the tutorial; counts once a day and then saves

    // ---- the progress itself, in every mode ----

    AchievementData GetAchievementData(ACHIEVEMENT id) const;          // empty when the profile has none
    void ReportAchievement(ACHIEVEMENT id, int number = 1);            // up to what the current star asks for
    void ReportAchievementReplace(ACHIEVEMENT id, int number);         // the last star may be claimed already
    void ReportAchievementKeepOldProcess(ACHIEVEMENT id, int number);  // without a limit
    // Those that count what the player has, or has spent in all, go on where they were at the next star.
    static bool IsKeepingProcessAchievement(ACHIEVEMENT id);
};
