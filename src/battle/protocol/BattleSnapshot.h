#pragma once
// A compact picture of the whole host model for a device that has lost track: positions and times in hundredths.
#include <algorithm>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Fields.h"

struct SoldierJSONData {
    std::uint8_t SoldierID = 0, State = 0;
    std::int16_t CurrentHP = 0, PositionX = 0, PositionY = 0, PositionZ = 0;
    std::int16_t DirectionX = 0, DirectionY = 0, DirectionZ = 0;  // stay 0
    std::int16_t FrameToAttack = 0;
    std::string EnemyTargetClientID;  // empty without a target
    std::int8_t EnemyTargetPillarID = -1, EnemyTargetTeamID = -1, EnemyTargetSoldierID = -1;
    FIELDS(SoldierID, State, CurrentHP, PositionX, PositionY, PositionZ, DirectionX, DirectionY, DirectionZ,
           FrameToAttack, EnemyTargetClientID, EnemyTargetPillarID, EnemyTargetTeamID, EnemyTargetSoldierID)
};

// The dead leave their place in a list empty.
struct TeamJSONData {
    std::uint8_t TeamID = 0, State = 0;
    std::int16_t DeployingTime = 0;  // stays 0
    std::int16_t PositionX = 0, PositionY = 0, PositionZ = 0;
    std::vector<std::optional<SoldierJSONData>> soldiers;
    FIELDS(TeamID, State, DeployingTime, PositionX, PositionY, PositionZ, soldiers)
};

struct PillarJSONData {
    std::uint8_t PillarID = 0, State = 0;
    std::int16_t CurrentHp = 0, AttackLimitTime = 0, AttackTime = 0;
    std::string EnemyTargetClientID;
    std::int8_t EnemyTargetTeamID = -1, EnemyTargetSoldierID = -1;
    FIELDS(PillarID, State, CurrentHp, AttackLimitTime, AttackTime, EnemyTargetClientID, EnemyTargetTeamID,
           EnemyTargetSoldierID)
};

struct StaminaJSONData {
    std::uint8_t CurrentStamina = 0, MaxStamina = 0;
    std::int16_t StaminaPerTotalTime = 0;  // in ten-thousandths
    std::int16_t TotalTimeUpdate = 0;      // whole seconds
    std::int16_t EnergyPerTime = 0;        // stays 0
    FIELDS(CurrentStamina, MaxStamina, StaminaPerTotalTime, TotalTimeUpdate, EnergyPerTime)
};

struct KingdomJSONData {
    std::string ClientID;
    std::uint8_t KingdomID = 0;
    float CurrentTime = 0;  // stays 0
    StaminaJSONData stamina;
    std::vector<std::optional<TeamJSONData>> TeamSoldiers;
    std::vector<PillarJSONData> Pillars;
    FIELDS(ClientID, KingdomID, CurrentTime, stamina, TeamSoldiers, Pillars)
};

struct KingdomManagerJSONData {
    std::vector<KingdomJSONData> Kingdoms;
    FIELDS(Kingdoms)
};

// Cuts toward zero; what lies beyond the field's width becomes its last value.
template <class Field>
Field snapshotField(float value) {
    using Limits = std::numeric_limits<Field>;
    return static_cast<Field>(std::clamp(value, static_cast<float>(Limits::min()), static_cast<float>(Limits::max())));
}
