#include "names/UnitClass.h"

#include <array>

namespace {

constexpr auto kUnitClasses = [] {
    std::array<UnitClass, engine::enumCount<SOLDIER_CLASS>> rows{};
    auto at = [&](SOLDIER_CLASS c) -> UnitClass& { return rows[static_cast<std::size_t>(c)]; };
#define UNIT(class, race, table, row, design, talent, name, description, prefab, bound, attack, hit, raise) \
    at(SOLDIER_CLASS::class) = {SOLDIER_CLASS::class,                                                       \
                                SOLDIER_RACE::race,                                                         \
                                #table,                                                                     \
                                row,                                                                        \
                                design,                                                                     \
                                talent,                                                                     \
                                name,                                                                       \
                                description,                                                                \
                                #prefab,                                                                    \
                                bound,                                                                      \
                                attack,                                                                     \
                                hit,                                                                        \
                                raise};
#define LOOK(class, folder, file, card, sound, rig, drawing, glowX, glowY, glowAtY, feet, barY, bulk, death, attack) \
    {                                                                                                                \
        UnitClass& u = at(SOLDIER_CLASS::class);                                                                     \
        u.SkeletonFolder = folder, u.SkeletonFile = file, u.CardSprite = card;                                       \
        u.Sound = #sound, u.Rig = rig, u.Drawing = drawing;                                                          \
        u.GlowScaleX = glowX, u.GlowScaleY = glowY, u.GlowOffsetY = glowAtY;                                         \
        u.FeetSpeed = feet, u.BarY = barY, u.Bulk = bulk, u.Death = death;                                           \
        u.Attack = ATTACK_RULE::attack;                                                                              \
    }
#define SHOT(class, name, isSided, near, far, nearTime, time, farTime, isFarArc) \
    at(SOLDIER_CLASS::class).Shot = {name, isSided, near, far, nearTime, time, farTime, isFarArc};
#include "names/UnitClasses.def"
    return rows;
}();

}  // namespace

const UnitClass& unitClass(SOLDIER_CLASS soldierClass) {
    int i = static_cast<int>(soldierClass);
    return kUnitClasses[engine::enumHas<SOLDIER_CLASS>(i) ? static_cast<std::size_t>(i) : 0];
}

bool isRangerClass(SOLDIER_CLASS soldierClass) {
    using enum SOLDIER_CLASS;
    switch (soldierClass) {
        case BOW_MAN:
        case GUNNER:
        case PRIEST:
        case HUNTRESS:
        case DRUID:
        case ANGEL:
        case SPEARMAN:
        case SHAMAN:
        case HORDE:
        case WINGS_RIDER:
        case FLETCHER:
        case BOMB_BAT:
        case BOMB_SHIP:
        case BOMB_SHIP_MINION: return true;
        default: return false;
    }
}
