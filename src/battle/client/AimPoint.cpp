/*
 * Spreads shots over a target's shown body with the cosmetic random source, treating units, walls
 * and the castle differently.
 */
#include "battle/client/AimPoint.h"

#include "battle/client/ClientPillar.h"
#include "battle/client/ClientSoldier.h"

using engine::Vec2;

Vec2 aimPoint(const IClientBattleObject& target) {
    constexpr float kFlight = 0.88f;      // of flying units over their foot
    constexpr float kCastleBody = 0.85f;  // of its range
    engine::Random& random = engine::World::current().cosmetic;
    Vec2 place = target.GetShownPlace().xy(), offset = target.GetBoundOffset().xy();
    float r = target.GetBoundRange();
    if (auto* unit = dynamic_cast<const ClientSoldier*>(&target)) {
        // With r 0.4 a walking unit is hit 0.4 to 0.8 above its offset place, a flying one 1.28 to
        // 1.68.
        float x = random.real(-r, r), y = random.real(r, 2 * r);
        return place + offset + Vec2{x, y + (unit->isFlying() ? kFlight : 0)};
    }
    auto* building = dynamic_cast<const ClientPillar*>(&target);
    // Anything else that is no unit also lands here.
    if (!building || !building->IsMainPillar) return place + Vec2{0, offset.y + random.real(-r, r)};  // along the wall
    r *= kCastleBody;
    float x = random.real(-r, r), y = random.real(-r, r);
    return place + offset + Vec2{x, y};
}
