#pragma once
// What a battle costs this device's player and what it brings him: entry energy and boosters, trophies, experience and
// currencies, use of units, achievements, and its place in the history.
//
// Hears every command before the views do, and pays the same without them. The root of a battle adds it to itself.
#include <array>
#include <unordered_map>

#include "battle/result/StatisticsController.h"
#include "battle/session/BattleInterfaces.h"
#include "services/VornGameObject.h"

class BattleSide;

// What the end screen shows.
struct BattleBonus {
    int Trophy = 0, TrophyExtra = 0;  // the second: through a tome
    int Money = 0, TalentStone = 0, FourLeaf = 0;
};

class BattleResult : public VornGameObject, public IBattleResult {
public:
    static inline engine::Singleton<BattleResult> Instance;  // of the present battle

    void created() override;
    void update(float updateTime) override;
    void OnExecuteCommands(const Command& command) override;
    void BreakOff(BATTLE_BREAK how) override;

    BattleBonus Bonus;  // once a castle has fallen
    StatisticsController Statistics;

private:
    void begin();
    void count(const Command& command);
    void countDeployment(const BattleSide& side, int team, const CharacterSoldierKind& kind);
    void end(bool isWin, const BattleSide& home, const BattleSide& enemy);
    engine::Routine save();
    CharacterSoldierKind kindOf(const BattleSide& side, int team) const;  // empty for archers

    std::array<std::unordered_map<int, CharacterSoldierKind>, 2> teams_;  // of home and enemy, by id
    bool hasBegun_ = false, isOver_ = false;
};
