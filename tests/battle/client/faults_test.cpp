// A mistake in one part of a battle is logged by name and costs that part alone.
#include <gtest/gtest.h>

#include "battle/client/ClientSoldier.h"
#include "battle/client/ShownBattle.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/model/ServerSoldier.h"
#include "battle/session/OuterDelayMethodController.h"

namespace {

// Nothing in this test fills Instance, so reaching through it is the mistake that the broken shot
// and the broken call make. The log is expected to name the type: "there is no Lost".
struct Lost {
    static inline engine::Singleton<Lost> Instance;
    int place = 0;
};

// The view stays empty, so each update fails when it reaches through it.
struct BrokenUnit : ServerSoldier {
    void UpdateSoldier(float) override { view->setEnabled(false); }
    engine::Ref<ClientSoldier> view;
};

struct Shot : IFreeGameObject {
    explicit Shot(bool isBroken) : isBroken(isBroken) {}
    void IUpdate(float) override { way += isBroken ? Lost::Instance->place : 1; }
    void IDestroy(float) override {}
    bool CanDestroy() const override { return false; }
    bool isBroken;
    int way = 0;
};

}  // namespace

TEST(Faults, LeaveTheRestOfTheBattleAlive) {
    ShownBattle shown;
    HostServerGameManager& host = *shown.battle.host();
    for (const BattleSide* side : {shown.battle.Sides.home(), shown.battle.Sides.enemy()})
        host.CreateNewServerKingdom(*side);
    ServerKingdom& kingdom = *host.ServerKingdoms[0];
    ServerTeamSoldier& team = *kingdom.AddNewArmy(SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, 1, {-1, 0.5f});
    BrokenUnit unit;
    unit.Initialize(team.Soldiers[0]->Design_Data, team, 1);
    // The broken unit goes in front, so it fails before the healthy one, now at index 1, has its
    // turn.
    team.Soldiers.insert(team.Soldiers.begin(), &unit);
    kingdom.collectPlaces();
    team.SetFightState(false);
    const engine::Vec3 before = team.Soldiers[1]->GetPosition();

    Shot broken(true), whole(false);
    // The broken shot comes first here too; whole moves on only if the loop outlives the failure.
    shown.battle.IFreeGameObjetList = {&broken, &whole};
    int called = 0;
    shown.battle.OuterDelayMethod_GC->AddNewDelayMethod([] { ++Lost::Instance->place; }, 0);
    shown.battle.OuterDelayMethod_GC->AddNewDelayMethod([&] { ++called; }, 0);

    const int failures = engine::log::failureCount();
    shown.world.run(0.5f);
    // Half a second is 25 frames. The unit and the shot fail once in each, which makes 50, and the
    // delayed call fails once: 51.
    EXPECT_EQ(engine::log::failureCount() - failures, 51);  // the call, and the others in every frame
    EXPECT_GT(team.Soldiers[1]->GetPosition().x, before.x);
    EXPECT_EQ(whole.way, 25);
    EXPECT_EQ(called, 1);
    EXPECT_TRUE(shown.log.contains("SWORDMAN: there is no ClientSoldier"));
    EXPECT_TRUE(shown.log.contains("free object: there is no Lost"));
    EXPECT_TRUE(shown.log.contains("delayed call: there is no Lost"));
    // Both shots are locals that are destroyed before shown, so the battle has to forget their
    // addresses first.
    shown.battle.IFreeGameObjetList.clear();
}
