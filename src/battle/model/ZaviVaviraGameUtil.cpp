#include "battle/model/ZaviVaviraGameUtil.h"

#include "names/VornUtil.h"

using engine::Vec2;

namespace {

std::vector<Vec2> formationOf(SOLDIER_CLASS soldierClass, int size, engine::Random& dice) {
    if (soldierClass == SOLDIER_CLASS::SKELETON && size <= 8)
        return {{0.25f, 0.25f}, {0.5f, 0},      {0.25f, -0.25f}, {0, 0},
                {-0.1f, 0.4f},  {-0.1f, -0.4f}, {-0.4f, 0.2f},   {-0.4f, -0.2f}};
    if (soldierClass == SOLDIER_CLASS::SWORDMAN && size == 5)
        return {{-0.15f, 0}, {-0.15f, -0.3f}, {0.15f, 0}, {0.15f, -0.3f}, {0.45f, -0.15f}};
    if (soldierClass == SOLDIER_CLASS::SWORDMAN && size == 6)
        return {{-0.15f, 0.3f}, {-0.15f, 0}, {-0.15f, -0.3f}, {0.15f, 0.3f}, {0.15f, 0}, {0.15f, -0.3f}};
    return ZaviVaviraGameUtil::GetArrangePositionBaseOnSize(size, dice);
}

}  // namespace

namespace ZaviVaviraGameUtil {

std::vector<Vec2> GetArrangePositionBaseOnSize(int size, engine::Random& dice) {
    switch (size) {
        case 1: return {{0, -0.15f}};
        case 2: return {{0, 0}, {0, -0.3f}};
        case 3: return {{0.15f, -0.15f}, {-0.15f, 0}, {-0.15f, -0.3f}};
        case 4: return {{0.15f, 0}, {-0.15f, 0}, {0.15f, -0.3f}, {-0.15f, -0.3f}};
        case 5: return {{0.15f, 0}, {-0.15f, 0}, {0, -0.15f}, {-0.15f, -0.3f}, {0.15f, -0.3f}};
        default: break;
    }
    std::vector<Vec2> places;
    for (int i = 0; i < size; ++i) places.push_back(dice.inCircle() * 0.3f);
    return places;
}

std::vector<Vec2> GetArrangePositionForTeam(SOLDIER_CLASS soldierClass, int size, bool isMirrored,
                                            engine::Random& dice) {
    // Summoned at their summoner's feet, on both sides alike.
    if (soldierClass == SOLDIER_CLASS::TREANT_MINION && size == 2) return {{-0.25f, -0.3f}, {0.25f, -0.3f}};
    if (soldierClass == SOLDIER_CLASS::BOMB_SHIP_MINION) return VornUtil::GetArrangePositionCircle(size, 0.5f);

    std::vector<Vec2> places = formationOf(soldierClass, size, dice);
    if (isMirrored)
        for (Vec2& place : places) place.x = -place.x;
    return places;
}

int GetCurrencyBonusAccorrdingDropRate(int percent, int highest, int least, engine::Random& dice) {
    return dice.within(1, 100) > percent ? 0 : dice.below(least, highest);
}

}  // namespace ZaviVaviraGameUtil
