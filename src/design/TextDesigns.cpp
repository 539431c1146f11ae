// The player's texts, found by their ids.
#include "design/DesignHelper.h"
#include "design/tables/DesignTable.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "names/UnitClass.h"

namespace {

template <class Row>
std::string_view textOf(std::string_view id) {
    for (const Row& row : designTable<Row>())
        if (row.text_id == id) return row.text;
    if (!id.empty()) engine::log::failure(Row::kName, engine::join("there is no text \"", id, "\""));
    return {};
}

std::string_view talentWord(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
#define NAMED(class, race_, design, talent) \
    if (soldierClass == SOLDIER_CLASS::class) return race == SOLDIER_RACE::race_ ? talent : "";
#include "names/UnitClasses.def"
    const UnitClass& unit = unitClass(soldierClass);
    return unit.Race == race ? unit.TalentWord : std::string_view();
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
    if (level < 2 || branch < 0 || branch > 1) return {};  // the first level has no talents
    return textOf<DesignRows::talent_text>(
        engine::join("Talent ", level - 1, branch == 0 ? " left " : " right ", talentWord(race, soldierClass)));
}

std::string_view ConvertSoldierHumanClassToString(SOLDIER_CLASS c) { return talentWord(SOLDIER_RACE::HUMAN, c); }
std::string_view ConvertSoldierElfClassToString(SOLDIER_CLASS c) { return talentWord(SOLDIER_RACE::ELF, c); }
std::string_view ConvertSoldierOrcClassToString(SOLDIER_CLASS c) { return talentWord(SOLDIER_RACE::ORC, c); }
std::string_view ConvertSoldierUndeadClassToString(SOLDIER_CLASS c) { return talentWord(SOLDIER_RACE::UNDEAD, c); }

void GetDesignLanguage(LANGUAGE, TextDictionary& dictionary) {
    for (const auto& row : designTable<DesignRows::parameters_text>()) {
        if (dictionary.emplace(row.text_id, row.text).second) continue;
        engine::log::info("<>==### row.text_id: ", row.text_id);
        engine::log::info("<>==### Localization Init Error: there is a text with this id");
    }
}

std::vector<std::string> GetDesignAllCreditSpecialThank() {
    std::vector<std::string> lines;
    for (const auto& row : designTable<DesignRows::special_thanks>())
        if (!row.text.empty()) lines.push_back(row.text);
    return lines;
}

}  // namespace DesignHelper
