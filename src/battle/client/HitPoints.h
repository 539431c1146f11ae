#pragma once
#include <algorithm>

#include "engine/base/Vec.h"

// A hit that was on its way while its victim went up a level still counts in the old level's hit points. What another
// device tells may be any numbers.
inline int ofMaximum(int maxHp, int carriedHp, int carriedMaxHp) {
    carriedHp = std::clamp(carriedHp, 0, std::max(carriedMaxHp > 0 ? carriedMaxHp : maxHp, 0));
    if (carriedMaxHp <= 0 || carriedMaxHp == maxHp) return carriedHp;
    return engine::roundToInt(static_cast<float>(carriedHp) * static_cast<float>(maxHp) /
                              static_cast<float>(carriedMaxHp));
}
