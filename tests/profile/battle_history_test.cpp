#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "profile/GameDataHelper.h"

namespace files = engine::files;

namespace {

struct BattleHistory : testing::Test {
    engine::World world;
    engine::World::Use use{world};
    engine::log::Capture log;

    void play(const std::string& enemy) {
        LongSave commands{SavedBattleData()};
        SavedBattleResultData result;
        StatisticsInformation statistics;
        for (int i = 0; i < 500; ++i) {
            commands.add(std::string(R"({"F":120,"C":[{"C":13,"P":["57"]}]})"));
            if (i % 100 == 0) commands.pack();
        }
        result.ClientName = statistics.EnemyName = enemy;
        GameDataHelper::SaveBattleData(std::move(commands), result, statistics);
        GameDataHelper::CleanRedundantBattleDataDirectories();
    }
};

}  // namespace

TEST_F(BattleHistory, KeepsTheLastSeven) {
    files::makeFolder(world.dataFolder() / "tempdatabk");
    for (int i = 1; i <= 9; ++i) play("enemy " + std::to_string(i));

    EXPECT_EQ(files::folders(world.dataFolder()),
              (std::vector<std::string>{"3", "4", "5", "6", "7", "8", "9", "tempdatabk"}));
    auto battles = GameDataHelper::LoadDataBattleResults();
    ASSERT_EQ(battles.size(), 7u);
    for (auto& battle : battles) {
        EXPECT_EQ(battle.result->ClientName, "enemy " + std::to_string(battle.number));
        EXPECT_EQ(battle.result->SaveGameId, battle.number);
        EXPECT_GT(battle.time.year(), 2000);
    }
    EXPECT_EQ(GameDataHelper::LoadDataCommandById(9)->BattleData.size(), 500u);
    EXPECT_EQ(GameDataHelper::LoadDataStatisticById(3)->EnemyName, "enemy 3");
    EXPECT_FALSE(GameDataHelper::LoadDataCommandById(2));
    EXPECT_LT(std::filesystem::file_size(world.dataFolder() / "9" / GameDataHelper::DATA_COMMAND_SAVE_NAME), 1000u);
    EXPECT_EQ(log.lines().size(), 9u);  // each battle passes over the folder that is none
    EXPECT_EQ(log.count("file: tempdatabk"), 9);
}

TEST_F(BattleHistory, CountsOnFromTheHighestFolder) {
    for (const char* name : {"3", "09", "x", "2147483647"}) files::makeFolder(world.dataFolder() / name);
    play("late");
    EXPECT_EQ(GameDataHelper::LoadDataStatisticById(10)->EnemyName, "late");
}

TEST_F(BattleHistory, ListsABattleWhoseResultIsBroken) {
    play("one");
    play("two");
    files::write(world.dataFolder() / "1" / GameDataHelper::DATA_BATTLE_RESULT_SAVE_NAME, "{\"Saved");
    auto battles = GameDataHelper::LoadDataBattleResults();
    ASSERT_EQ(battles.size(), 2u);
    EXPECT_FALSE(battles[0].result);
    EXPECT_EQ(battles[1].result->ClientName, "two");
}
