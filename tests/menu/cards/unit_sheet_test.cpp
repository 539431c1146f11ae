// What the unit dialog tells of each unit. The expected texts in unit_values.csv were worked out from the tables of the
// units, without the game's code; 1/2/3 stands for the values at the three levels.
#include "menu/cards/UnitSheet.h"

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/scene/World.h"
#include "names/UnitClass.h"
#include "profile/Device.h"

namespace {
// Puts three values into the colours of their levels and leaves anything else as it is.
// "66/86/108" becomes 66 in white, 86 in green and 108 in yellow, with the slashes outside the
// tags, while "0.83 s" stays plain.
std::string coloured(const std::string& values) {
    const std::vector<std::string> levels = engine::split(values, '/');
    if (levels.size() != 3) return values;
    return engine::join("<color=#FFFFFF>", levels[0], "</color>/<color=#00FF00>", levels[1], "</color>/<color=#FFEB04>",
                        levels[2], "</color>");
}
}  // namespace

TEST(UnitSheet, TellsTheValuesOfEveryUnit) {
    Device device;
    const std::vector<std::string> lines =
        engine::split(engine::files::read("tests/menu/cards/unit_values.csv").value(), '\n');
    ASSERT_GT(lines.size(), 1u);
    for (std::size_t i = 1; i < lines.size() && !lines[i].empty(); ++i) {
        const std::vector<std::string> cells = engine::split(lines[i], ',');
        const auto soldierClass = engine::enumFromText<SOLDIER_CLASS>(cells[0]).value();
        const UnitSheet sheet = GetUnitSheet({unitClass(soldierClass).Race, soldierClass});
        // The order has to follow the columns of the table, moved by one because cell 0 names the
        // class. A row may therefore hold at most eleven values.
        const std::string told[] = {sheet.Stamina,   sheet.HitPoints,        sheet.Damage,      sheet.AreaDamage,
                                    sheet.Range,     sheet.AtkSpeed,         sheet.DeployTime,  sheet.Count,
                                    sheet.MoveSpeed, sheet.SummonMinionName, sheet.SummonNumber};
        for (std::size_t cell = 1; cell < cells.size(); ++cell)
            EXPECT_EQ(told[cell - 1], coloured(cells[cell])) << cells[0] << ", " << engine::split(lines[0], ',')[cell];
    }
}

TEST(UnitSheet, TellsWhatASummonedUnitIsWorth) {
    Device device;
    const MinionSheet bush = GetMinionSheet({SOLDIER_RACE::ELF, SOLDIER_CLASS::TREANT_MINION});
    EXPECT_EQ(bush.Name, "Bush");
    EXPECT_EQ(bush.HitPoints, coloured("245/280/280"));
    EXPECT_EQ(bush.Damage, coloured("66/86/108"));
    // Equal at all levels, so it is told once and without colours.
    EXPECT_EQ(bush.AtkSpeed, "0.83 s");
    EXPECT_EQ(bush.MoveSpeed, "Very fast");
}
