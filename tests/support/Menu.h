#pragma once
// The whole menu on a device with a profile, as a player finds it:
//
//   Menu menu;                         // a guest with 5 cards, who has learnt to play
//   menu.player.PlayerDataFile.Money = 100;
//   menu.open();
//   player::press("Shop");
#include "engine/templates/Template.h"
#include "menu/shell/Menu.h"
#include "profile/Device.h"
#include "support/Player.h"

struct Menu : Device {
    using Device::Device;
    bool isTaught = true;  // has passed both lessons
    bool hasGift = false;  // a daily reward waits, and shows itself
    void open() {
        if (!hasGift) player.PlayerDataFile.DailyDateDayBeginTimeData = clock.localNow().endOfDay();
        if (isTaught)
            player.PlayerDataFile.IsPassedGamePlayTutorial = player.PlayerDataFile.IsPassedMenuTutorial = true;
        engine::useSceneFiles(world);
        world.loadScene("Menu");
        world.run(0.1f);
    }
    IMenuScreen& screen() { return *IMenuScene::Instance->screen(); }
};
