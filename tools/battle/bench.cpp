// How fast a battle runs without a window. The figures that count are those of the release build.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "battle/model/HostServerGameManager.h"
#include "battle/model/ServerSoldier.h"
#include "engine/base/Log.h"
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

// Battles with any cards and levels, every second one against the computer opponent. Each is recorded; the game writes
// the record as text when the battle is over and other frames have time for it.
void typicalBattle(benchmark::State& state, bool isWritten) {
    constexpr int kBattles = 40;
    double seconds = 0;
    for (auto _ : state) {
        engine::Random dice;
        for (int i = 0; i < kBattles; ++i) {
            BattleOptions options = randomBattle({}, dice);
            if (i % 2 == 0) options.opponent.reset();
            options.isWritten = isWritten;
            seconds += static_cast<double>(runBattle(options).steps) * engine::kStep;
        }
    }
    state.counters["times_real_time"] = benchmark::Counter(seconds, benchmark::Counter::kIsRate);
}
BENCHMARK_CAPTURE(typicalBattle, recorded, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(typicalBattle, recordedAndWritten, true)->Unit(benchmark::kMillisecond);

void wholeBattle(benchmark::State& state) {
    BattleOptions options = crowded();
    options.seed = 8;  // a long one
    double seconds = 0;
    for (auto _ : state) {
        BattleReport report = runBattle(options);
        seconds += static_cast<double>(report.steps) * engine::kStep;
        state.counters["stream_bytes"] = static_cast<double>(report.streamBytes());
    }
    state.counters["times_real_time"] = benchmark::Counter(seconds, benchmark::Counter::kIsRate);
}
BENCHMARK(wholeBattle)->Unit(benchmark::kMillisecond);

int unitsOnField(GameManagerController& battle) {
    int units = 0;
    for (const auto& kingdom : battle.host()->ServerKingdoms)
        for (const ServerTeamSoldier* team : kingdom->TeamSoldiers) units += static_cast<int>(team->Soldiers.size());
    return units;
}

// Microseconds; other work on the machine does not count.
double processorTime() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e6 + static_cast<double>(now.tv_nsec) / 1e3;
}

// A frame of the whole battle with 100 units on the field, host step and record included.
void frameWith100Units(benchmark::State& state, bool isAgainstComputer) {
    BattleOptions options = crowded();
    if (isAgainstComputer) options.opponent.reset();
    std::optional<HeadlessBattle> run(options);
    engine::Random dice;
    std::vector<double> times;  // microseconds
    for (auto _ : state) {
        GameManagerController& battle = run->battle();
        while (battle.host() && battle.host()->ServerKingdoms.size() == 2 && unitsOnField(battle) < 100)
            for (const auto& kingdom : battle.host()->ServerKingdoms)
                kingdom
                    ->AddNewArmy(UNDEAD, SOLDIER_CLASS::SKELETON, 1,
                                 {kingdom->GetIsHome() ? -1.0f : 1.0f, dice.real(0, 1), 0})
                    ->SetMarchingState();
        const double begin = processorTime();
        bool isOver = !run->step();
        const double taken = processorTime() - begin;
        state.SetIterationTime(taken / 1e6);
        times.push_back(taken);
        if (isOver) run.emplace(options);
    }
    std::ranges::sort(times);
    state.counters["p50_us"] = times[times.size() / 2];
    state.counters["p99_us"] = times[times.size() * 99 / 100];
}
BENCHMARK_CAPTURE(frameWith100Units, againstPlayer, false)->UseManualTime()->Iterations(3000);
BENCHMARK_CAPTURE(frameWith100Units, againstComputer, true)->UseManualTime()->Iterations(3000);

}  // namespace

int main(int count, char** arguments) {
    engine::log::setInfoEnabled(false);
    benchmark::Initialize(&count, arguments);
    benchmark::RunSpecifiedBenchmarks();
}
