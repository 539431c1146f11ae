// How long the design queries take that a battle asks all the time, and loading a profile. Building a record may take
// 5 microseconds.
#include <benchmark/benchmark.h>

#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "names/Cards.h"
#include "profile/PlayerData.h"

namespace {

// One iteration builds the record of every character card at level 2. The item count multiplies
// iterations by cards, so items per second is the rate of single records, while the time shown is
// that of the whole round.
void unitRecords(benchmark::State& state) {
    for (auto _ : state)
        for (const CharacterSoldierKind& kind : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS)
            benchmark::DoNotOptimize(DesignHelper::GetDesignSoldierData(kind.SoldierRace, kind.SoldierClass, 2));
    state.SetItemsProcessed(state.iterations() * static_cast<int>(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size()));
}
BENCHMARK(unitRecords);

void castleRecord(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(DesignHelper::GetDesignPillarMain(2));
}
BENCHMARK(castleRecord);

// Asks for a single card, the beast, so the figure says nothing about other cards.
void deployPlacesOfABot(benchmark::State& state) {
    CharacterSoldierKind beast(SOLDIER_RACE::ORC, SOLDIER_CLASS::BEAST);
    for (auto _ : state) benchmark::DoNotOptimize(DesignHelper::GetDesignAIPositionTarget(beast));
}
BENCHMARK(deployPlacesOfABot);

// May take 5 milliseconds.
void profile(benchmark::State& state) {
    engine::log::setInfoEnabled(false);
    engine::World world;
    engine::World::Use use(world);
    PlayerData& player = world.create("Player").add<PlayerData>();
    player.LoadPlayerData();
    // Unlocks every card and gives it a golden skin, then saves, so that the timed loop reads a
    // well filled profile. All of this stays outside the measured time.
    for (const CharacterSoldierKind& kind : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        player.UnlockCharacterCard(kind);
        player.ChangeDataSoldierSkin(kind.SoldierRace, kind.SoldierClass, SOLDIER_SKIN_TYPE::GOLDEN);
    }
    player.SavePlayerDeckData(0);
    for (auto _ : state) {
        player.LoadPlayerData();
        player.InitializePlayerDeckData();
    }
}
BENCHMARK(profile);

}  // namespace

BENCHMARK_MAIN();
