// Recorded battles: seed, options and moves with the end they must come to. A mended fault adds its battle.
#include <gtest/gtest.h>

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "tools/battle/Options.h"

namespace {

const engine::files::Path kFolder = "tests/battles";

TEST(Battles, SameSeedGivesTheSameRecordWithAndWithoutViews) {
    BattleOptions options;
    options.seed = 11;
    options.opponent = options.deck;
    options.limit = 60;
    int seen = 0;
    BattleReport first = runBattle(options);
    BattleReport second = runBattle(options, [&](double, std::uint32_t, const Command&) { ++seen; });
    EXPECT_EQ(first.hash, second.hash);
    EXPECT_GT(seen, 1000);
    options.seed = 12;
    EXPECT_NE(runBattle(options).hash, first.hash);
}

}  // namespace
