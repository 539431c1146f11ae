#pragma once
#include "battle/protocol/BattleTypes.h"

class IServerBattleObject;

// A timed change of one unit's figures.
struct BuffEffect {
    BUFF_EFFECT_TYPE Buff_Type = BUFF_EFFECT_TYPE::NONE;
    float Duration = 0;      // seconds left
    float TimeToUpdate = 0;  // seconds between two health ticks
    int AttackBonus = 0;
    float AttackSpeedBonus = 0, SpeedBonus = 0;
    float AttackBonusPercent = 0, AttackSpeedBonusPercent = 0, SpeedBonusPercent = 0;
    int HealthOvertime = 0;
    float time = 2147483648.0f;  // so the first update ticks at once

    void UpdateBuffEffect(float updateTime, IServerBattleObject& battleObject);
    bool IsCompleteBuff() const { return Duration <= 0; }
};
