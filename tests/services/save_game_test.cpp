#include "services/SaveGame.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/base/Log.h"

namespace files = engine::files;

namespace {

struct Treasure : SaveGame {
    int Coins = 7;
    std::string Note;
    std::vector<std::vector<int>> Heaps;
    FIELDS_AFTER(SaveGame, Coins, Note, Heaps)
};
struct Debt : SaveGame {
    int Coins = 0;
    FIELDS_AFTER(SaveGame, Coins)
};

class SavedRecords : public testing::Test {
protected:
    files::TemporaryFolder folder;
    files::Path path = folder.path() / "treasure";
    engine::log::Capture log;
};

}  // namespace

TEST_F(SavedRecords, ComeBackAsTheyWere) {
    Treasure treasure;
    treasure.SaveGameId = 4;
    treasure.Note = "half \"here\",\nhalf there \xE2\x80\x99";
    treasure.Heaps = {{1, 2}, {}, {3}};
    for (PACKING packing : {PACKING::PLAIN, PACKING::COMPRESSED}) {
        ASSERT_TRUE(SaveGameHelper::SaveGame(treasure, path, packing));
        auto loaded = SaveGameHelper::LoadGame<Treasure>(path);
        ASSERT_TRUE(loaded);
        EXPECT_EQ(engine::json::toText(*loaded), engine::json::toText(treasure));
    }
    EXPECT_TRUE(log.lines().empty());
}

TEST_F(SavedRecords, OfAnOlderGameKeepTheDefaultsOfNewFields) {
    files::write(path, R"({"Treasure":{"Note":"old","Gone":{"x":[1,{}]}}})");
    auto loaded = SaveGameHelper::LoadGame<Treasure>(path);
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->Coins, 7);
    EXPECT_EQ(loaded->Note, "old");
}

TEST_F(SavedRecords, CutOffAnywhereAreNothingAndLieBeside) {
    Treasure treasure;
    treasure.Heaps.assign(40, {1, 22, 333});
    for (PACKING packing : {PACKING::PLAIN, PACKING::COMPRESSED}) {
        SaveGameHelper::SaveGame(treasure, path, packing);
        std::string whole = *files::read(path);
        for (std::size_t size = 0; size < whole.size(); ++size) {
            std::ofstream(path, std::ios::binary).write(whole.data(), static_cast<std::streamsize>(size));
            log.clear();
            ASSERT_FALSE(SaveGameHelper::LoadGame<Treasure>(path)) << size;
            ASSERT_TRUE(log.contains("### Load ERROR ==> fullName: " + path.string())) << size;
        }
    }
    std::string damaged = *files::read(path);
    EXPECT_FALSE(SaveGameHelper::LoadOrMoveAside<Treasure>(path));
    files::write(path, "second");
    EXPECT_FALSE(SaveGameHelper::LoadOrMoveAside<Treasure>(path));
    EXPECT_FALSE(files::exists(path));
    EXPECT_EQ(files::read(folder.path() / "treasure.damaged"), damaged);
    EXPECT_EQ(files::read(folder.path() / "treasure.damaged-2"), "second");
}

TEST_F(SavedRecords, OfAnotherKindOrShapeAreRefused) {
    SaveGameHelper::SaveGame(Debt{}, path);
    EXPECT_FALSE(SaveGameHelper::LoadGame<Treasure>(path));
    std::string deep(100'000, '[');
    for (const std::string& content :
         {std::string(R"({"Treasure":null})"), R"({"Treasure":{"Gone":)" + deep, R"({"Treasure":{"Heaps":)" + deep,
          std::string("\x28\xB5\x2F\xFD\xE0\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x7F", 13)}) {  // claims to unpack to 8 EB
        files::write(path, content);
        EXPECT_FALSE(SaveGameHelper::LoadGame<Treasure>(path)) << content.substr(0, 40);
    }
}

TEST_F(SavedRecords, LoseOnlyTheValuesThatDoNotFit) {
    files::write(path, R"({"Treasure":{"Coins":99999999999,"Note":"mine","Heaps":[[1,"x",3],4,[5]]}})");
    const auto loaded = SaveGameHelper::LoadGame<Treasure>(path);
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->Coins, 7);
    EXPECT_EQ(loaded->Note, "mine");
    EXPECT_EQ(loaded->Heaps, (std::vector<std::vector<int>>{{1, 0, 3}, {}, {5}}));
    ASSERT_EQ(log.lines().size(), 1u);
    EXPECT_TRUE(log.contains("Coins: number out of range")) << log.lines()[0].text;
    EXPECT_TRUE(log.contains(", and 2 more"));
}

TEST_F(SavedRecords, MissingOnesAreNoError) {
    EXPECT_FALSE(SaveGameHelper::LoadOrMoveAside<Treasure>(path));
    EXPECT_TRUE(SaveGameHelper::DeleteSaveGame(path));
    EXPECT_TRUE(log.lines().empty());

    EXPECT_FALSE(SaveGameHelper::SaveGame(Treasure{}, folder.path() / "no" / "treasure"));
    EXPECT_TRUE(log.contains("<>==### Save ERROR ==> FileStream error: "));
    EXPECT_FALSE(files::exists(folder.path() / "no"));
}
