#pragma once
// A player who has learnt everything and looks for people alone, so that two games on one service find each other.
#include "battle/session/GameManagerController.h"
#include "menu/shell/ConnectionDialogs.h"
#include "menu/shell/MatchSearch.h"
#include "menu/shell/Menu.h"
#include "profile/PlayerData.h"

class Meet : public engine::Component {
public:
    // After startGame: brings a new profile that far, and searches as soon as the menu is open. What comes between,
    // such as a line that fails or a phone that takes too long, only makes it search again. It ends when the two fight,
    // or when the player himself has cancelled it.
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
        if (GameManagerController* battle = GameManagerController::Instance) return await(*battle);
        IMenuScreen* menu = IMenuScene::Instance ? IMenuScene::Instance->screen() : nullptr;
        IHomeTab* home = menu ? menu->GetTabStartBattleGUI() : nullptr;
        if (!home) return;
        if (home->IsSearchingBattle()) {
            isSearching_ = true;
        } else if (isSearching_) {
            object().destroy();
        } else if (menu->IsBlocked()) {
            for (LostConnectionDialog* dialog : world().findAll<LostConnectionDialog>())
                if (dialog->IsActive && hasBeenRead()) dialog->OnRetryBtnTouch();
        } else {
            read_ = 0;
            home->OnBtnStarBattleOnlinePressed();
            // He has no energy left, and is asked to buy some.
            if (!home->IsSearchingBattle() && menu->dialogs()->IsDialogActive()) object().destroy();
        }
    }
    void paused(bool) override { isSearching_ = false; }  // the menu ends a search then

private:
    static constexpr int kLevel = 3;      // from which on players meet players
    static constexpr float kReading = 3;  // seconds for what is written on the screen

    void await(GameManagerController& battle) {
        isSearching_ = false;
        if (battle.Pace.hasBegun()) return object().destroy();
        if (battle.IsCompleteBattle && hasBeenRead()) battle.LeaveToMenu();  // the other one has gone meanwhile
    }
    bool hasBeenRead() {
        read_ += engine::kStep;
        if (read_ < kReading) return false;
        read_ = 0;
        return true;
    }

    bool isSearching_ = false;
    float read_ = 0;
};
