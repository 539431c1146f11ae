// A battle without a device: the model, what is known of its sides, and the pace that answers it. This program is
// linked with nothing else.
#include <gtest/gtest.h>

#include "battle/model/BattlePace.h"
#include "support/HostBattle.h"

TEST(WholeBattle, IsFoughtToItsEndByTheModelAlone) {
    HostBattle battle;
    BattleSides sides;
    sides.setHomeID("1");
    BattlePace pace(sides, [&](const Command& decision) { battle.host.ExcuteCommand(decision); });
    const auto hear = [&](const Command& command) {
        sides.apply(command);
        pace.onCommand(command, battle.chance);
    };
    hear(KingdomJoin(battle.home));
    hear(KingdomJoin(battle.enemy));
    battle.host.ExcuteCommand(Ready{"2", "Second"});

    const auto step = [&] {
        battle.step();
        for (const Command& command : battle.commands()) hear(command);
        pace.update(engine::kStep);
    };
    while (!pace.BattleTimeManager.Running) step();
    battle.host.ExcuteCommand(ReadyToFight{"2"});
    for (int team = 0; !battle.host.IsCompleteBattle && team < 40; ++team) {
        battle.host.ExcuteCommand(SpawnArmy{"1", 0, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT, 1, {-1.5f, 0.5f}});
        battle.host.ExcuteCommand(SpawnArmy{"2", 0, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, 1, {1.5f, 0.5f}});
        for (int i = 0; i < 500; ++i) step();
    }
    EXPECT_NE(sides.home()->HasCastle, sides.enemy()->HasCastle);
    EXPECT_FALSE(pace.BattleTimeManager.Running);
}
