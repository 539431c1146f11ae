#pragma once
// A player who has learnt everything and looks for people alone, so that two games on one service find each other.
#include "menu/shell/MatchSearch.h"
#include "menu/shell/Menu.h"
#include "profile/PlayerData.h"

class Meet : public engine::Component {
public:
    // After startGame: brings a new profile that far, and begins the search as soon as the menu is open.
    static void begin(engine::World& world) {
        MatchSearch::IsOnlyForPlayers = true;
        PlayerData& player = *PlayerData::Instance;
        player.LoadPlayerData();
        SavedPlayerData& data = player.PlayerDataFile;
        if (data.Level < kLevel) {
            data.Level = kLevel;
            data.Design_Data = {};  // of the old level
            player.UpdatePlayerData();
        }
        data.IsPassedGamePlayTutorial = data.IsPassedMenuTutorial = true;
        data.DailyDateDayBeginTimeData = world.clock().localNow().endOfDay();  // no gift on the way into the battle
        player.SavePlayerData();
        player.flush();
        engine::SceneObject& object = world.create("Meet");
        object.keep();
        object.add<Meet>();
    }
    void update(float) override {
        IMenuScreen* menu = IMenuScene::Instance ? IMenuScene::Instance->screen() : nullptr;
        if (!menu || menu->IsBlocked() || !menu->GetTabStartBattleGUI()) return;
        menu->GetTabStartBattleGUI()->OnBtnStarBattleOnlinePressed();
        object().destroy();
    }

private:
    static constexpr int kLevel = 3;  // from which on players meet players
};
