#include "battle/session/DeployLimitLine.h"

#include <algorithm>
#include <cmath>

#include "battle/model/FieldGeometry.h"

void DeployLimitLine::chooseTarget(const Side& home, const Side& enemy) {
    const FieldGeometry& field = FieldGeometry::get();
    _IsInvasion = false;
    const float base = home.WallStands ? field.MinLimitPos : field.PillardLimitPos;
    DesLimitPos = base;
    if (!home.Front && !enemy.Front) return;

    if (home.Front && *home.Front > base) {
        DesLimitPos = *home.Front;
        _IsInvasion = true;
    } else if (enemy.Front && *enemy.Front < base) {
        DesLimitPos = home.Front ? std::max(*home.Front, *enemy.Front) : *enemy.Front;
        _IsInvasion = true;
    }

    const float nearest = home.WallStands ? field.DefendLimitPos : field.DefendCastleLimitPos;
    if (DesLimitPos < nearest) {
        DesLimitPos = nearest;
        _IsInvasion = false;
    }
    if (!enemy.WallStands && !enemy.CastleStands) return;
    const float farthest = enemy.WallStands ? field.MaxLimitPos : field.MaxCastleLimitPos;
    if (DesLimitPos > farthest) {
        DesLimitPos = farthest;
        _IsInvasion = false;
    }
}

void DeployLimitLine::update(const Side& home, const Side& enemy, float updateTime) {
    constexpr float kSnap = 0.6f;  // an advancing army takes the last bit of ground at once
    chooseTarget(home, enemy);
    const float way = DesLimitPos - LimitPos, step = FieldReturnBackSpeed * updateTime;
    if (std::abs(way) <= step || (_IsInvasion && std::abs(way) <= kSnap))
        LimitPos = DesLimitPos;
    else
        LimitPos += std::copysign(step, way);
}
