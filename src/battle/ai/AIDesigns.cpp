#include "battle/ai/AIDesigns.h"

#include <array>

#include "design/DesignHelper.h"
#include "names/UnitClass.h"

namespace {
struct ClassDesign {
    std::vector<AI_SOLDIER_BATTLE_TYPE> roles;
    std::vector<CharacterSoldierKind> counters;
};

const ClassDesign& designOf(SOLDIER_CLASS soldierClass) {
    static const auto designs = [] {
        std::array<ClassDesign, engine::enumCount<SOLDIER_CLASS>> all;
        for (std::size_t i = 1; i < all.size(); ++i) {  // NONE has no answer
            const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i));
            if (!unit.isCard()) continue;
            all[i] = {DesignHelper::GetDesignAISoldierBattleType(unit.Class),
                      DesignHelper::GetDesignAICounterSoldier({unit.Race, unit.Class})};
        }
        return all;
    }();
    return designs[static_cast<std::size_t>(soldierClass)];
}
}  // namespace

const std::vector<AI_SOLDIER_BATTLE_TYPE>& rolesOf(SOLDIER_CLASS soldierClass) { return designOf(soldierClass).roles; }
const std::vector<CharacterSoldierKind>& countersOf(SOLDIER_CLASS enemyClass) { return designOf(enemyClass).counters; }
