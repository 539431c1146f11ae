// Two players see the same battle, each with his own side on the left.
#include <gtest/gtest.h>

#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/ClientSoldier.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FakingHostHelper.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/session/BattleRecord.h"
#include "battle/session/OnlineBattle.h"
#include "battle/session/PlayerOrders.h"
#include "engine/base/Files.h"
#include "engine/templates/Template.h"
#include "names/BattlePositions.h"
#include "support/PeerMessages.h"

namespace {

// The cast is to a reference, so a battle with other views ends in an exception and not in a null
// pointer.
const KingdomManagerClient& views(const TestDevice& device) {
    return dynamic_cast<const KingdomManagerClient&>(*device.battle->Client_GC);
}

// A side's units as a device shows them: ids and states, and their places as the first device sees them.
struct Shown {
    // One line for each unit: team and soldier id, the state of the team, then that of the unit.
    std::string states;
    std::vector<engine::Vec2> places;
};
// Pass 1 as mirror for the first device and -1 for the second, which sees the field turned round:
// a unit that it shows at x = -1.5 is at 1.5 for the first.
Shown shown(const TestDevice& device, const std::string& clientID, float mirror) {
    Shown all;
    const ClientKingdom& side = *views(device).GetKingdom(clientID);
    for (const ClientTeamSoldier* team : side.Army)
        for (const ClientSoldier* unit : team->Soldiers) {
            all.states += engine::join(team->TeamID, '.', unit->SoldierID, ' ', team->State, ' ', unit->State, '\n');
            // Its state is already in the text, and only the place is left out. The places can
            // therefore be fewer than the lines, and index i means the same unit on both devices
            // only while the states agree.
            if (unit->State == SOLDIER_STATE::DEPLOY) continue;  // falls at its own moment on each device
            all.places.push_back(unit->GetShownPlace().xy() * engine::Vec2{mirror, 1});
        }
    return all;
}

TEST(TwoDevices, ShowTheSameBattleFromBothSides) {
    OnlineBattle online(80, 95, [] { engine::load<engine::Template>("layouts/battle/views")->spawn(); });
    ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
    for (TestDevice* device : {&online.a, &online.b}) {
        // Orders and spawned objects belong to the current world, so it has to be that of the
        // device whose battle is acted on.
        engine::World::Use use(device->world);
        // Both players deploy at x = -1 in their own view, on the left of their own screens.
        ASSERT_TRUE(deployArmy(*device->battle, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, {-1, 0.5f}));
        EXPECT_EQ(views(*device).HomeKingdom()->GetWall()->object().position().x, PRE_DEFINE_POSITION::BLUE_WALL_POS_X)
            << "where its fence stands";
        EXPECT_LT(views(*device).HomeKingdom()->Army[0]->object().position().x, 0);
        EXPECT_GT(views(*device).EnemyKingdom()->Army[0]->object().position().x, 0);
    }

    bool hasMet = false;
    for (int second = 0; second < 25; ++second) {
        // The condition is never true, so this simply lets both devices run for one second.
        online.until([] { return false; }, 1);
        for (const std::string& side : {online.a.battle->GetClientID(), online.b.battle->GetClientID()}) {
            // Both hear of everything, a moment apart.
            EXPECT_TRUE(
                online.until([&] { return shown(online.a, side, 1).states == shown(online.b, side, -1).states; }, 0.5f))
                << "second " << second << ", side " << side << "\n"
                << shown(online.a, side, 1).states << "\n"
                << shown(online.b, side, -1).states;
            // Read again after the wait, as both devices have moved on meanwhile. If the states
            // still differ, the lists may have different lengths, hence the smaller one as the
            // limit.
            Shown a = shown(online.a, side, 1), b = shown(online.b, side, -1);
            for (std::size_t i = 0; i < std::min(a.places.size(), b.places.size()); ++i)
                EXPECT_LT(distance(a.places[i], b.places[i]), 0.2f) << "second " << second << ", unit " << i;
            // Without a fight the test would have compared nothing but marching units.
            hasMet = hasMet || a.states.find("ATTACK") != std::string::npos;
        }
    }
    EXPECT_TRUE(hasMet);
}

// The other player's program may say anything at any time.
TEST(TwoDevices, NoBattleBeginsOrEndsBeforeBothSidesAreThere) {
    OnlineBattle online(80, 95, [] { engine::load<engine::Template>("layouts/battle/views")->spawn(); });
    ASSERT_TRUE(online.until([&] { return online.b.battle && online.b.battle->IsSetUp; }));
    GameManagerController& guest = *online.b.battle;
    // The test needs the moment when the guest's battle is set up but does not know its sides yet;
    // later the two commands would prove nothing.
    ASSERT_FALSE(guest.Sides.home());
    {
        engine::World::Use use(online.b.world);
        // Both commands go straight into the guest's battle and speak of sides that it has not
        // met. The real battle must still begin afterwards, and the early end must not have been
        // remembered.
        guest.OnExecuteCommands(1, BattleReady{"A", "B"});
        guest.OnExecuteCommands(1, BattleOver{"1", 0, "2", 2});
    }
    EXPECT_TRUE(online.until([&] { return online.isFighting(); }));
    EXPECT_FALSE(guest.IsCompleteBattle);
}

// Everything that the fuzzer starts from or has found; a guest can be told of a fallen castle, and then of an upgrade.
TEST(TwoDevices, OutliveWhateverTheOtherOneSays) {
    const std::string folder = "tools/fuzz_message/seeds/";
    for (const std::string& seed : engine::files::list(folder)) {
        SCOPED_TRACE(seed);
        // Each seed gets a new pair of devices, so what one message leaves behind cannot hide or
        // cause a failure of the next seed.
        OnlineBattle online(1, 2, [] { engine::load<engine::Template>("layouts/battle/views")->spawn(); });
        ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
        // Counted once the fight has begun, so that only what follows the messages is compared.
        const int failures = engine::log::failureCount();
        for (const std::string& line : engine::split(engine::files::read(folder + seed).value(), '\n')) {
            sendMessages(online, line);
            online.until([] { return false; }, 2);
        }
        EXPECT_EQ(engine::log::failureCount(), failures);
    }
}

// The guest's views know where everybody stands; the snapshots of both models say the same.
TEST(TwoDevices, TheGuestTakesOverAndTheBattleGoesOn) {
    OnlineBattle online(80, 95, [] { engine::load<engine::Template>("layouts/battle/views")->spawn(); });
    ASSERT_TRUE(online.until([&] { return online.isFighting(); }));
    for (TestDevice* device : {&online.a, &online.b}) {
        engine::World::Use use(device->world);
        ASSERT_TRUE(deployArmy(*device->battle, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, {-1, 0.5f}));
    }
    online.until([] { return false; }, 4);
    // Taken right before the guest takes over. From here on only the guest's world is stepped, so
    // both snapshots speak of the same moment.
    KingdomManagerJSONData lost = online.a.battle->host()->GetHostNetworkData();

    // Stays in force to the end of the test, since everything that follows happens on the guest's
    // device.
    engine::World::Use use(online.b.world);
    GameManagerController& battle = *online.b.battle;
    battle.object().add<FakingHostHelper>();
    battle.BuildNewClientHost();
    ASSERT_TRUE(battle.GetIsHost());
    KingdomManagerJSONData found = battle.host()->GetHostNetworkData();
    int units = 0;
    for (const KingdomJSONData& was : lost.Kingdoms) {
        // Kingdoms are matched by their id, but teams and soldiers by index, so the new host has
        // to keep their order.
        const KingdomJSONData& is = *std::ranges::find(found.Kingdoms, was.ClientID, &KingdomJSONData::ClientID);
        EXPECT_EQ(is.Pillars[0].CurrentHp, was.Pillars[0].CurrentHp);
        ASSERT_EQ(is.TeamSoldiers.size(), was.TeamSoldiers.size());
        for (std::size_t t = 0; t < was.TeamSoldiers.size(); ++t) {
            ASSERT_EQ(is.TeamSoldiers[t]->soldiers.size(), was.TeamSoldiers[t]->soldiers.size());
            for (std::size_t s = 0; s < was.TeamSoldiers[t]->soldiers.size(); ++s, ++units) {
                const SoldierJSONData &unitWas = *was.TeamSoldiers[t]->soldiers[s],
                                      &unitIs = *is.TeamSoldiers[t]->soldiers[s];
                EXPECT_EQ(unitIs.SoldierID, unitWas.SoldierID);
                // The guest sees the field turned round, yet no mirror is applied here: the new
                // host must give places the way the lost one did. They come from what its views
                // showed, hence the wide tolerance.
                EXPECT_NEAR(unitIs.PositionX, unitWas.PositionX, 20);
                EXPECT_NEAR(unitIs.PositionY, unitWas.PositionY, 20);
            }
        }
    }
    // Shows that the loops above have compared real units and not empty lists.
    EXPECT_GT(units, 6);

    // Nobody sends anything any more. Its player, still on the left of his screen, wins with what he has.
    const std::string& home = battle.GetClientID();
    // At 50 frames a second this is five minutes at most. An army is ordered in every frame and
    // the answer ignored, because not every order has to be accepted.
    for (int frame = 0; frame < 300 * 50 && !battle.IsCompleteBattle; ++frame) {
        deployArmy(battle, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, {-0.5f, 0.5f});
        online.b.world.step();
    }
    EXPECT_TRUE(battle.IsCompleteBattle);
    EXPECT_TRUE(battle.Sides.find(home)->HasCastle);
    EXPECT_FALSE(takeBattleData(battle).IsHost);  // a replay stands on the same side
}

}  // namespace
