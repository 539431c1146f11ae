// Recorded battles. Each .battle file holds the options of the program `battle`, the end that it must come to with the
// hash of its whole record, and the moves of the players; a side without moves plays by a simple rule. A mended fault
// adds its battle. Moving code changes no hash; a mended rule does.
#include <gtest/gtest.h>

#include "battle/protocol/CommandText.h"
#include "battle/session/PipeCommandController.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "profile/GameDataHelper.h"
#include "tools/battle/Options.h"

namespace {

BattleOptions shortBattle(std::uint64_t seed) {
    BattleOptions options;
    options.seed = seed;
    options.opponent = options.deck;
    options.limit = 60;
    return options;
}

class RecordedBattle : public testing::TestWithParam<std::string> {};

TEST_P(RecordedBattle, EndsAsItMust) {
    const std::string file = "tests/battles/" + GetParam();
    std::optional<std::string> text = engine::files::read(file);
    ASSERT_TRUE(text);
    std::vector<std::string> lines = engine::split(*text, '\n');
    Options read;
    read.line().take({"--script", file});

    BattleReport report = runBattle(read.battle);
    EXPECT_EQ(engine::join("ends ", report.winner, " ", report.scoreHome, " ", report.scoreAway, " ", report.hash()),
              lines.at(1))
        << "\"battle --script " << file << " --log new\" writes what happens. With the same of the build before the "
        << "change, \"battle --compare old new\" names the first command that differs.";
    EXPECT_EQ(report.failures, 0);
    EXPECT_EQ(report.endlessTeams, 0);
}

std::vector<std::string> recordedBattles() {
    std::vector<std::string> names = engine::files::list("tests/battles");
    std::erase_if(names, [](const std::string& name) { return !name.ends_with(".battle"); });
    return names;
}
INSTANTIATE_TEST_SUITE_P(Battles, RecordedBattle, testing::ValuesIn(recordedBattles()), [](const auto& info) {
    return engine::replaceAll(info.param.substr(0, info.param.find('.')), "-", "_");
});

TEST(Battles, TheSameSeedGivesTheSameRecordWithAndWithoutViews) {
    for (bool isAgainstComputer : {false, true}) {
        BattleOptions options = shortBattle(11), other = shortBattle(12);
        if (isAgainstComputer) options.opponent = other.opponent = std::nullopt;
        int seen = 0;
        std::string hash = runBattle(options).hash();
        EXPECT_EQ(runBattle(options, [&](double, std::uint32_t, const Command&) { ++seen; }).hash(), hash);
        EXPECT_GT(seen, 1000);
        options.isShown = true;
        EXPECT_EQ(runBattle(options).hash(), hash);
        EXPECT_NE(runBattle(other).hash(), hash);
    }
}

// The other device names its talents, so there may be no such branches.
TEST(Battles, GoOnWithTalentsThatDoNotExist) {
    BattleOptions options = shortBattle(4);
    for (CharacterSoldierKind& kind : *options.opponent) kind.TalentBranchSelectedIndices = {9, 9, 9};
    BattleReport report = runBattle(options);
    EXPECT_EQ(report.failures, 0);
    EXPECT_GT(report.streamBytes(), 100000u);
}

TEST(Battles, ASavedRecordHoldsWhatTheViewsWereGiven) {
    std::vector<std::string> seen, saved;
    const BattleReport report =
        runBattle(shortBattle(5), [&](double, std::uint32_t, const Command& c) { seen.push_back(commandText(c)); });

    engine::files::TemporaryFolder folder;
    ASSERT_TRUE(SaveGameHelper::SaveGame(report.commands, folder.path() / "battle", PACKING::COMPRESSED));
    auto loaded = SaveGameHelper::LoadGame<SavedBattleData>(folder.path() / "battle");
    ASSERT_TRUE(loaded);
    ASSERT_EQ(loaded->BattleDataIndex.size(), loaded->BattleData.size());
    EXPECT_TRUE(std::ranges::is_sorted(loaded->BattleDataIndex));
    for (const std::string& text : loaded->BattleData) {
        auto group = PipeCommandController::GetDataFromNetwork(text);
        ASSERT_TRUE(group);
        for (const Command& command : group->CommandListInFrame) saved.push_back(commandText(command));
    }
    std::ranges::sort(seen);  // what the opponent's side decides is recorded a little ahead of its frame
    std::ranges::sort(saved);
    EXPECT_EQ(seen, saved);
}

}  // namespace
