// The player's texts, found by their ids.
#include "design/DesignHelper.h"
#include "design/tables/DesignTable.h"
#include "engine/Text.h"
#include "foundation/UnitClass.h"

namespace {

template <class Row>
std::string_view textOf(std::string_view id) {
    for (const Row& row : designTable<Row>())
        if (row.text_id == id) return row.text;
    return {};
}

}  // namespace

namespace DesignHelper {

std::string_view GetDesignText(std::string_view textID) { return textOf<DesignRows::parameters_text>(textID); }
std::string_view GetSoldierDesc(std::string_view descriptionTextID) {
    return textOf<DesignRows::desc_unit>(descriptionTextID);
}

std::string_view GetRaceNameText(SOLDIER_RACE race) {
    return GetDesignText(engine::join("race ", engine::lowerCase(engine::enumName(race))));
}

std::string_view GetSoldierTalentDescription(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, int branch) {
    const UnitClass& unit = unitClass(soldierClass);
    if (unit.Race != race || level < 2 || branch < 0 || branch > 1) return {};  // the first level has no talents
    return textOf<DesignRows::talent_text>(
        engine::join("Talent ", level - 1, branch == 0 ? " left " : " right ", unit.TalentWord));
}

std::vector<std::string> GetDesignAllCreditSpecialThank() {
    std::vector<std::string> lines;
    for (const auto& row : designTable<DesignRows::special_thanks>())
        if (!row.text.empty()) lines.push_back(row.text);
    return lines;
}

}  // namespace DesignHelper
