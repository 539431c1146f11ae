// A battle of the history is shown again.
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientPillar.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/screen/ReplayBattleController.h"
#include "engine/base/Log.h"
#include "names/GameSettings.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"
#include "support/Road.h"

namespace {

// A test first gets a record, by recordABattle(), oldBattle() or keep(), each of which also
// selects it through REPLAY_BATTLE_ID. Then open() shows the selected one, and the test compares
// what the replay ends with to what was noted before.
class Replay : public Road {
protected:
    // What both players see of the field when the castle has fallen.
    std::string field() {
        std::string seen;
        const KingdomManagerClient& views = *KingdomManagerClient::current();
        // Home stands first and each side closes with "; ". The test of the guest cuts the text at
        // the first semicolon, so the order and the ending must stay as they are.
        for (ClientKingdom* kingdom : {views.HomeKingdom(), views.EnemyKingdom()}) {
            const BattleSide& side = kingdom->side();
            seen += join(side.Name, " level ", side.Level, " score ", side.Scores, " castle ",
                         kingdom->GetMainCastle()->GetCurrentHp(), " wall ", kingdom->GetWall()->GetCurrentHp(), "; ");
        }
        return seen;
    }
    // Lets the battle run past the given seconds, fells one castle and notes the field in end as
    // soon as the battle is complete. The number for the replay is taken from the front of the
    // list of results, after one more second.
    void recordABattle(float seconds, bool isWon = true) {
        begin(SCENE_NAME::GAMEPLAY);
        world.step();
        ASSERT_TRUE(comes([&] { return battle().Pace.BattleTimeManager.BattleTime > seconds; }));
        isWon ? destroyTheirCastle() : destroyOwnCastle();
        ASSERT_TRUE(comes([&] { return battle().IsCompleteBattle; }));
        end = field();
        world.run(1);
        PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = GameDataHelper::LoadDataBattleResults().front().number;
    }
    // Each folder of tests/saves was written by a program of its time.
    SavedBattleData oldBattle() {
        // The files are copied before begin(), so that the game starts with them in its folder.
        std::filesystem::copy("tests/saves/1", world.dataFolder(), std::filesystem::copy_options::recursive);
        begin();
        PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = 1;
        return *GameDataHelper::LoadDataCommandById(1);
    }
    // Writes the record as the commands of battle number and selects it. An existing folder is no
    // error for create_directory, so the default 1 replaces the commands of the battle that stands
    // there.
    void keep(const SavedBattleData& record, int number = 1) {
        const files::Path folder = world.dataFolder() / text(number);
        std::filesystem::create_directory(folder);
        SaveGameHelper::SaveGame(record, folder / "datacommands", PACKING::COMPRESSED);
        PLAYER_SCENE_DATA::REPLAY_BATTLE_ID = number;
    }
    void open() {
        LoadingController::Instance->LoadingScene(SCENE_NAME::REPLAY);
        begins();
    }
    // After ReplayAgainBtn the old scene bears the same name as the new one. Without the half
    // second the wait could be over before the new one has begun.
    void begins() {
        world.run(0.5f);  // the loading screen is over everything
        ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::REPLAY); }));
    }
    std::string end;
};

}  // namespace

TEST_F(Replay, EndsAsTheBattleDidAtEverySpeedAndChangesNothing) {
    recordABattle(40);
    const float length = battle().Pace.BattleTimeManager.BattleTime;
    // A reference to the living profile, while before is a text copy of it. The comparison after
    // the return to the menu therefore sees whatever the replays have changed.
    const SavedPlayerData& profile = PlayerData::Instance->PlayerDataFile;
    const std::string before = json::toText(profile);
    const std::size_t battles = GameDataHelper::LoadDataBattleResults().size();
    open();
    // The first pass takes the replay as it opens, at speed 1. The second begins it again from its
    // end and presses SpeedBtn for 2.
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
        // While paused, fifty steps of the world must not move the index of the key frame.
        const int frame = ReplayBattleController::Instance->KeyFrameIndex;
        for (int i = 0; i < 50; ++i) world.step();
        EXPECT_EQ(ReplayBattleController::Instance->KeyFrameIndex, frame);
        player::press("PlayBtn");
        // The duration measured below counts on double speed from here on, so the speed is chosen
        // again after PlayBtn.
        if (speed == 2) player::press("SpeedBtn");

        const double start = world.unscaledTime();
        const float shown = battle().Pace.BattleTimeManager.BattleTime;
        ASSERT_TRUE(comes([&] { return battle().IsCompleteBattle; }, 200));
        EXPECT_NEAR(battle().Pace.BattleTimeManager.BattleTime, length, 0.2f);
        // unscaledTime does not follow the speed of the replay, so the rest of the battle must
        // take its length divided by speed. With length 41 and shown 5 that is 36 seconds at speed
        // 1 and 18 at speed 2.
        EXPECT_NEAR(world.unscaledTime() - start, (length - shown) / static_cast<float>(speed), 0.3f);
        EXPECT_EQ(field(), end);
        ASSERT_TRUE(comes([&] { return world.find("ReplayCloseBtn"); }));
    }
    world.run(1);
    player::press("ReplayCloseBtn");
    ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::MENU); }));
    EXPECT_EQ(json::toText(profile), before);
    EXPECT_EQ(GameDataHelper::LoadDataBattleResults().size(), battles);
}

struct Fought {
    MINI_MAP land;
    bool isWon;
    bool isGuest;  // who hosted it was the other player
};
class ReplayOf : public Replay, public testing::WithParamInterface<Fought> {};

TEST_P(ReplayOf, ABattleEndsAsItDid) {
    // Chosen before recordABattle(), which opens the battle on it.
    PLAYER_SCENE_DATA::SELECTED_MINI_MAP = GetParam().land;
    recordABattle(15, GetParam().isWon);
    if (GetParam().isGuest) {  // both devices of a battle keep the same commands
        // Turns the host's record into the guest's: the two IDs change places, IsHost is cleared,
        // and the result is kept over battle 1.
        SavedBattleData record = *GameDataHelper::LoadDataCommandById(1);
        std::swap(record.HomeClientID, record.ClientID);
        record.IsHost = false;
        keep(record);
        // The guest is at home on the other side, so the expected halves change places too. In "A;
        // B; " the semicolon is at 1 and half is 3, which gives "B; " and then "A; ".
        const std::size_t half = end.find(';') + 2;
        end = end.substr(half) + end.substr(0, half);
    }
    open();
    // For the guest the field is mirrored, by a scale of -1 along x.
    EXPECT_EQ(KingdomManagerClient::current()->WorldScale.x, GetParam().isGuest ? -1 : 1);
    ASSERT_TRUE(comes([&] { return battle().IsCompleteBattle; }));
    EXPECT_EQ(field(), end);
    ASSERT_TRUE(comes([&] { return world.find("ReplayCloseBtn"); }));
}
// Won and lost are each combined once with host and guest, and each of the four on another land.
INSTANTIATE_TEST_SUITE_P(Kinds, ReplayOf,
                         testing::Values(Fought{MINI_MAP::HOLLY, false, false}, Fought{MINI_MAP::ICE, true, true},
                                         Fought{MINI_MAP::SMUG, false, true}, Fought{MINI_MAP::VOLCANO, true, false}));

TEST_F(Replay, ShowsTheBattlesOfEarlierVersionsToTheirEnd) {
    oldBattle();
    open();
    bool hasPressed = false;  // the crown, which changes nothing that was
    ASSERT_TRUE(comes(
        [&] {
            // The comma keeps both actions under the condition, so the button is pressed once,
            // when it first appears. The check of hasPressed below fails if it never came, and the
            // level of 1 shows that the press raised nothing.
            if (!hasPressed && world.find("UpgradeBtn")) player::press("UpgradeBtn"), hasPressed = true;
            return battle().IsCompleteBattle;
        },
        100));
    EXPECT_TRUE(hasPressed);
    EXPECT_EQ(battle().Sides.home()->Level, 1);
    // This battle was not played here, so there is no end to compare with. The scores saved with
    // its result take that place.
    const SavedBattleResultData result = *GameDataHelper::LoadDataBattleResults()[0].result;
    EXPECT_EQ(battle().Sides.home()->Scores, result.HomeClientScores);
    EXPECT_EQ(battle().Sides.enemy()->Scores, result.ClientScores);
}

// Such as a level that units no longer have.
TEST_F(Replay, LeavesOutWhatMakesNoSenseToday) {
    SavedBattleData record = oldBattle();
    // Replaces one entry in the middle and leaves the others, so the replay has to pass over it
    // and still come to the end of the battle.
    record.BattleData[20] = R"({"F":232,"C":[{"C":42,"P":["10","0","99","1","2","77","2","0","0"]}]})";
    keep(record);
    // Begins before open(), to hold also the lines written while the replay loads.
    log::Capture lines;
    open();
    ASSERT_TRUE(comes([&] { return battle().IsCompleteBattle; }, 300));
    EXPECT_TRUE(lines.contains("CLIENT_SET_TEAM_START_DEPLOY is left out"));
}

TEST_F(Replay, ADamagedRecordSaysSoAndLeadsBack) {
    const SavedBattleData whole = oldBattle();
    // cut loses the second half of both lists, which still agree in length. torn has one entry
    // that breaks off in the middle of its text. uneven has one index less than it has entries.
    // The loop adds a record with nothing in it.
    SavedBattleData cut = whole, torn = whole, uneven = whole;
    cut.BattleData.resize(cut.BattleData.size() / 2);
    cut.BattleDataIndex.resize(cut.BattleData.size());
    torn.BattleData[5].resize(torn.BattleData[5].size() / 2);
    uneven.BattleDataIndex.pop_back();
    log::Capture quiet;
    int number = 1;
    for (const SavedBattleData& damaged : {SavedBattleData(), cut, torn, uneven}) {
        // The numbers run from 2 to 5, so each record has its own folder and battle 1 stays whole.
        keep(damaged, ++number);
        open();
        world.run(1);
        EXPECT_EQ(player::text("ContentTxt"), "THIS BATTLE CANNOT BE SHOWN AGAIN");
        player::press("OkBtn");
        ASSERT_TRUE(comes([&] { return isOpen(SCENE_NAME::MENU); }));
    }
}
