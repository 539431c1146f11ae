// How fast a battle runs without a window. The figures that count are those of the release build.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "battle/core/HostServerGameManager.h"
#include "battle/core/NetworkServerController.h"
#include "tools/battle/Player.h"

namespace {

constexpr SOLDIER_RACE UNDEAD = SOLDIER_RACE::UNDEAD, ORC = SOLDIER_RACE::ORC;

// Cheap teams of many units: about 60 of them fight at a time.
BattleOptions crowded() {
    BattleOptions options;
    options.seed = 3;
    options.level = 5;
    options.deck = {{{UNDEAD, SOLDIER_CLASS::SKELETON},
                     {ORC, SOLDIER_CLASS::HORDE},
                     {ORC, SOLDIER_CLASS::AXE},
                     {UNDEAD, SOLDIER_CLASS::FLETCHER},
                     {UNDEAD, SOLDIER_CLASS::NECROMANCER}}};
    options.opponent = options.deck;
    return options;
}

void wholeBattle(benchmark::State& state) {
    double seconds = 0;
    for (auto _ : state) {
        BattleReport report = runBattle(crowded());
        seconds += static_cast<double>(report.steps) * engine::kStep;
        state.counters["stream_bytes"] = static_cast<double>(report.streamBytes);
    }
    state.counters["times_real_time"] = benchmark::Counter(seconds, benchmark::Counter::kIsRate);
}
BENCHMARK(wholeBattle)->Unit(benchmark::kMillisecond);

}  // namespace

int main(int count, char** arguments) {
    engine::log::setInfoEnabled(false);
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
