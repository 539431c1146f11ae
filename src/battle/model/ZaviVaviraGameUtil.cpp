#include "battle/model/ZaviVaviraGameUtil.h"

#include "engine/base/AssetFolder.h"
#include "engine/base/Csv.h"
#include "names/VornUtil.h"

using engine::Vec2;

namespace {

// A row of assets/formations.csv. Those of NONE serve every class that has none of its own for so many units.
struct Formation {
    SOLDIER_CLASS Class = SOLDIER_CLASS::NONE;
    int Least = 0, Most = 0;  // units
    bool IsMirrored = false;  // on the right side; summoned units stand alike on both
    std::string Places;       // x and y of one after the other
    FIELDS(Class, Least, Most, IsMirrored, Places)

    bool fits(SOLDIER_CLASS soldierClass, int size) const {
        return Class == soldierClass && size >= Least && size <= Most;
    }
    std::vector<Vec2> places() const {
        const std::vector<std::string> numbers = engine::split(Places, ' ');
        std::vector<Vec2> places;
        for (std::size_t i = 0; i + 1 < numbers.size(); i += 2)
            places.push_back({engine::parseFloat(numbers[i]).value(), engine::parseFloat(numbers[i + 1]).value()});
        return places;
    }
};

const Formation* formationOf(SOLDIER_CLASS soldierClass, int size) {
    static const std::vector<Formation> formations = engine::readCsv<Formation>(
        "formations.csv", engine::files::read(engine::assetFolder() / "formations.csv").value_or(""));
    for (SOLDIER_CLASS whose : {soldierClass, SOLDIER_CLASS::NONE})
        for (const Formation& formation : formations)
            if (formation.fits(whose, size)) return &formation;
    return nullptr;
}

std::vector<Vec2> somePlaces(int size, engine::Random& dice) {
    std::vector<Vec2> places;
    for (int i = 0; i < size; ++i) places.push_back(dice.inCircle() * 0.3f);
    return places;
}

}  // namespace

namespace ZaviVaviraGameUtil {

std::vector<Vec2> GetArrangePositionForTeam(SOLDIER_CLASS soldierClass, int size, bool isMirrored,
                                            engine::Random& dice) {
    if (soldierClass == SOLDIER_CLASS::BOMB_SHIP_MINION) return VornUtil::GetArrangePositionCircle(size, 0.5f);
    const Formation* formation = formationOf(soldierClass, size);
    std::vector<Vec2> places = formation ? formation->places() : somePlaces(size, dice);
    if (isMirrored && (!formation || formation->IsMirrored))
        for (Vec2& place : places) place.x = -place.x;
    return places;
}

int GetCurrencyBonusAccorrdingDropRate(int percent, int highest, int least, engine::Random& dice) {
    return dice.within(1, 100) > percent ? 0 : dice.below(least, highest);
}

}  // namespace ZaviVaviraGameUtil
