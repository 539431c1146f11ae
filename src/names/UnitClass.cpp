#include "names/UnitClass.h"

#include <array>

#include "engine/base/AssetFolder.h"
#include "engine/base/Csv.h"

namespace {

using Rows = std::array<UnitClass, engine::enumCount<SOLDIER_CLASS>>;

Rows readRows() {
    Rows rows;
    auto at = [&](SOLDIER_CLASS c) -> UnitClass& { return rows[static_cast<std::size_t>(c)]; };
    const std::string csv = engine::files::read(engine::assetFolder() / "units.csv").value_or("");
    for (const UnitFigures& figures : engine::readCsv<UnitFigures>("units.csv", csv))
        static_cast<UnitFigures&>(at(figures.Class)) = figures;

#define UNIT(class, race, table, row, design, talent, name, description, prefab)                         \
    {                                                                                                    \
        UnitClass& u = at(SOLDIER_CLASS::class);                                                         \
        u.Race = SOLDIER_RACE::race, u.StatsTable = #table, u.SummaryRow = row, u.DesignName = design;   \
        u.TalentWord = talent, u.NameTxtID = name, u.DescriptionTxtID = description, u.Prefab = #prefab; \
    }
#define LOOK(class, folder, file, card, sound, rig, drawing, death, attack)    \
    {                                                                          \
        UnitClass& u = at(SOLDIER_CLASS::class);                               \
        u.SkeletonFolder = folder, u.SkeletonFile = file, u.CardSprite = card; \
        u.Sound = #sound, u.Rig = rig, u.Drawing = drawing, u.Death = death;   \
        u.Attack = ATTACK_RULE::attack;                                        \
    }
#define SHOT(class, name, isSided)             \
    at(SOLDIER_CLASS::class).Shot.Name = name; \
    at(SOLDIER_CLASS::class).Shot.IsSided = isSided;
#define BRINGS(class, effect, isSided, minion)        \
    at(SOLDIER_CLASS::class).Effect = effect;         \
    at(SOLDIER_CLASS::class).IsEffectSided = isSided; \
    at(SOLDIER_CLASS::class).Minion = SOLDIER_CLASS::minion;
#include "names/UnitClasses.def"
    return rows;
}

}  // namespace

const UnitClass& unitClass(SOLDIER_CLASS soldierClass) {
    static const Rows rows = readRows();
    const int i = static_cast<int>(soldierClass);
    return rows[engine::enumHas<SOLDIER_CLASS>(i) ? static_cast<std::size_t>(i) : 0];
}
