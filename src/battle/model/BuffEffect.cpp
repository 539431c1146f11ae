/*
 * Each update advances the tick clock, applies at most one health change, then shortens the
 * remaining life.
 */
#include "battle/model/BuffEffect.h"

#include "battle/model/IServerBattleObject.h"

void BuffEffect::UpdateBuffEffect(float updateTime, IServerBattleObject& battleObject) {
    time += updateTime;
    if (time >= TimeToUpdate) {
        time -= TimeToUpdate;
        battleObject.StartOvertimeBuff(HealthOvertime);
    }
    Duration -= updateTime;
}
