#include "profile/GameDataHelper.h"

#include <algorithm>
#include <limits>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "services/SaveQueue.h"

namespace files = engine::files;

namespace {

// What is still on its way to the disk must be there before anything is read.
void settle() { engine::World::current().part<SaveQueue>().wait(); }

files::Path inDataFolder(const char* name) { return GameDataHelper::GetGameDirectorySavePath() / name; }

using BattleFolder = GameDataHelper::BattleFolder;

// Any other folder beside them is somebody else's.
std::optional<int> battleNumber(const std::string& folder) {
    std::optional<int> number = engine::parseInt(folder);
    return number == std::numeric_limits<int>::max() ? std::nullopt : number;  // no battle could follow it
}

std::vector<BattleFolder> battleFolders() {
    std::vector<BattleFolder> found;
    for (const std::string& name : files::folders(GameDataHelper::GetGameDirectorySavePath()))
        if (auto number = battleNumber(name)) found.push_back({*number, inDataFolder(name.c_str())});
    std::stable_sort(found.begin(), found.end(), [](auto& a, auto& b) { return a.number < b.number; });
    return found;
}

template <class T>
std::optional<T> loadOfBattle(int number, const char* file) {
    settle();
    for (const BattleFolder& folder : battleFolders())
        if (folder.number == number) return SaveGameHelper::LoadGame<T>(folder.path / file);
    return std::nullopt;
}

}  // namespace

std::optional<SavedPlayerData> GameDataHelper::LoadPlayerData(SAVED_FILE* state) {
    settle();
    for (const std::string& name : files::list(GetGameDirectorySavePath()))
        if (name.ends_with(".new")) files::remove(inDataFolder(name.c_str()));  // left by a save that was cut off
    SAVED_FILE found;
    std::optional<SavedPlayerData> data =
        SaveGameHelper::LoadGame<SavedPlayerData>(inDataFolder(DATA_PLAYER_SAVE_GAME), &found);
    // The three files belong together. The profile goes last, so that a kill in between is made up for next time.
    if (found == SAVED_FILE::DAMAGED)
        for (const char* name : {DATA_PLAYER_STUFF_SAVE_GAME, DATA_PLAYER_DECKS_SAVE_GAME, DATA_PLAYER_SAVE_GAME})
            SaveGameHelper::MoveAside(inDataFolder(name));
    if (state) *state = found;
    return data;
}

std::optional<PlayerDecks> GameDataHelper::LoadPlayerEquipmentDeckCard(SAVED_FILE* state) {
    settle();
    return SaveGameHelper::LoadOrMoveAside<PlayerDecks>(inDataFolder(DATA_PLAYER_DECKS_SAVE_GAME), state);
}

std::optional<SavedPlayerStuffData> GameDataHelper::LoadPlayerStuffData(SAVED_FILE* state) {
    settle();
    return SaveGameHelper::LoadOrMoveAside<SavedPlayerStuffData>(inDataFolder(DATA_PLAYER_STUFF_SAVE_GAME), state);
}

bool GameDataHelper::SavePlayerData(const SavedPlayerData& data) {
    return SaveGameHelper::SaveGame(data, inDataFolder(DATA_PLAYER_SAVE_GAME));
}

bool GameDataHelper::SavePlayerEquipmentDeckCard(const PlayerDecks& decks) {
    return SaveGameHelper::SaveGame(decks, inDataFolder(DATA_PLAYER_DECKS_SAVE_GAME));
}

bool GameDataHelper::SavePlayerStuffData(const SavedPlayerStuffData& stuff) {
    return SaveGameHelper::SaveGame(stuff, inDataFolder(DATA_PLAYER_STUFF_SAVE_GAME));
}

GameDataHelper::BattleFolder GameDataHelper::GetNewBattleHistoryDirectoryPath() {
    const std::vector<std::string> names = files::folders(GetGameDirectorySavePath());
    for (std::size_t i = 0; i < names.size(); ++i)
        if (!battleNumber(names[i]))
            engine::log::info("<>### GET NEW FILE NAME ERROR: no number * i: ", i, " file: ", names[i]);
    const std::vector<BattleFolder> folders = battleFolders();
    const int number = folders.empty() ? 1 : std::max(folders.back().number, 0) + 1;
    return {number, inDataFolder(engine::text(number).c_str())};
}

bool GameDataHelper::SaveBattleData(LongSave commands, SavedBattleResultData& result,
                                    StatisticsInformation& statistics) {
    const auto [number, folder] = GetNewBattleHistoryDirectoryPath();
    result.SaveGameId = statistics.SaveGameId = number;
    files::makeFolder(folder);  // when it cannot be made, each save says so
    const bool isSaved[] = {
        commands.save(folder / DATA_COMMAND_SAVE_NAME),
        SaveGameHelper::SaveGame(result, folder / DATA_BATTLE_RESULT_SAVE_NAME),
        SaveGameHelper::SaveGame(statistics, folder / DATA_STATISTIC_SAVE_NAME),
    };
    return std::ranges::all_of(isSaved, std::identity());
}

void GameDataHelper::CleanRedundantBattleDataDirectories() {
    std::vector<BattleFolder> folders = battleFolders();
    for (std::size_t i = 0; i + REMAIN_SAVES < folders.size(); ++i)
        if (!files::removeTree(folders[i].path, GetGameDirectorySavePath()))
            engine::log::error("<>### DELETE REDUNDANT ERROR: ", folders[i].path.string());
}

std::vector<GameDataHelper::BattleResult> GameDataHelper::LoadDataBattleResults() {
    settle();
    std::vector<BattleResult> results;
    for (const BattleFolder& folder : battleFolders()) {
        files::Path file = folder.path / DATA_BATTLE_RESULT_SAVE_NAME;
        results.push_back(
            {folder.number, SaveGameHelper::LoadGame<SavedBattleResultData>(file), files::lastWrite(file)});
    }
    return results;
}

std::optional<SavedBattleData> GameDataHelper::LoadDataCommandById(int number) {
    return loadOfBattle<SavedBattleData>(number, DATA_COMMAND_SAVE_NAME);
}

std::optional<StatisticsInformation> GameDataHelper::LoadDataStatisticById(int number) {
    return loadOfBattle<StatisticsInformation>(number, DATA_STATISTIC_SAVE_NAME);
}
