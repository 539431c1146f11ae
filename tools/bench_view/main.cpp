// Processor time of a battle with 100 units on the field and everything that is shown of it, without a graphics card.
#include <benchmark/benchmark.h>

#include "app/Game.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/core/GameManagerController.h"
#include "battle/core/NetworkServerController.h"
#include "engine/Drawable.h"
#include "engine/Log.h"
#include "foundation/GameSettings.h"
#include "foundation/UnitClass.h"

using namespace engine;

namespace {

class CrowdedBattle {
public:
    CrowdedBattle() {
        startGame(world);
        GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
        world.loadScene(std::string(SCENE_NAME::GAMEPLAY));
        while (units() < kUnits) step();
    }
    void step() {
        GameManagerController* battle = GameManagerController::Instance;
        if (battle && battle->Pace.BattleTimeManager.Running && units() < kUnits)
            for (BattleSide* side : {battle->Sides.home(), battle->Sides.enemy()}) deploy(*battle, *side);
        world.step();
    }
    std::size_t paint() {
        paintWorld(world, list_);
        return list_.batches().size();
    }

private:
    static constexpr int kUnits = 100;

    int units() const {
        int count = 0;
        if (KingdomManagerClient* views = KingdomManagerClient::current())
            for (ClientKingdom* side : {views->HomeKingdom(), views->EnemyKingdom()})
                if (side)
                    for (ClientTeamSoldier* team : side->Army) count += static_cast<int>(team->Soldiers.size());
        return count;
    }
    void deploy(GameManagerController& battle, const BattleSide& side) {
        const UnitClass* unit;
        do unit = &unitClass(static_cast<SOLDIER_CLASS>(dice_.below(1, enumCount<SOLDIER_CLASS>)));
        while (!unit->isCard());
        float x = dice_.real(0.6f, 2.2f) * (side.IsHome ? -1.0f : 1.0f), y = dice_.real(-1.8f, 1.6f);
        battle.NetworkServer_GC->ExecuteOnHost(
            {COMMAND_ID::SPAWN_ARMY, {side.ClientID, 0, unit->Race, unit->Class, 1, x, y, 0.0f}});
    }

    log::Capture quiet_;
    World world;
    World::Use use_{world};
    DrawList list_;
    Random dice_{7};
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

}  // namespace

BENCHMARK_MAIN();
