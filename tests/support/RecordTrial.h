#pragma once
// What may lie in the place of a saved file: anything. Whatever can be read of it must come back the same after it was
// saved again.
#include <string>

#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "profile/SavedBattle.h"
#include "profile/SavedPlayerData.h"

template <class T>
std::string faultOfRecord(const engine::files::Path& file) {
    std::optional<T> record = SaveGameHelper::LoadGame<T>(file);
    if (!record) return {};
    if constexpr (requires { bringIntoLimits(*record); }) bringIntoLimits(*record);
    const engine::files::Path copy = file.string() + "-again";
    SaveGameHelper::SaveGame(*record, copy, PACKING::COMPRESSED);
    std::optional<T> again = SaveGameHelper::LoadGame<T>(copy);
    const bool isSame = again && engine::json::toText(*again) == engine::json::toText(*record);
    engine::files::remove(copy);
    return isSame ? std::string() : engine::join("saved and loaded again it is another ", engine::className<T>());
}

// Empty when all is well.
inline std::string faultOfSavedFile(const engine::files::Path& file) {
    engine::log::Capture quiet;
    std::string fault = faultOfRecord<SavedPlayerData>(file);
    for (const std::string& more : {faultOfRecord<SavedPlayerStuffData>(file), faultOfRecord<PlayerDecks>(file),
                                    faultOfRecord<SavedBattleData>(file), faultOfRecord<SavedBattleResultData>(file),
                                    faultOfRecord<StatisticsInformation>(file)})
        if (fault.empty()) fault = more;
    return fault;
}
