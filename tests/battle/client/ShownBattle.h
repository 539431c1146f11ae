/*
 * Builds a battle for a test, ready to take commands: the player is loaded, the views are spawned,
 * the manager is set up as host, and the local client and a second one with the ID 10 join, both
 * with the player's own deck. From then on a test feeds it commands through tell and moves time on
 * with world.
 */
#pragma once
// A battle that is shown, with both sides on the field; what happens in it comes from the test.
#include "battle/client/KingdomManagerClient.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "engine/base/Log.h"
#include "engine/templates/Template.h"
#include "profile/PlayerData.h"

struct ShownBattle {
    explicit ShownBattle(IBattleScreenBase* screen = nullptr) {
        player.LoadPlayerData();
        battle.Screen_GC = screen;
        engine::load<engine::Template>("layouts/battle/views")->spawn();
        world.step();
        battle.NetworkServer_GC->SetUpHostServerGameManager(NETWORK_ROLE::HOST);
        for (const std::string& id : {battle.GetClientID(), std::string("10")}) {
            KingdomJoin join;
            join.ClientID = id;
            join.Name = "Player " + id;
            join.Announce = "I am " + id;
            join.TrophyScore = id == "10" ? 10 : 1000;
            join.Deck = PLAYER_SCENE_DATA::SLOTS;
            join.MiniMap = id == "10" ? MINI_MAP::VOLCANO : MINI_MAP::HOLLY;
            tell(join);
        }
        tell(BattleReady{"A", "B"});
        world.run(0.1f);
    }
    void tell(const Command& command) { battle.OnExecuteCommands(1, command); }
    KingdomManagerClient& views() const { return *KingdomManagerClient::current(); }

    // Declared in the order they are needed: world has to exist and be in use before the two
    // components are created in it.
    engine::log::Capture log;
    engine::World world;
    engine::World::Use use{world};
    PlayerData& player = world.create("PlayerData").add<PlayerData>();
    GameManagerController& battle = world.create("Battle").add<GameManagerController>();
};
