#pragma once
// What the design tables tell the computer opponent.
#include <vector>

#include "engine/base/NamedEnum.h"
#include "names/CharacterSoldierKind.h"

NAMED_ENUM(AI_SOLDIER_BATTLE_TYPE, NONE, ATTACK, HIGH_ATTACK, DEFEND, HIGH_DEFEND, SUPPORT)
NAMED_ENUM(AI_STATE, INIT, WAIT_UPGRADE, ATTACK, DEFEND, RUSH_ATTACK, RUSH_DEFEND, BEGINNING)
NAMED_ENUM(AI_POSITION_TARGET, FRONT, NEAR, BEHIND, SIDE)
NAMED_ENUM(AI_DEPLOY_PLACE, GROUP_OF_MELEE, GROUP_OF_RANGE, THE_WALL, TANKER, FARTHEST_UNIT_WHICH_ATK_TOWER, ATK_UNIT,
           ATK_MELEE_UNIT, THE_CASTLE)

// The kinds that a bot may field: all that are unlocked up to a level drawn for it.
struct AICharacterGroup {
    int BeginLevelIndex = 0, EndLevelIndex = 0;
    std::vector<CharacterSoldierKind> Characters;
};

// Where to deploy a kind while the bot attacks or defends.
struct AIDeployDesign {
    CharacterSoldierKind Kind;
    AI_STATE State = AI_STATE::DEFEND;
    AI_POSITION_TARGET PositionTarget = AI_POSITION_TARGET::SIDE;
    AI_DEPLOY_PLACE DeployPlace = AI_DEPLOY_PLACE::GROUP_OF_MELEE;
};

// How a bot decides in one situation, in percent: to attack or defend, and then to wait for an upgrade instead.
struct AISituationPercents {
    float attack, defend, upgradeAfterAttack, upgradeAfterDefend;
};

struct AIReactionLimits {  // seconds
    float leastReaction, longestReaction, leastUpgradeDelay, longestUpgradeDelay;
};
