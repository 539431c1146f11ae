// A battle of the history is shown again.
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/screen/ReplayBattleController.h"
#include "names/GameSettings.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"
#include "support/Road.h"

namespace {

class Replay : public Road {
protected:
    // What both players see of the field when the castle has fallen.
    std::string field() {
        std::string seen;
        for (ClientKingdom* kingdom : {KingdomManagerClient::current()->HomeKingdom(),
                                       KingdomManagerClient::current()->GetKingdom(AIManager::ClientID)}) {
            const BattleSide& side = kingdom->side();
            seen += join(side.Name, " level ", side.Level, " score ", side.Scores, " castle ",
                         kingdom->GetMainCastle()->GetCurrentHp(), " wall ", kingdom->GetWall()->GetCurrentHp(), "; ");
        }
        return seen;
    }
    void recordABattle() {
        begin(SCENE_NAME::GAMEPLAY);
        world.step();
        ASSERT_TRUE(comes([&] { return battle().Pace.BattleTimeManager.BattleTime > 40; }, 60));
        destroyTheirCastle();
        ASSERT_TRUE(comes([&] { return battle().IsCompleteBattle; }));
        end = field();
        world.run(1);
        PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = GameDataHelper::LoadDataBattleResults().front().number;
    }
    void open() {
        LoadingController::Instance->LoadingScene(SCENE_NAME::REPLAY);
        begins();
    }
    void begins() {
        world.run(0.5f);  // the loading screen is over everything
        ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::REPLAY); }));
    }
    std::string end;
};

}  // namespace

TEST_F(Replay, EndsAsTheBattleDidAtEverySpeedAndChangesNothing) {
    recordABattle();
    const SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
    const std::string before = json::toText(profile);
    const std::size_t battles = GameDataHelper::LoadDataBattleResults().size();
    open();
    for (int speed : {1, 2}) {
        if (speed == 2) {
            world.run(1);
            player::press("ReplayAgainBtn");
            begins();
            player::press("SpeedBtn");
        }
        EXPECT_EQ(world.timeScale(), static_cast<float>(speed));
        ASSERT_TRUE(comes([&] { return battle().Pace.BattleTimeManager.BattleTime > 5; }));

        player::press("PauseBtn");
        const int frame = ReplayBattleController::Instance->KeyFrameIndex;
        for (int i = 0; i < 50; ++i) world.step();
        EXPECT_EQ(ReplayBattleController::Instance->KeyFrameIndex, frame);
        player::press("PlayBtn");
        if (speed == 2) player::press("SpeedBtn");

        ASSERT_TRUE(comes([&] { return battle().IsCompleteBattle; }, 200));
        EXPECT_EQ(field(), end);
        ASSERT_TRUE(comes([&] { return world.find("ReplayCloseBtn"); }));
    }
    world.run(1);
    player::press("ReplayCloseBtn");
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::MENU); }));
    EXPECT_EQ(json::toText(profile), before);
    EXPECT_EQ(GameDataHelper::LoadDataBattleResults().size(), battles);
}

TEST_F(Replay, ADamagedRecordSaysSoAndLeadsBack) {
    begin();
    PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = 12345;
    open();
    world.run(1);
    EXPECT_EQ(player::text("ContentTxt"), "THIS BATTLE CANNOT BE SHOWN AGAIN");
    player::press("OkBtn");
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::MENU); }));
}
