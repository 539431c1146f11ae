// Processor time of what is shown, without a graphics card: a battle with 100 units on the field, the menu at rest, its
// cards while they scroll, and the way back into the menu.
#include <benchmark/benchmark.h>

#include <cmath>
#include <ctime>
#include <map>

#include "app/Game.h"
#include "engine/base/Log.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/TexturePages.h"
#include "menu/cards/CardTabGUIController.h"
#include "tools/battle/Player.h"
#include "tools/brakmoor/Crowd.h"
#include "tools/film/Veteran.h"

using namespace engine;

namespace {

// Holds a running battle for the benchmark below. The log capture is declared first, so it starts
// before the world is made and ends after it is gone; use_ needs the world and therefore follows
// it.
class CrowdedBattle {
public:
    CrowdedBattle() {
        startGame(world, SCENE_NAME::GAMEPLAY);
        Crowd::add(world, kUnits);
        // World time, not real time. It ends the waiting when the crowd never gets full, and
        // isFull then tells the caller that there is nothing to measure.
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
        // Keeps the highest number of batches of all frames, since the number changes as units
        // come and go.
        drawCalls = std::max(drawCalls, battle.paint());
    }
    state.counters["draw_calls"] = static_cast<double>(drawCalls);
}
BENCHMARK(frameOfACrowdedBattle)->Unit(benchmark::kMillisecond)->Iterations(2000);

// Milliseconds; other work on the machine does not count.
double processorTime() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

// Takes pictures as the renderer does: when they are first seen, and again when they were away for a while. What was
// said to come soon is fetched beside the game.
class Card {
public:
    std::string taken;  // while the last frame waited

    // Call it once per painted frame, as frames are counted here. Drawn pages come first and are
    // fetched if they are not in shown_. Pages announced as coming soon are then entered without a
    // fetch, so they cost nothing when drawn later. Last, pages that were away too long are
    // forgotten.
    void take(const DrawList& list) {
        taken.clear();
        ++frame_;
        for (const DrawList::Batch& batch : list.batches())
            for (std::uint32_t i = 0; i < batch.pageCount; ++i)
                if (TexturePage* page = texturePages().find(batch.pages[i]); page && !page->pieces.empty()) show(*page);
        for (int i = 0; i < texturePages().end(); ++i)
            if (const TexturePage* page = texturePages().find(static_cast<PageId>(i)); page && page->isSoon)
                shown_[page->number] = frame_;
        // A page last shown in frame 10 is still kept in frame 35, as 25 is not more than kIdle,
        // and dropped in frame 36. Drawing it after that counts as a new fetch.
        std::erase_if(shown_, [this](const auto& page) { return frame_ - page.second > kIdle; });
    }

private:
    void show(TexturePage& page) {
        page.isSoon = false;
        if (!shown_.contains(page.number)) {
            // Asking for the pixels is the work to be timed, and DoNotOptimize keeps it from being
            // dropped. The name taken below comes from the first piece, which is why take() passes
            // over pages without pieces.
            benchmark::DoNotOptimize(page.pixels().data());
            page.letGo();
            taken += " " + files::Path(page.pieces[0].file->path).stem().string();
        }
        shown_[page.number] = frame_;
    }

    static constexpr int kIdle = 25;  // frames
    std::map<int, int> shown_;        // pages by number, and when last
    int frame_ = 0;
};

// From the moment when the loading screen goes until the result has been read.
void longestFrameOfABattle(benchmark::State& state, MINI_MAP land) {
    constexpr float kPatience = 900, kResult = 15;  // seconds
    constexpr double kLate = 4;                     // milliseconds
    log::Capture quiet;
    double longest = 0;
    int late = 0;
    for (auto _ : state) {
        World world;
        World::Use use(world);
        PLAYER_SCENE_DATA::SELECTED_MINI_MAP = land;
        startGame(world, SCENE_NAME::GAMEPLAY);
        world.step();
        BattleOptions options;
        options.deck = PLAYER_SCENE_DATA::SLOTS;
        Player player(Side::HOME, options);
        GameManagerController& battle = *GameManagerController::Instance;
        DrawList list;
        Card card;
        // Runs for at most 900 seconds of world time. When the battle is complete at 200, end
        // becomes 215, and since later frames can only ask for a later end, min keeps it there.
        for (double end = kPatience; world.time() < end;) {
            // Read before the step, so the frame in which the battle begins still counts as
            // loading and is left out of the figures.
            const bool isLoading = !battle.Pace.hasBegun();
            const double begin = processorTime();
            world.step();
            const double stepped = processorTime();
            paintWorld(world, list);
            const double painted = processorTime();
            card.take(list);
            const double taken = processorTime();
            if (battle.IsCompleteBattle) end = std::min(end, world.time() + kResult);
            // The player acts after the last clock reading, so his own thinking is not part of the
            // frame; what his orders set off falls into the next one.
            if (battle.Pace.BattleTimeManager.Running && !battle.IsCompleteBattle) player.update(battle);
            if (isLoading) continue;
            longest = std::max(longest, taken - begin);
            // Only late frames get past this line. Each prints its three parts, which add up to
            // the time compared here: 3 ms of step, 1 of painting and 0.5 of pictures make 4.5 and
            // are late.
            if (taken - begin <= kLate) continue;
            ++late;
            std::printf("  %.2f s: step %.1f ms, painting %.1f, pictures %.1f%s\n", world.time(), stepped - begin,
                        painted - stepped, taken - painted, card.taken.c_str());
        }
    }
    state.counters["longest_ms"] = longest;
    state.counters["late"] = late;
}
BENCHMARK_CAPTURE(longestFrameOfABattle, grassland, MINI_MAP::HOLLY)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK_CAPTURE(longestFrameOfABattle, iceberg, MINI_MAP::ICE)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK_CAPTURE(longestFrameOfABattle, smugland, MINI_MAP::SMUG)->Unit(benchmark::kSecond)->Iterations(1);
BENCHMARK_CAPTURE(longestFrameOfABattle, volcano, MINI_MAP::VOLCANO)->Unit(benchmark::kSecond)->Iterations(1);

// A menu with a veteran's profile that has run for two seconds before anyone measures it. The log
// capture is a member, so it already exists when the constructor's body starts the game.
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
        // The cosine takes the list from one end to the other and back, with the position between
        // 0 and 1. A round takes about 628 frames, so 2000 iterations make a little more than
        // three.
        cards.setNormalizedPosition({0, 0.5f + 0.5f * std::cos(way += 0.01f)});
        menu.world.step();
        paintWorld(menu.world, list);
    }
    // Taken from the last frame alone, while the idle menu reports its highest count.
    state.counters["draw_calls"] = static_cast<double>(list.batches().size());
}
BENCHMARK(frameOfScrollingCards)->Unit(benchmark::kMillisecond)->Iterations(2000);

// What the loading screen waits for.
void openingTheMenu(benchmark::State& state) {
    IdleMenu menu;
    for (auto _ : state) {
        // Loading and the step after it are timed together. The same world serves all ten rounds,
        // so each one replaces a menu that is already open.
        menu.world.loadScene(std::string(SCENE_NAME::MENU));
        menu.world.step();
    }
}
BENCHMARK(openingTheMenu)->Unit(benchmark::kMillisecond)->Iterations(10);

}  // namespace

BENCHMARK_MAIN();
