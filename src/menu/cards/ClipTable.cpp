/*
 * Turns clips.csv into one row per unit class and hands out pointers that stay valid for the rest
 * of the run. The file is read at the first call of clipOf; if that fails, no class has a clip.
 */
#include "menu/cards/ClipTable.h"

#include <map>

#include "engine/base/AssetFolder.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/scene/ReadValue.h"

namespace {

std::map<SOLDIER_CLASS, ClipRow> readClips() {
    std::map<SOLDIER_CLASS, ClipRow> clips;
    const std::vector<std::string> lines =
        engine::split(engine::files::read(engine::assetFolder() / "clips.csv").value_or(""), '\n');
    for (std::size_t i = 1; i < lines.size(); ++i) {
        if (engine::trim(lines[i]).empty()) continue;
        const std::vector<std::string> cells = engine::split(engine::trim(lines[i]), ',');
        SOLDIER_CLASS soldierClass{};
        ClipRow row;
        std::size_t cell = 0;
        auto read = [&](auto&... values) {
            // A line needs exactly 11 cells. An empty one keeps the field's default, such as Size
            // 1, and the fold reads left to right, so the arguments follow the order of the
            // columns.
            return cells.size() == sizeof...(values) &&
                   ((cells[cell].empty() ? (++cell, true) : engine::readValue(cells[cell++], values)) && ...);
        };
        // The staging takes numbers modulo the dummies, so 0 is refused. A later line for the same
        // class replaces an earlier one.
        if (read(soldierClass, row.Units, row.Dummies, row.Repeat, row.IsAOEDamage, row.Reach, row.Size, row.Burst,
                 row.Effect, row.EffectY, row.Act) &&
            row.Units > 0 && row.Dummies > 0)
            clips[soldierClass] = row;
        else
            engine::log::error("clips.csv: line ", i + 1, " is no clip");
    }
    return clips;
}

}  // namespace

const ClipRow* clipOf(SOLDIER_CLASS soldierClass) {
    static const std::map<SOLDIER_CLASS, ClipRow> clips = readClips();
    auto found = clips.find(soldierClass);
    return found == clips.end() ? nullptr : &found->second;
}
