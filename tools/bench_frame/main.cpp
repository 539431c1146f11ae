// Processor time of a battle with 100 units on the field and everything that is shown of it, without a graphics card.
#include <benchmark/benchmark.h>

#include "app/Game.h"
#include "engine/base/Log.h"
#include "engine/scene/Drawable.h"
#include "tools/brakmoor/Crowd.h"

using namespace engine;

namespace {

class CrowdedBattle {
public:
    CrowdedBattle() {
        startGame(world, SCENE_NAME::GAMEPLAY);
        Crowd::add(world, kUnits);
        constexpr float kPatience = 60;  // seconds
        while (Crowd::units() < kUnits && world.time() < kPatience) step();
    }
    bool isFull() const { return Crowd::units() >= kUnits; }
    void step() { world.step(); }
    std::size_t paint() {
        paintWorld(world, list_);
        return list_.batches().size();
    }

private:
    static constexpr int kUnits = 100;

    log::Capture quiet_;
    World world;
    World::Use use_{world};
    DrawList list_;
};

void frameOfACrowdedBattle(benchmark::State& state) {
    CrowdedBattle battle;
    if (!battle.isFull()) return state.SkipWithError("there is no battle");
    std::size_t drawCalls = 0;
    for (auto _ : state) {
        battle.step();
        drawCalls = std::max(drawCalls, battle.paint());
    }
    state.counters["draw_calls"] = static_cast<double>(drawCalls);
}
BENCHMARK(frameOfACrowdedBattle)->Unit(benchmark::kMillisecond)->Iterations(2000);

}  // namespace

BENCHMARK_MAIN();
