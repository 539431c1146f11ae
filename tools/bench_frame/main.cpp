// Processor time of what is shown, without a graphics card: a battle with 100 units on the field, the menu at rest, its
// cards while they scroll, and the way back into the menu.
#include <benchmark/benchmark.h>

#include <cmath>

#include "app/Game.h"
#include "engine/base/Log.h"
#include "engine/scene/Drawable.h"
#include "menu/cards/CardTabGUIController.h"
#include "tools/brakmoor/Crowd.h"
#include "tools/film/Veteran.h"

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

class IdleMenu {
public:
    IdleMenu() {
        startGame(world);
        makeVeteran(*PlayerData::Instance);
        world.run(2);
    }
    World world;
    World::Use use{world};

private:
    log::Capture quiet_;
};

void frameOfTheIdleMenu(benchmark::State& state) {
    IdleMenu menu;
    DrawList list;
    std::size_t drawCalls = 0;
    for (auto _ : state) {
        menu.world.step();
        paintWorld(menu.world, list);
        drawCalls = std::max(drawCalls, list.batches().size());
    }
    state.counters["draw_calls"] = static_cast<double>(drawCalls);
}
BENCHMARK(frameOfTheIdleMenu)->Unit(benchmark::kMillisecond)->Iterations(2000);

void frameOfScrollingCards(benchmark::State& state) {
    IdleMenu menu;
    DrawList list;
    IMenuScene::Instance->screen()->SelectTab(TAB_GUI::CARDS, false);
    menu.world.run(1);
    ScrollView& cards = *CardTabGUIController::Instance->EquippedScrollview;
    float way = 0;
    for (auto _ : state) {
        cards.setNormalizedPosition({0, 0.5f + 0.5f * std::cos(way += 0.01f)});
        menu.world.step();
        paintWorld(menu.world, list);
    }
    state.counters["draw_calls"] = static_cast<double>(list.batches().size());
}
BENCHMARK(frameOfScrollingCards)->Unit(benchmark::kMillisecond)->Iterations(2000);

// What the loading screen waits for.
void openingTheMenu(benchmark::State& state) {
    IdleMenu menu;
    for (auto _ : state) {
        menu.world.loadScene(std::string(SCENE_NAME::MENU));
        menu.world.step();
    }
}
BENCHMARK(openingTheMenu)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace

BENCHMARK_MAIN();
