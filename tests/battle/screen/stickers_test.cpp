// Stickers, and the numbers of a battle that is over.
#include "battle/screen/GUIController.h"
#include "battle/screen/StatisticsGUIController.h"
#include "battle/session/GameManagerController.h"
#include "engine/pictures/Skeleton.h"
#include "engine/templates/Template.h"
#include "profile/PlayerData.h"
#include "profile/StickerHelper.h"
#include "services/ChangingSettings.h"
#include "support/Player.h"

using namespace engine;

namespace {

// The whole battle screen with the player's data, past its opening animation, but with the battle
// itself disabled. Stickers and statistics are then driven by touches or by direct calls.
class AroundTheFight : public testing::Test {
protected:
    AroundTheFight() {
        GAME_SETTING::GAME_MODE = GAME_MODE::OFFLINE;
        world.create("PlayerData").add<PlayerData>().LoadPlayerData();
        world.create("Battle").add<GameManagerController>().setEnabled(false);
        load<Template>("layouts/battle/screen")->spawn();
        // Initialize comes after the spawn that provides the screen and before the start
        // animation. Five seconds are run so that no test begins in the middle of it.
        screen().Initialize();
        screen().PlayStartBattleAnim([] {});
        world.run(5);
    }
    static GUIController& screen() { return *GUIController::Instance; }
    // What a bubble shows; nothing while it is hidden.
    std::string said(const char* bubble) {
        // A bubble is hidden by scaling its panel to 0, so the scale is asked and not the active
        // flag. The name of the animation being played stands for the sticker.
        const SceneObject& panel = *world.find(bubble)->child("StickerPnl");
        return panel.localScale().x > 0 ? panel.find<Skeleton>()->current()->name : "";
    }

    World world;
    World::Use use{world};
};

}  // namespace

// The first touch opens the row and the second picks from it. The panel then closes by itself, the
// sticker is noted as used, and two seconds after the touch the bubble is empty again.
TEST_F(AroundTheFight, AStickerIsSentWithTwoTouches) {
    player::press("StickerChatBtn");
    world.run(0.5f);
    const SceneObject& row = *world.find("StickerAvatarGroup_GC");
    // Child 1 is the second sticker of the row, "bravo" in the set that is open at first.
    player::press(row.child(1)->rectangle()->worldBounds().center());
    world.run(0.5f);
    EXPECT_EQ(said("PlayerStickyDisplay"), "bravo");
    EXPECT_EQ(said("EnemyStickyDisplay"), "");
    EXPECT_FALSE(screen().StickerGUI_GC->IsDisplay());
    EXPECT_EQ(PlayerData::Instance->PlayerDataFile.UsedStickers.size(), 1u);
    world.run(1.5f);
    EXPECT_EQ(said("PlayerStickyDisplay"), "");
}

TEST_F(AroundTheFight, EscapeClosesTheStickersAndLeavesTheFightAlone) {
    player::press("StickerChatBtn");
    world.run(0.5f);
    EXPECT_TRUE(screen().StickerGUI_GC->IsDisplay());
    world.system<Input>().press(Key::BACK);
    world.run(0.5f);
    EXPECT_FALSE(screen().StickerGUI_GC->IsDisplay());
    // Nothing may be left waiting for the back key, neither the closed panel nor anything of the
    // fight.
    EXPECT_EQ(Input::wayBack(world), nullptr);
}

TEST_F(AroundTheFight, AnotherSetShowsItsOwnStickers) {
    player::press("StickerChatBtn");
    world.run(0.5f);
    // The tabs are the children of the first page. The lambda is called on the spot, so that the
    // list can be const.
    const std::vector<SceneObject*> tabs = [&] {
        std::vector<SceneObject*> found;
        const SceneObject& page = *world.find("StickerScrollContentParent")->child(0);
        for (int i = 0; i < page.childCount(); ++i) found.push_back(page.child(i));
        return found;
    }();
    // There are two tabs as long as too few stickers have been used for a third.
    ASSERT_EQ(tabs.size(), 2u);
    player::press(tabs[1]->rectangle()->worldBounds().center());
    world.run(0.5f);
    // The same place in the row now belongs to the second set, so its third sticker must be "lol".
    player::press(world.find("StickerAvatarGroup_GC")->child(2)->rectangle()->worldBounds().center());
    world.run(0.5f);
    EXPECT_EQ(said("PlayerStickyDisplay"), "lol");
}

TEST_F(AroundTheFight, SixUsedStickersGetATabOfTheirOwn) {
    // Five used stickers are not enough for a tab. The first pass still finds two tabs and sends
    // "angry" as the sixth, and the second pass then finds three.
    for (int i = 0; i < 5; ++i) StickerHelper::AddStickerToHistories(StickerHelper::GetStickers(STICKER_SET::TEXT)[i]);
    // Looked up once and used in both passes, as the row remains when the panel closes.
    const SceneObject& row = *world.find("StickerAvatarGroup_GC");
    for (int tabs : {2, 3}) {
        player::press("StickerChatBtn");
        world.run(0.5f);
        const SceneObject& page = *world.find("StickerScrollContentParent")->child(0);
        ASSERT_EQ(page.childCount(), tabs);
        // The new tab is put in front of the others. Its first sticker is "goodgame", the first
        // one added above.
        if (tabs == 3) player::press(page.child(0)->rectangle()->worldBounds().center());
        world.run(0.5f);
        player::press(row.child(0)->rectangle()->worldBounds().center());
        world.run(0.5f);
        EXPECT_EQ(said("PlayerStickyDisplay"), tabs == 2 ? "angry" : "goodgame") << "the oldest comes first";
        // The bubble is given time to empty, so that the next pass does not read the old sticker.
        world.run(1.5f);
    }
}

TEST_F(AroundTheFight, TheOtherPlayerCanOnlySendWhatExists) {
    // Three ways to be wrong: a name that is no sticker but a path, the set of used stickers,
    // which belongs to each player alone, and a real name in the wrong set, since "cry" is found
    // in AXE. None may open the bubble.
    for (const Sticker& nonsense : {Sticker{STICKER_SET::GUNNER, "../secret"},
                                    Sticker{STICKER_SET::USED_STICKERS, "cry"}, Sticker{STICKER_SET::TEXT, "cry"}}) {
        screen().ShowEnemySticker(nonsense);
        world.run(0.5f);
        EXPECT_EQ(said("EnemyStickyDisplay"), "");
    }
    screen().ShowEnemySticker({STICKER_SET::AXE, "cry"});
    world.run(0.5f);
    EXPECT_EQ(said("EnemyStickyDisplay"), "cry");
    // "cry" has been up for half a second. It must still be there at 0.6 seconds, and the next one
    // must have taken its place by 1.1.
    screen().ShowEnemySticker({STICKER_SET::QUEEN, "02_loso"});  // waits until the first has gone
    world.run(0.1f);
    EXPECT_EQ(said("EnemyStickyDisplay"), "cry");
    world.run(0.5f);
    EXPECT_EQ(said("EnemyStickyDisplay"), "02_loso");
}

// The other player's figures look at this one, but words are read from left to right on both sides.
TEST_F(AroundTheFight, OnlyWordsAreNotMirrored) {
    // One set of figures and one of words, each sent by both sides. A negative scale to the side
    // means mirrored, and that is expected only of the opponent's gunner.
    for (STICKER_SET set : {STICKER_SET::GUNNER, STICKER_SET::TEXT}) {
        const Sticker sticker = StickerHelper::GetStickers(set)[0];
        screen().ShowPlayerSticker(sticker);
        screen().ShowEnemySticker(sticker);
        world.run(1);
        // The world scale is taken because the mirroring may be done by any parent of the picture.
        auto scale = [&](const char* bubble) { return world.find(bubble)->find<Skeleton>()->object().worldScale().x; };
        EXPECT_GT(scale("PlayerStickyDisplay"), 0);
        EXPECT_EQ(scale("EnemyStickyDisplay") < 0, set == STICKER_SET::GUNNER);
    }
}

TEST_F(AroundTheFight, AStarIsTheirsWhoseNameStandsOverIt) {
    // The home player's name comes first and the visitor's second. Swapped names would credit a
    // star to the wrong player.
    screen().SetStarPanelNames("Marigold", "Grum");
    EXPECT_EQ(player::text("GettingHomePlayerNameTxt"), "Marigold");
    EXPECT_EQ(player::text("GettingVisitorPlayerNameTxt"), "Grum");
}

TEST_F(AroundTheFight, StatisticsSayWhoWonAndWhatEachCardDid) {
    StatisticsInformation battle;
    battle.PlayerName = "Marigold";
    // 125.9 seconds are 2 minutes and 5.9 seconds. The rest is cut, so 5 is shown and not 6.
    battle.BattleDuration = 125.9f;
    // With 1 against 2 the win goes to the enemy's half. The single point lights the wall on the
    // player's side and leaves the castle dark.
    battle.PlayerScore = 1;
    battle.EnemyScore = 2;
    battle.PlayerUnitStatistics = {{{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN}, 3, 9, 14, 1240.5f, 27}};
    battle.EnemyUnitStatistics = {{{SOLDIER_RACE::ELF, SOLDIER_CLASS::DRUID}, 5, 2}, {}};  // or an empty place
    screen().AssignStatisticData(battle);
    screen().DisplayStatisticGUI(true, true, nullptr);
    world.run(0.5f);
    EXPECT_EQ(player::text("BattleDurationTxt"), "<size=18>2</size>m <size=18>5</size>s");
    const SceneObject &home = *world.find("PlayerStatistics"), &enemy = *world.find("EnemyStatistics");
    EXPECT_FALSE(home.child("WinTxt")->isActive());
    EXPECT_TRUE(enemy.child("WinTxt")->isActive());
    EXPECT_EQ(home.child("WallScoreImg")->component<Image>()->color().a, 1);
    EXPECT_EQ(home.child("CastleScoreImg")->component<Image>()->color().a, 0);
    // The card is shown by its readable name, not as it is spelled in the enum, and the damage
    // keeps its decimal.
    EXPECT_EQ(player::text("CardNameTxts") + " " + player::text("CardDmgBuildingTxt"), "Swordsman 1240.5");
    EXPECT_EQ(enemy.component<StatisticsGUIInformation>()->CardNameTxts[0]->text(), "Druid");
    player::press("CloseBtn");
    world.run(0.5f);
    // Closing must take the panel out of the world, so its texts can no longer be found.
    EXPECT_FALSE(world.find("BattleDurationTxt"));
}
