#pragma once
// The files in the world's data folder: the player's three records, and a numbered folder for each of the last battles.
#include <functional>
#include <optional>
#include <vector>

#include "engine/scene/World.h"
#include "profile/SavedBattle.h"
#include "profile/SavedPlayerData.h"

class GameDataHelper {
public:
    using Path = engine::files::Path;

    static constexpr const char* DATA_PLAYER_SAVE_GAME = "playerdata";
    static constexpr const char* DATA_PLAYER_DECKS_SAVE_GAME = "playerdecksdata";
    static constexpr const char* DATA_PLAYER_STUFF_SAVE_GAME = "playerstuffdata";
    static constexpr const char* DATA_COMMAND_SAVE_NAME = "datacommands";
    static constexpr const char* DATA_BATTLE_RESULT_SAVE_NAME = "battleresult";
    static constexpr const char* DATA_STATISTIC_SAVE_NAME = "statisticresultdata";
    static constexpr int REMAIN_SAVES = 7;  // battles kept

    static const Path& GetGameDirectorySavePath() { return engine::World::current().dataFolder(); }

    // ---- player ----

    // A damaged file counts as none and is kept beside the new one; with a profile also the other two.
    static std::optional<SavedPlayerData> LoadPlayerData(SAVED_FILE* state = nullptr);
    static std::optional<PlayerDecks> LoadPlayerEquipmentDeckCard(SAVED_FILE* state = nullptr);
    static std::optional<SavedPlayerStuffData> LoadPlayerStuffData(SAVED_FILE* state = nullptr);
    // These wait for the disk; PlayerData calls them beside the game.
    static bool SavePlayerData(const SavedPlayerData& data);
    static bool SavePlayerEquipmentDeckCard(const PlayerDecks& decks);
    static bool SavePlayerStuffData(const SavedPlayerStuffData& stuff);

    // ---- battles ----

    struct BattleResult {
        int number = 0;
        std::optional<SavedBattleResultData> result;  // none when its file is missing or unreadable
        engine::DateTime time;                        // when it was saved, UTC
    };

    struct BattleFolder {
        int number;
        Path path;
    };
    static BattleFolder GetNewBattleHistoryDirectoryPath();  // for the next battle; not made yet
    // Stores a battle in a folder of its own, and writes the folder's number into its records.
    static bool SaveBattleData(LongSave commands, SavedBattleResultData& result, StatisticsInformation& statistics);
    static void CleanRedundantBattleDataDirectories();         // keeps the newest REMAIN_SAVES
    static std::vector<BattleResult> LoadDataBattleResults();  // in no particular order
    static std::optional<SavedBattleData> LoadDataCommandById(int number);
    static std::optional<StatisticsInformation> LoadDataStatisticById(int number);

    // ---- copies with the online service, for a signed-in player (GameDataSync.cpp) ----
    // One transfer at a time. Each calls back once, in a later frame, unless the owner is gone by then.

    // `value` is below 0 when the copy could not be asked for; `cloudSyncXp` is 0 when there is none.
    static void CheckCompareVersionData(engine::Component& owner,
                                        std::function<void(int value, std::uint64_t cloudSyncXp)> callback);
    // Without a callback nobody is there to wait for answers: then all goes at once.
    static void UploadPlayerDataFilesToServer(engine::Component& owner, std::function<void(bool isGood)> callback);
    // Good when all three files came and now are this device's profile; otherwise nothing has changed.
    static void DownloadPlayerDataFilesFromServer(engine::Component& owner, std::function<void(bool isGood)> callback);

    // Where a player has had two kingdoms: the service keeps the one that ends beside his own, which then counts more.
    static void PutOwnKingdomAside(engine::Component& owner, std::function<void(bool isGood)> callback);
    static void PutOtherKingdomAside(engine::Component& owner, std::function<void(bool isGood)> callback);

    static Path GetGameTempDirectorySavePath();
    static void CopyDataToTemp();
    static bool UpdateTempDataToRealData();
};
