#pragma once
// Two friends who open the same link fight each other at once, each with what he has. After that everything is as if
// they had come by themselves: a new player's lessons, and the news of the menu.
#include "battle/session/GameManagerController.h"
#include "engine/base/Text.h"
#include "menu/shell/ConnectionDialogs.h"
#include "menu/shell/FriendsWord.h"
#include "menu/shell/MatchSearch.h"
#include "menu/shell/Menu.h"
#include "names/GameSettings.h"
#include "profile/PlayerData.h"
#include "services/ISceneLoader.h"

class Meet : public engine::Component {
public:
    // Together with startGame: searches as soon as the menu is open. What comes between, such as a line that fails or a
    // phone that takes too long, only makes it search again. It ends, and says so, when the two fight, or when the
    // player himself has cancelled it.
    static void begin(engine::World& world, const std::string& word = "", Action end = nullptr) {
        MatchSearch::IsMeeting = true;
        MatchSearch::MeetingWord = friendsWord(word);
        engine::SceneObject& object = world.create("Meet");
        object.keep();
        object.add<Meet>().end_ = std::move(end);
    }
    void update(float) override {
        if (GameManagerController* battle = GameManagerController::Instance) return await(*battle);
        IMenuScreen* menu = IMenuScene::Instance ? IMenuScene::Instance->screen() : nullptr;
        IHomeTab* home = menu ? menu->GetTabStartBattleGUI() : nullptr;
        if (!home) return;
        if (home->IsSearchingBattle()) {
            isSearching_ = true;
            isFree_ = !IMenuScene::Instance->CheckEnoughStaminaForBattle();
        } else if (isSearching_) {
            end();
            goOn();
        } else if (menu->dialogs()->IsShown()) {
            isAsked_ = true;
        } else if (menu->IsBlocked()) {
            for (LostConnectionDialog* dialog : world().findAll<LostConnectionDialog>())
                if (dialog->IsActive && hasBeenRead()) dialog->OnRetryBtnTouch();
        } else {
            read_ = 0;
            if (std::exchange(isAsked_, false)) {  // and wants no battle
                end();
                goOn();
            } else if (isFree_) {
                home->OnBtnStartBattleOnlinePressedWithoutCheckStamina();
            } else {
                home->OnBtnStarBattleOnlinePressed();
            }
        }
    }
    void paused(bool) override { isSearching_ = false; }  // the menu ends a search then

private:
    static constexpr float kReading = 3;  // seconds for what is written on the screen

    void await(GameManagerController& battle) {
        isSearching_ = false;
        if (!battle.Pace.isFightOn()) return;
        // Those who came without a word have one from now on, which nobody else can have.
        const auto [one, other] = std::minmax(battle.Sides.homeID(), battle.Sides.enemy()->ClientID);
        if (MatchSearch::MeetingWord->empty()) MatchSearch::MeetingWord = engine::join(one, 'x', other);
        end();
    }
    void end() {
        MatchSearch::IsMeeting = false;
        object().destroy();
        if (end_) end_();
    }
    // What the menu has kept.
    static void goOn() {
        const SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
        if (profile.IsPassedGamePlayTutorial && profile.IsPassedMenuTutorial)
            IMenuScene::Instance->VertifyFirebaseProcessing();
        else
            ISceneLoader::open(SCENE_NAME::MENU);
    }
    bool hasBeenRead() {
        read_ += engine::kStep;
        if (read_ < kReading) return false;
        read_ = 0;
        return true;
    }

    Action end_;
    bool isSearching_ = false;
    bool isAsked_ = false;  // whether he fights with too little energy
    bool isFree_ = false;   // he does
    float read_ = 0;
};
