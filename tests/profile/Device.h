#pragma once
// A device with a profile, for tests. Starting a second one with the same folder is a restart of the game.
#include "profile/AchievementManagerController.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"

struct Device {
    explicit Device(engine::files::Path folder = {}) : world(engine::World::Options{.dataFolder = std::move(folder)}) {
        player.LoadPlayerData();
        player.InitializePlayerDeckData();
    }
    // What a restart would find.
    SavedPlayerData saved() const {
        player.flush();
        return GameDataHelper::LoadPlayerData().value();
    }

    engine::World world;
    engine::World::Use use{world};
    engine::Clock& clock = world.clock();
    engine::SceneObject& services = world.create("Services");
    PlayerData& player =
        (clock.set(engine::DateTime::of(2024, 5, 14, 12), engine::TimeSpan::hours(2)), services.add<PlayerData>());
    AchievementManagerController& achievements = services.add<AchievementManagerController>();
};
