/*
 * Finds the maker of a unit in a table by its class and calls it. Classes that share PlainUnit or
 * Titan get their makers from a template, while the others name a function of their own. The table
 * is checked against the list of classes during the build, so a missing or doubled row does not
 * compile.
 */
#include "battle/model/units/UnitFactory.h"

#include <algorithm>

#include "battle/model/units/Makers.h"
#include "battle/model/units/PlainUnit.h"
#include "names/UnitClass.h"

namespace {

// The table holds plain function pointers without arguments, so the class is fixed as a template
// argument and handed to the constructor here.
template <class Unit, SOLDIER_CLASS Class>
NewUnit make() {
    return std::make_unique<Unit>(Class);
}

struct Maker {
    SOLDIER_CLASS Class;
    NewUnit (*Make)();
};
template <class Unit, SOLDIER_CLASS Class>
constexpr Maker kMaker{Class, make<Unit, Class>};

using enum SOLDIER_CLASS;
constexpr Maker kMakers[] = {
    kMaker<PlainUnit, SWORDMAN>,
    kMaker<PlainUnit, GIANT>,
    kMaker<PlainUnit, CAVALRY>,
    kMaker<PlainUnit, LANCER>,
    kMaker<PlainUnit, GLADIATOR>,
    kMaker<PlainUnit, TREANT_MINION>,
    kMaker<PlainUnit, GROVE>,
    kMaker<PlainUnit, RIDER>,
    kMaker<PlainUnit, SKELETON>,
    kMaker<PlainUnit, NECROMANCER_MINION>,
    kMaker<PlainUnit, GUNNER>,
    kMaker<PlainUnit, ANGEL>,
    kMaker<Titan, LEAFAGON>,
    kMaker<Titan, SKELEGON>,
    kMaker<Titan, FREEZAGON>,
    kMaker<Titan, MAGMAGON>,
    {BOW_MAN, makeBowman},
    {PRIEST, makePriest},
    {BALLOON, makeBalloon},
    {HUNTRESS, makeHuntress},
    {CENTAURUS, makeCentaurus},
    {TREANT, makeTreant},
    {DRUID, makeDruid},
    {BEAST, makeBeast},
    {SPEARMAN, makeSpearman},
    {SHAMAN, makeShaman},
    {AXE, makeAxe},
    {HORDE, makeHorde},
    {WINGS_RIDER, makeWingsRider},
    {FLETCHER, makeFletcher},
    {NECROMANCER, makeNecromancer},
    {DRAGON, makeDragon},
    {BOMB_BAT, makeBombBat},
    {BOMB_SHIP, makeBombShip},
    {BOMB_SHIP_MINION, makeBombShipMinion},
};
// Expands once for each UNIT entry in the included list; the entry's other arguments are ignored.
#define UNIT(class, ...) \
    static_assert(std::ranges::count(kMakers, class, &Maker::Class) == 1, "Name above who fights as " #class);
#include "names/UnitClasses.def"

}  // namespace

std::unique_ptr<ServerSoldier> CreateSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    const Maker* maker = std::ranges::find(kMakers, soldierClass, &Maker::Class);
    // The end is tested first, so a class without a row yields null before its race is looked up.
    if (maker == std::end(kMakers) || unitClass(soldierClass).Race != race) return nullptr;
    return maker->Make();
}
