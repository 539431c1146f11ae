// Processor time of a frame without a graphics card: of a battle with 100 units on the field and everything that is
// shown of it, and of the cards tab with every unit there is, while the list scrolls.
#include <benchmark/benchmark.h>

#include <cmath>

#include "app/Game.h"
#include "engine/base/Log.h"
#include "engine/scene/Drawable.h"
#include "menu/cards/CardTabGUIController.h"
#include "names/Cards.h"
#include "profile/PlayerData.h"
#include "tools/brakmoor/Crowd.h"

using namespace engine;

namespace {

class CrowdedBattle {
public:
    CrowdedBattle() {
        startGame(world, SCENE_NAME::GAMEPLAY);
        Crowd::add(world, kUnits);
        while (Crowd::units() < kUnits) step();
    }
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
    std::size_t drawCalls = 0;
    for (auto _ : state) {
        battle.step();
        drawCalls = std::max(drawCalls, battle.paint());
    }
    state.counters["draw_calls"] = static_cast<double>(drawCalls);
}
BENCHMARK(frameOfACrowdedBattle)->Unit(benchmark::kMillisecond)->Iterations(2000);

void frameOfScrollingCards(benchmark::State& state) {
    log::Capture quiet;
    World world;
    World::Use use(world);
    DrawList list;
    startGame(world, SCENE_NAME::MENU);
    const auto& all = ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS;
    PlayerData& player = *PlayerData::Instance;
    player.UnlockSoldierKinds.assign(all.begin(), all.end());
    player.PlayerDataFile.IsPassedGamePlayTutorial = player.PlayerDataFile.IsPassedMenuTutorial = true;
    world.run(1);
    IMenuScene::Instance->screen()->SelectTab(TAB_GUI::CARDS, false);
    CardTabGUIController& tab = *CardTabGUIController::Instance;
    world.run(1);
    float way = 0;
    for (auto _ : state) {
        way += 0.01f;
        tab.EquippedScrollview->setNormalizedPosition({0, 0.5f + 0.5f * std::cos(way)});
        world.step();
        paintWorld(world, list);
    }
    state.counters["draw_calls"] = static_cast<double>(list.batches().size());
}
BENCHMARK(frameOfScrollingCards)->Unit(benchmark::kMillisecond)->Iterations(2000);

}  // namespace

BENCHMARK_MAIN();
