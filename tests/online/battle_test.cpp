// Two games meet through a real server and fight a whole battle, over a road that delays, stalls and cuts.
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "app/Game.h"
#include "battle/model/HostServerGameManager.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "battle/session/PlayerOrders.h"
#include "online/client/CurrentWire.h"
#include "online/client/NetworkWire.h"
#include "profile/GameDataHelper.h"
#include "server/Processes.h"
#include "tools/brakmoor/Meet.h"

namespace {

struct Game {
    Game(const std::string& address, std::uint64_t seed) : world({.seed = seed}) {
        engine::World::Use use(world);
        online::currentWire = std::make_shared<online::NetworkWire>(world, address);
        startGame(world);
        Meet::begin(world);
    }
    GameManagerController* battle() {
        engine::World::Use use(world);
        return GameManagerController::Instance;
    }
    const SavedPlayerData& profile() {
        engine::World::Use use(world);
        return PlayerData::Instance->PlayerDataFile;
    }
    // What it keeps of the battle.
    std::vector<std::string> record() {
        engine::World::Use use(world);
        const auto saved = GameDataHelper::LoadDataCommandById(1);
        return saved ? saved->BattleData : std::vector<std::string>();
    }
    engine::World world;
};

class OnlineGames : public testing::Test {
protected:
    // Three times as fast as life, for 60 seconds of it at most.
    template <class Condition>
    bool until(Condition condition) {
        // On a busy machine slower, but never faster: the line would have no time to answer.
        auto next = std::chrono::steady_clock::now();
        for (int frame = 0; frame < 9000; ++frame) {
            if (condition()) return true;
            a.world.step();
            b.world.step();
            next = std::max(next, std::chrono::steady_clock::now()) + std::chrono::microseconds(6667);
            std::this_thread::sleep_until(next);
        }
        return false;
    }
    bool run(float seconds) {
        const double end = a.world.time() + seconds;
        return until([&] { return a.world.time() >= end; });
    }
    bool deploy(Game& game, float x) {
        engine::World::Use use(game.world);
        const CharacterSoldierKind& card = PLAYER_SCENE_DATA::SLOTS.get()[0];
        return deployArmy(*game.battle(), card.SoldierRace, card.SoldierClass, {x, 0.5f});
    }

    engine::files::TemporaryFolder data;
    ServerProcess server{{"--data", data.path().string()}};
    Proxy road{{{"", server.port()}}, 20};
    Game a{road.address(), 1}, b{road.address(), 2};
};

}  // namespace

TEST_F(OnlineGames, PlayOneBattleToItsEnd) {
    ASSERT_NE(server.port(), 0);
    ASSERT_TRUE(until(
        [&] { return a.battle() && b.battle() && a.battle()->Pace.isFightOn() && b.battle()->Pace.isFightOn(); }));
    Game &host = a.battle()->GetIsHost() ? a : b, &guest = a.battle()->GetIsHost() ? b : a;
    ASSERT_FALSE(guest.battle()->GetIsHost());
    const std::string hostID = host.battle()->GetClientID(), guestID = guest.battle()->GetClientID();

    int ofHost = 0, ofGuest = 0;  // teams
    for (int round = 0; round < 6; ++round) {
        ofHost += deploy(host, -2);
        ofGuest += deploy(guest, -2);
        run(2);
        if (round % 3 == 0) road.cut();
        road.isStalled = round % 3 == 1;
        run(2);
        road.isStalled = false;
    }
    run(6);
    ASSERT_FALSE(a.battle()->IsCompleteBattle || b.battle()->IsCompleteBattle);
    EXPECT_GT(ofHost, 1);
    EXPECT_GT(ofGuest, 1);

    // The host's castle falls; the last news goes out while the line is cut.
    road.cut();
    {
        engine::World::Use use(host.world);
        host.battle()->host()->GetKingdom(hostID)->GetMainPillar().IBattleObjectInjure(
            {.Power = 100'000, .Attacker = {guestID, 0, 0}});
    }
    ASSERT_TRUE(until([&] { return a.battle()->IsCompleteBattle && b.battle()->IsCompleteBattle; }));
    run(8);
    // What came in the very frame of the end, one of them may have kept and the other not.
    std::vector<std::string> hosts = host.record(), guests = guest.record();
    const std::size_t common = std::min(hosts.size(), guests.size());
    EXPECT_GT(common, 100u);
    EXPECT_LE(std::max(hosts.size(), guests.size()), common + 2);
    for (std::size_t i = 0; i + 1 < common; ++i) ASSERT_EQ(hosts[i], guests[i]) << i << " of " << common;
    EXPECT_EQ(std::pair(host.profile().TotalWin, host.profile().TotalLose), std::pair(0u, 1u));
    EXPECT_EQ(std::pair(guest.profile().TotalWin, guest.profile().TotalLose), std::pair(1u, 0u));
}
