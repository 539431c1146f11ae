#pragma once
#include "engine/base/Vec.h"

// A hit that was on its way while its victim went up a level still counts in the old level's hit points.
inline int ofMaximum(int maxHp, int carriedHp, int carriedMaxHp) {
    if (carriedMaxHp <= 0 || carriedMaxHp == maxHp) return carriedHp;
    return engine::roundToInt(static_cast<float>(carriedHp) * static_cast<float>(maxHp) /
                              static_cast<float>(carriedMaxHp));
}
