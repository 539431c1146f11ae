#pragma once
// Single figures of the design stand in one table, addressed by row.
#include "design/tables/DesignTable.h"

enum class Parameter {
    BATTLE_TIME = 0,
    STAMINA_REGENERATE = 1,
    MAX_STAMINA = 2,
    MAX_STAMINA_LV_2 = 3,
    MAX_STAMINA_LV_3 = 4,
    RANGE_FIND_TROOP_BACK = 5,
    IMPULSE = 6,
    TROPHY_RATE = 9,
    SPEED_VERY_SLOW = 10,
    SPEED_SLOW = 11,
    SPEED_NORMAL = 12,
    SPEED_FAST = 13,
    SPEED_VERY_FAST = 14,
    HP_TANK = 15,
    BEGINNING_DURATION_MIN = 18,
    BEGINNING_DURATION_MAX = 19,
    MAX_REWARD_UNIT_LV_UP = 20,
    SPEED_DEPLOY_LAND = 21,
    TIME_FOR_BEGINNING_CASE = 24,
    IMPULSE_ON_AIR = 25,
    PERCENT_FOR_READY_TEAM = 26,
    PERCENT_SMOKE_APPEAR = 27,
    PERCENT_FIRE_APPEAR = 28,
    PERCENT_FIRE_APPEAR_FOR_CASTLE = 29,
    ENERGY_REFILL_RATE_TIME = 30,
    REFILL_ENERGY_PRICE = 31,
    ENERGY_COST_PER_MATCH = 32,
};

inline int parameter(Parameter row) { return designTable<DesignRows::parameters>().at(static_cast<int>(row)).value; }
// Percents as parts of one, pixels as world units.
inline float hundredth(Parameter row) { return static_cast<float>(parameter(row)) / 100; }
