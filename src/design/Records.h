#pragma once
// What the design queries answer: one unit, one building or one kingdom at a level. Plain values, copied on assignment.
#include <cstdint>
#include <string>
#include <string_view>

#include "design/TalentExecuteController.h"
#include "names/Enumerations.h"

// A few movement types, always in the order GROUND, AIR, TOWER.
class SoldierTypes {
public:
    constexpr SoldierTypes() = default;
    constexpr SoldierTypes(std::initializer_list<SOLDIER_TYPE> types) {
        for (SOLDIER_TYPE t : types) add(t);
    }
    constexpr void add(SOLDIER_TYPE type) { bits_ |= bit(type); }
    constexpr bool contains(SOLDIER_TYPE type) const { return bits_ & bit(type); }
    constexpr bool empty() const { return bits_ == 0; }
    constexpr bool operator==(const SoldierTypes&) const = default;

private:
    static constexpr std::uint8_t bit(SOLDIER_TYPE type) {
        return static_cast<std::uint8_t>(1 << static_cast<int>(type));
    }
    std::uint8_t bits_ = 0;
};

// Distances are world units, speeds world units a second, times seconds, buffs percent.
struct Ser_Soldier {
    std::string ClientID;  // this and the next three: filled by whoever builds the army
    int KingdomID = 0, TeamID = 0, SoldierID = 0;
    std::string_view SoldierNameTxtID, SoldierDescriptionTxtID;  // keys of the display texts
    int Level = 0;
    SOLDIER_TYPE SoldierType = SOLDIER_TYPE::GROUND;
    int StarLevel = 0;
    int Hp = 0, MinDamage = 0, MaxDamage = 0;
    float Attack_Speed = 0;  // between two attacks
    int Area_Damage = 0;
    float Speed = 0, Range = 0, RangeFind = 0, RangeBack = 0;
    float Deploy_Time = 0;
    int Size = 0;  // units in a team
    SoldierTypes Target_Types;
    int Cost = 0;
    float Cooldown = 0;  // between summons
    float Duration = 0, Attack_Buff = 0, Attack_Speed_Buff = 0, Speed_Buff = 0, StunTime = 0;
    float RangeBomb = 0;
    int NumberShoots = 0, NumberTargets = 0, SubSize = 0;
    float ChainCooldown = 0;
    float Mass = 0, PhysicsBodySizeRadius = 0, Area_Attack_Radius = 0;
    std::string pathToLoadBluePrefab, pathToLoadRedPrefab;
    float PositionX = 0, PositionY = 0, PositionZ = 0;  // offset in its team
    float BoundOffsetX = 0, BoundOffsetY = 0, BoundRange = 0;
    float AttackFrames = 0, AttackDealDamageFrameIndex = 0, RaiseFrameTimes = 0;
    SOLDIER_RACE Race = SOLDIER_RACE::NONE;
    SOLDIER_CLASS JobClass = SOLDIER_CLASS::NONE;
    int State = 0;
    TalentExecuteController TalentExecution;
};

struct Ser_Pillar {
    std::string ClientID;
    int KingdomID = 0, PillarID = 0, State = 0;
    float PositionX = 0, PositionY = 0, PositionZ = 0;
    float BoundOffsetX = 0, BoundOffsetY = 0, BoundRange = 0, BoundBoxSizeX = 0, BoundBoxSizeY = 0;
    float AttackTime = 0, AttackDealDamageTime = 0;  // of the castle's cannon
    std::string_view pathToLoadBluePrefab, pathToLoadRedPrefab;
    bool IsMainPillar = false;
    int MaxHp = 0, AttackPower = 0;
    float Range = 0, AOE = 0, AttackSpeed = 0, ExplosionImpulse = 0, ExplosionImpulseOnAir = 0;
    int MaxTargets = 0, Level = 0;
    int TowerHP = 0, TowerDame = 0, MainBaseHP = 0, MainBaseDame = 0;
};

struct Ser_OverallParameters {
    int Level = 0;
    float BattleTime = 0;
    float StaminaRegenerate = 0, StaminaOneRound = 0;  // seconds of one period, and what it brings
    int MaxStamina = 0;
    float RangeTower = 0;
    float TimeToNextUpgrade = 0;
    int CostToNextUpgrade = 0;
    float RangeFindTroopBack = 0;
};
