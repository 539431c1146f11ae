#include "server/RecordedBattle.h"

#include "battle/session/OnlineBattle.h"
#include "tools/battle/Player.h"

Recording recordBattle(int seed) {
    Recording sayings;
    OnlineBattle online;
    online.until([&] { return online.isFighting(); });
    double time = 0;
    online.network.onCall = [&](int player, const std::string&, const std::vector<std::string>& arguments) {
        if (!arguments.empty()) sayings.push_back({time, player == 1 ? 0 : 1, arguments.back()});
    };
    BattleOptions options;
    options.seed = static_cast<std::uint64_t>(seed);
    Player anna(Side::HOME, options);
    ++options.seed;
    Player ben(Side::HOME, options);
    for (int frame = 0; !online.a.battle->IsCompleteBattle && time < 600; time = ++frame * engine::kStep) {
        for (auto [device, player] : {std::pair(&online.a, &anna), std::pair(&online.b, &ben)}) {
            engine::World::Use use(device->world);
            player->update(*device->battle);
        }
        online.a.world.step();
        online.b.world.step();
    }
    return sayings;
}
