// What a battle costs and brings, told by commands alone: there are no views here.
#include "battle/result/BattleResult.h"

#include <gtest/gtest.h>

#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "profile/AchievementManagerController.h"
#include "profile/PlayerData.h"
#include "services/ChangingSettings.h"

namespace {

// A battle of the own player against a client named "10", driven by commands. The members below
// are created in their order before the body of the constructor runs, so the world exists before
// the objects in it, and the references to saved data and client id have something to refer to.
struct PaidBattle {
    explicit PaidBattle(std::function<void(SavedPlayerData&)> prepare = {}, GAME_MODE mode = GAME_MODE::OFFLINE) {
        GAME_SETTING::GAME_MODE = mode;
        battle.Sides.Kind = BattleKind(mode);
        player.LoadPlayerData();
        // The profile is changed after it was loaded, because loading would overwrite the changes,
        // and before anybody joins, so that the battle starts with them.
        if (prepare) prepare(data);
        world.step();
        battle.NetworkServer_GC->SetUpHostServerGameManager(NETWORK_ROLE::HOST);
        // Both sides have to join before the battle can be made ready. They bring the same deck,
        // so the id is what tells them apart.
        for (const std::string& id : {battle.GetClientID(), std::string("10")}) {
            KingdomJoin join;
            join.ClientID = id;
            join.Deck = PLAYER_SCENE_DATA::SLOTS;
            tell(join);
        }
    }
    void tell(const Command& command) { battle.OnExecuteCommands(1, command); }
    // Goes through the start in its order: both names are known, the other side reports that it
    // has started, and the versus screen runs out. The update of zero seconds then lets the result
    // see the running clock and take its price without any time passing.
    void begin() {
        tell(BattleReady{"A", "B"});
        tell(KingdomStartBattle{"10"});
        battle.Pace.update(5);  // the versus screen
        BattleResult::Instance->update(0);
    }
    // The wall falls first and the castle after it, and only then is the battle declared over, as
    // in a battle that is fought to its end.
    void loseAll(const std::string& loser) {
        for (int building : {1, 0}) tell(PillarDestroyed{{loser, building}});
        tell(BattleOver{loser, 0, "winner", 2});
    }
    // The whole profile as one text, taken after a flush. Comparing two of them finds a change in
    // any saved field, also one that a test did not think of.
    std::string profile() const {
        player.flush();
        return engine::json::toText(data);
    }
    int progress(ACHIEVEMENT id) const { return achievements.GetAchievementData(id).CurrentProcessCount; }

    engine::log::Capture log;
    engine::World world;
    engine::World::Use use{world};
    // The comma sets the clock before the player data is created, so whatever it derives from the
    // date is the same in each run.
    PlayerData& player =
        (world.clock().set(engine::DateTime::of(2024, 5, 14)), world.create("PlayerData").add<PlayerData>());
    AchievementManagerController& achievements = world.create("Achievements").add<AchievementManagerController>();
    SavedPlayerData& data = player.PlayerDataFile;
    GameManagerController& battle = world.create("Battle").add<GameManagerController>();
    const std::string& home = battle.GetClientID();
};

}  // namespace

TEST(BattleResult, EnergyAndChosenBooksAreTakenWhenTheFightBegins) {
    PaidBattle paid([](SavedPlayerData& data) {
        data.PlayerXpTomeBookRemain = {{XP_TOME_BOOK::LEVEL_1, 1}};
        data.PrevUseXpTomeBook = 0;
    });
    EXPECT_EQ(paid.data.RemainStaminaForEnterBattle, 25);
    paid.begin();
    // The price is gone as soon as the fight begins, before anybody has won, and so is the book.
    // What the book brings is paid out only at the end.
    EXPECT_EQ(paid.data.RemainStaminaForEnterBattle, 25 - DesignHelper::GetDesignStaminaCostPerBattle());
    EXPECT_EQ(paid.data.PlayerXpTomeBookRemain[0].number, 0);
    paid.loseAll("10");
    // A victory is worth 50 experience here, multiplied by the bonus of the book that was taken at
    // the start and then rounded.
    EXPECT_EQ(paid.data.LevelXP, engine::roundToInt(50 * DesignHelper::GetXpTomeBookBonus(XP_TOME_BOOK::LEVEL_1)));
    EXPECT_EQ(paid.data.TrophyEXP, 25);
    // The bonus is shared state outside the battle. If it were left standing, the next battle
    // would profit from a book that is already spent.
    EXPECT_EQ(PLAYER_SCENE_DATA::XP_TOME_BOOK_BONUS, 0);
}

TEST(BattleResult, ABookOfGloryRaisesTheTrophiesOfAVictoryAlone) {
    const int more = DesignHelper::GetTrophyTomeBookBonus(TROPHY_TOME_BOOK::LEVEL_3);
    using Ending = void (*)(PaidBattle&);
    const Ending wins = [](PaidBattle&paid) { paid.loseAll("10"); },
                 loses = [](PaidBattle&paid) { paid.loseAll(paid.home); },
                 isLeft = [](PaidBattle&paid) { paid.battle.OnOtherPlayerDisconnect(); };
    // From 100 trophies a victory leads to 125 and a defeat to 75. The second case has chosen a
    // book but owns none, so it gets no bonus. A defeat still uses up the book, and a victory
    // because the other player left counts like any other.
    for (auto [books, end, trophies] :
         {std::tuple(2, wins, 125 + more), {0, wins, 125}, {2, loses, 75}, {2, isLeft, 125 + more}}) {
        PaidBattle paid([books = books](SavedPlayerData& data) {
            data.TrophyEXP = 100;
            data.PlayerTrophyTomeBookRemain = {{TROPHY_TOME_BOOK::LEVEL_3, books}};
            data.PrevUseTrophyTomeBook = 2;
        });
        paid.begin();
        end(paid);
        EXPECT_EQ(paid.data.TrophyEXP, trophies);
        // Of two books one is left, and of none there are still none: the count must not go below
        // zero.
        EXPECT_EQ(paid.data.PlayerTrophyTomeBookRemain[0].number, std::max(books - 1, 0));
    }
}

TEST(BattleResult, NobodyIsToldThatHeLosesMoreTrophiesThanHeHas) {
    PaidBattle paid([](SavedPlayerData& data) { data.TrophyEXP = 10; });
    paid.begin();
    paid.loseAll(paid.home);
    // A defeat costs 25, but with 10 trophies only 10 can go. What is shown and what is taken have
    // to agree.
    EXPECT_EQ(BattleResult::Instance->Bonus.Trophy, -10);
    EXPECT_EQ(paid.data.TrophyEXP, 0);
}

TEST(BattleResult, EveryStarBringsCoinsAndStones) {
    PaidBattle paid;
    paid.begin();
    paid.loseAll("10");
    // This victory is worth two stars, and each star draws its own amount. The sum therefore lies
    // between twice the least and twice the most, and no exact value can be expected.
    for (const auto& [won, ofAStar] : {std::pair(paid.data.Coin, DesignHelper::GetCoinDropRateDesign()),
                                       {paid.data.TalentStone, DesignHelper::GetTalentStoneDropRateDesign()}}) {
        EXPECT_GE(won, 2 * ofAStar.least);
        EXPECT_LE(won, 2 * ofAStar.most);
    }
}

TEST(BattleResult, ABattleHasOneEnd) {
    using Ending = std::function<void(PaidBattle&)>;
    // Each way in which a battle can end, with the trophies that 100 become by it. If the other
    // player leaves it is a victory. Leaving oneself, by whatever way, is a defeat.
    const std::pair<Ending, int> endings[] = {
        {[](PaidBattle& paid) { paid.loseAll("10"); }, 125},
        {[](PaidBattle& paid) { paid.loseAll(paid.home); }, 75},
        {[](PaidBattle& paid) { paid.battle.OnOtherPlayerDisconnect(); }, 125},
        {[](PaidBattle& paid) { paid.battle.OnPlayerDisconnect(); }, 75},
        {[](PaidBattle& paid) { paid.battle.ReturnToMenuFromGoToBackgroundState(); }, 75},
        {[](PaidBattle& paid) { paid.battle.DestroyVornGameObject(), paid.world.step(); }, 75},
    };
    for (const auto& [end, trophies] : endings) {
        PaidBattle paid([](SavedPlayerData& data) { data.TrophyEXP = 100; });
        paid.begin();
        end(paid);
        EXPECT_EQ(paid.data.TrophyEXP, trophies);
        // The profile is kept after the first end. Then each end is tried again, including the
        // same one, and none may pay or charge a second time.
        const std::string after = paid.profile();
        // Some ends take the battle away, so its instance is asked for before each further try.
        for (const auto& [endAgain, ignored] : endings)
            if (GameManagerController::Instance) endAgain(paid);
        EXPECT_EQ(paid.profile(), after);
    }
}

TEST(BattleResult, ABattleWhoseClockHasNotRunCostsAndBringsNothing) {
    using Ending = void (*)(PaidBattle&);
    for (Ending leave : {Ending([](PaidBattle& paid) { paid.battle.OnPlayerDisconnect(); }),
                         Ending([](PaidBattle& paid) { paid.battle.OnOtherPlayerDisconnect(); }),
                         Ending([](PaidBattle& paid) { paid.battle.ReturnToMenuFromGoToBackgroundState(); }),
                         Ending([](PaidBattle& paid) { paid.battle.DestroyVornGameObject(), paid.world.step(); })})
        for (const bool isReady : {false, true}) {
            PaidBattle paid([](SavedPlayerData& data) {
                data.TrophyEXP = 100;
                data.PlayerTrophyTomeBookRemain = {{TROPHY_TOME_BOOK::LEVEL_1, 1}};
            });
            const std::string before = paid.profile();
            if (isReady) {
                paid.tell(BattleReady{"A", "B"});
                // The versus screen takes 5 seconds, so after 4 the battle is ready but its clock
                // does not run yet.
                paid.battle.Pace.update(4);
            }
            leave(paid);
            // The other case: the player has left, and the commands that start the fight arrive
            // only now. They must not charge him for a battle he is no longer in.
            if (!isReady && GameManagerController::Instance) paid.begin();  // its start was on the way
            EXPECT_EQ(paid.profile(), before);
        }
}

TEST(BattleResult, NobodyWinsAgainstAPlayerWhoNeverCameToTheFight) {
    for (const bool hasCome : {false, true}) {
        PaidBattle paid;
        paid.tell(BattleReady{"A", "B"});
        paid.battle.Pace.update(5);
        // When the other side has not come, only the own start is told. Then its leaving brings no
        // trophies and the 25 energy stay whole. When it has come, the victory brings 25 trophies
        // and the start has cost 3 energy.
        paid.tell(KingdomStartBattle{hasCome ? "10" : paid.home});
        BattleResult::Instance->update(0);
        paid.battle.OnOtherPlayerDisconnect();
        EXPECT_EQ(paid.data.TrophyEXP, hasCome ? 25 : 0);
        EXPECT_EQ(paid.data.RemainStaminaForEnterBattle, hasCome ? 22 : 25);
    }
}

TEST(BattleResult, ARaisedLevelOffersKindsThatAreNew) {
    for (const auto& [level, offered] : {std::pair(1, 3), std::pair(12, 0)}) {
        PaidBattle paid([level = level](SavedPlayerData& data) {
            data.Level = level;
            // One point short of the next level, so the experience of a single victory is enough
            // to raise it.
            data.LevelXP = data.Design_Data.NextLevelExpPoint - 1;
            // At level 12 the player already owns all that his level allows, so nothing new is
            // left to offer. The kinds are held by the player data and not by the saved part that
            // is passed in, which is why the instance is used.
            if (level > 1)
                PlayerData::Instance->UnlockSoldierKinds = DesignHelper::GetDesignAllUnlockCharacterByLevel(level);
        });
        paid.begin();
        paid.loseAll("10");
        EXPECT_EQ(paid.data.Level, level + 1);
        EXPECT_EQ(paid.player.BonusSoldierKinds.size(), static_cast<std::size_t>(offered));
        EXPECT_EQ(paid.data.IsHaveBonusCharacters, offered > 0);
        for (const CharacterSoldierKind& kind : paid.player.BonusSoldierKinds)
            for (const CharacterSoldierKind& own : paid.player.UnlockSoldierKinds)
                EXPECT_NE(kind.SoldierClass, own.SoldierClass);
    }
}

TEST(BattleResult, TheNewLevelSaysHowManyVictoriesRaiseTheRank) {
    PaidBattle paid([](SavedPlayerData& data) {
        data.Level = 4;  // where a good player needs three in a row; from the next level on two will do
        data.LevelXP = data.Design_Data.NextLevelExpPoint - 1;
        // The victory makes it 10 won and two in a row. At level 4 that is not enough, at level 5
        // it is. The rank therefore has to be judged after the level was raised.
        data.TotalWin = 9;
        data.TotalLose = data.ContinuousWinCount = 1;
    });
    paid.begin();
    paid.loseAll("10");
    EXPECT_EQ(paid.data.Level, 5);
    EXPECT_EQ(paid.data.RankID, DesignHelper::DESIGN_UNLOCK_HIGH_RANK);
}

TEST(BattleResult, OnlyWhatTheOwnSideDoesCountsForThePlayer) {
    PaidBattle paid;
    paid.begin();
    // Both sides do the same things to each other in turn. If the deeds of the other side were
    // counted too, the numbers below would be doubled, such as 60 instead of 30 for the damage to
    // the wall.
    for (const std::string& side : {paid.home, std::string("10")}) {
        const std::string& other = side == paid.home ? "10" : paid.home;
        paid.tell(TeamStartDeploy{side, -1, 5, SOLDIER_RACE::ELF, SOLDIER_CLASS::TREANT, 1, {-1, 0}});
        paid.tell(SoldierSkill{{side, 5, 0}});
        paid.tell(TeamStartDeploy{other, -1, 6, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT, 1, {-1, 0}});
        paid.tell(SoldierInjure{{other, 6, 0}, 900, true, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER, -1, 0, 900});
        paid.tell(PillarInjure{{other, 1}, 30, true, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, 0, 4200});
    }
    EXPECT_EQ(paid.progress(ACHIEVEMENT::NATURE_CALL), 1);
    EXPECT_EQ(paid.progress(ACHIEVEMENT::GIANT_SLAYER), 1);
    EXPECT_EQ(paid.progress(ACHIEVEMENT::BONANZA), 1);
    EXPECT_EQ(paid.progress(ACHIEVEMENT::THE_PUSHER), 30);
    EXPECT_EQ(paid.progress(ACHIEVEMENT::BREAK_THROUGH_THE_WALL), 1);
    // The own side brings its giant in the second round, where it is the victim. The giant of the
    // other side in the first round must not count as a unit that the player uses.
    auto giants = std::ranges::find(paid.player.UsageUnits, SOLDIER_CLASS::GIANT, &PlayerUsageUnit::SoldierClass);
    EXPECT_EQ(giants->NumberUsage, 1u);

    paid.loseAll("10");
    EXPECT_EQ(paid.progress(ACHIEVEMENT::DECISIVE_VICTORY), 1) << "his own wall stands";
}

TEST(BattleResult, TheTutorialCostsNothingAndAReplayChangesNothing) {
    for (GAME_MODE mode : {GAME_MODE::TUTORIAL, GAME_MODE::REPLAY}) {
        PaidBattle paid({}, mode);
        const std::string before = paid.profile();
        paid.begin();
        EXPECT_EQ(paid.profile(), before);
        paid.loseAll("10");
        // Only the tutorial leaves a mark, that it has been passed. The next line says both things
        // at once: the profile stays equal exactly when it was a replay.
        EXPECT_EQ(paid.data.IsPassedGamePlayTutorial, mode == GAME_MODE::TUTORIAL);
        EXPECT_EQ(paid.profile() == before, mode == GAME_MODE::REPLAY);
    }
}
