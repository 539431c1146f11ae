#include "design/TalentTrees.h"

#include <algorithm>

#include "engine/base/AssetFolder.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace {

constexpr int kClasses = engine::enumCount<SOLDIER_CLASS>;
using Trees = std::array<std::optional<SoldierTalentDesign>, kClasses>;

// "HEALTH 0 12": a talent and its values; nothing for an empty cell. "BLOCK_RANGE_DAMAGE 30|30%": behind "|" stands
// what its description shows in place of the values.
std::optional<Talent> readTalent(std::string_view cell) {
    if (cell.empty()) return std::nullopt;
    const std::size_t end = std::min(cell.find('|'), cell.size());
    std::vector<std::string> words = engine::split(cell.substr(0, end), ' '), shown;
    if (end < cell.size()) shown = engine::split(cell.substr(end + 1), ' ');
    auto id = engine::enumFromText<TALENT_ID>(words[0]);
    if (!id) engine::log::error("talents.csv: \"", cell, "\" is no talent");
    std::vector<std::string_view> values(words.begin() + 1, words.end());
    return Talent(id.value_or(TALENT_ID::BASE), values, std::move(shown));
}

Trees readTrees() {
    Trees trees;
    std::vector<std::string> lines =
        engine::split(engine::files::read(engine::assetFolder() / "talents.csv").value_or(""), '\n');
    for (std::size_t i = 1; i < lines.size(); ++i) {
        if (engine::trim(lines[i]).empty()) continue;
        std::vector<std::string> cells = engine::split(engine::trim(lines[i]), ',');
        auto soldierClass = engine::enumFromText<SOLDIER_CLASS>(cells[0]);
        if (!soldierClass || cells.size() != 5) {
            engine::log::error("talents.csv: line ", i + 1, " is no class with four branches");
            continue;
        }
        SoldierTalentDesign& tree = trees[static_cast<std::size_t>(*soldierClass)].emplace();
        for (std::size_t cell = 0; cell < 4; ++cell)
            tree.Branches[1 + cell / 2][cell % 2] = readTalent(cells[1 + cell]);
    }
    return trees;
}

}  // namespace

const Talent* SoldierTalentDesign::at(int level, int branch) const {
    if (level < 1 || level > 3 || branch < 0 || branch > 1) return nullptr;
    const std::optional<Talent>& talent =
        Branches[static_cast<std::size_t>(level - 1)][static_cast<std::size_t>(branch)];
    return talent ? &*talent : nullptr;
}

const SoldierTalentDesign* GetTalentBySoldier(SOLDIER_CLASS soldierClass) {
    static const Trees trees = readTrees();
    auto index = static_cast<std::size_t>(soldierClass);
    return index < trees.size() && trees[index] ? &*trees[index] : nullptr;
}
