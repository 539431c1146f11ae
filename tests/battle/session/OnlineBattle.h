#pragma once
// Two devices in one process that find each other and play.
#include "battle/session/GameManagerController.h"
#include "battle/session/LocalNetwork.h"
#include "battle/session/NetworkManager.h"
#include "engine/base/Log.h"
#include "names/GameSettings.h"
#include "services/ChangingSettings.h"
#include "services/ISceneLoader.h"

// Remembers how the battle was broken off.
struct TestScreen : IBattleScreenBase {
    void Initialize() override {}
    void ShowDisconnected(bool isWin, std::function<void()>) override { wonByDisconnection = isWin; }
    void ShowEnemySticker(const Sticker& sticker) override { enemySticker = sticker; }
    void LoadingScene(std::string_view) override {}
    std::optional<bool> wonByDisconnection;
    Sticker enemySticker;
};

struct TestDevice : ISceneLoader {
    // addViews runs in the scene of the battle, before it starts.
    TestDevice(LocalNetwork& network, int seed, int ping, std::function<void()> addViews)
        : service(network, world, ping), world({static_cast<std::uint64_t>(seed), {}}), addViews(std::move(addViews)) {
        engine::World::Use use(world);
        ISceneLoader::Instance = this;
        GAME_SETTING::GAME_MODE = GAME_MODE::ONLINE;
        manager = &world.create("NetworkManager").add<NetworkManager>();
        manager->setService(&service);
        manager->ConnectToServer([this](GAME_MODE mode) {
            if (mode == GAME_MODE::ONLINE) LoadingScene(SCENE_NAME::GAMEPLAY);
        });
    }
    // The next battle takes the place of the last one in a moment.
    void LoadingScene(std::string_view) override {
        if (GameManagerController* last = std::exchange(battle, nullptr)) last->object().destroy();
        world.post([this] {
            battle = &world.create("Battle").add<GameManagerController>();
            battle->Screen_GC = &screen;
            if (addViews) addViews();
        });
    }

    TestScreen screen;
    LocalNetwork::Device service;
    engine::World world;
    std::function<void()> addViews;
    NetworkManager* manager = nullptr;
    GameManagerController* battle = nullptr;  // once a match is found
};

struct OnlineBattle {
    explicit OnlineBattle(int pingA = 80, int pingB = 95, std::function<void()> addViews = {})
        : a(network, 1, pingA, addViews), b(network, 2, pingB, addViews) {}

    // Steps both until it holds; false when it does not within so many seconds.
    template <class Condition>
    bool until(Condition condition, float seconds = 60) {
        for (int frame = 0; static_cast<float>(frame) * engine::kStep < seconds; ++frame) {
            if (condition()) return true;
            if (!isCut) network.carry();
            a.world.step();
            b.world.step();
        }
        return condition();
    }
    bool isFighting() const {
        return a.battle && b.battle && a.battle->Pace.isFightOn() && b.battle->Pace.isFightOn();
    }

    bool isCut = false;  // works with a delay only
    engine::log::Capture log;
    LocalNetwork network;
    TestDevice a, b;
};
