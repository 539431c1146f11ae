#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "engine/base/Log.h"
#include "profile/Device.h"
#include "services/SaveQueue.h"
#include "support/RecordTrial.h"

namespace files = engine::files;
using engine::TimeSpan;

namespace {

struct PlayerProfile : testing::Test {
    files::TemporaryFolder folder;
    files::Path profile = folder.path() / GameDataHelper::DATA_PLAYER_SAVE_GAME;
    engine::log::Capture log;
};

constexpr std::size_t kAchievements = engine::enumCount<ACHIEVEMENT>;

std::vector<SOLDIER_CLASS> classes(const std::vector<CharacterSoldierKind>& kinds) {
    std::vector<SOLDIER_CLASS> list;
    for (auto& kind : kinds) list.push_back(kind.SoldierClass);
    return list;
}

}  // namespace

TEST_F(PlayerProfile, BeginsAsAGuest) {
    Device device(folder.path());
    const SavedPlayerData& data = device.player.PlayerDataFile;
    EXPECT_EQ(files::list(folder.path()), (std::vector<std::string>{"playerdata", "playerstuffdata"}));
    EXPECT_EQ(data.PlayerName, "Guest_" + data.PlayerID.substr(28));
    EXPECT_EQ(data.WinnerAnnouncer, "I am the best !");
    EXPECT_EQ(data.PlayerAchievement.size(), kAchievements);
    EXPECT_EQ(data.RemainStaminaForEnterBattle, 25);
    EXPECT_LT(data.DailyDateDayBeginTimeData, device.clock.localNow());  // a first reward waits
    EXPECT_EQ(device.player.PlayerStuffDataFile.SyncXp, 30000u);
    EXPECT_EQ(device.player.PlayerStuffDataFile.GameVersion, 23);
    EXPECT_EQ(classes(device.player.UnlockSoldierKinds),
              (std::vector{SOLDIER_CLASS::SWORDMAN, SOLDIER_CLASS::AXE, SOLDIER_CLASS::GIANT, SOLDIER_CLASS::CAVALRY,
                           SOLDIER_CLASS::HUNTRESS}));
    for (auto& deck : device.player.PlayerDecksData.Decks)
        for (int i = 0; i < kDeckSlots; ++i)
            EXPECT_EQ(deck.CLASSES[i], device.player.UnlockSoldierKinds[i].SoldierClass);
}

TEST_F(PlayerProfile, IsThereAgainAfterARestart) {
    std::string before;
    {
        Device device(folder.path());
        device.player.UnlockCharacterCard({SOLDIER_RACE::ORC, SOLDIER_CLASS::SHAMAN});
        device.player.AddStaminaForEnterBattle(-3);
        EQUIPPMENT_SLOTS::SOLDIER_RACES.get()[2][4] = SOLDIER_RACE::ORC;
        EQUIPPMENT_SLOTS::SOLDIER_CLASSES.get()[2][4] = SOLDIER_CLASS::SHAMAN;
        device.player.SavePlayerDeckData(2);
        device.player.flush();
        before = engine::json::toText(device.player.PlayerDataFile);
    }
    Device device(folder.path());
    EXPECT_EQ(engine::json::toText(device.player.PlayerDataFile), before);
    EXPECT_EQ(device.player.UnlockSoldierKinds.size(), 6u);
    EXPECT_EQ(PLAYER_SCENE_DATA::SLOTS.get()[4].SoldierClass, SOLDIER_CLASS::SHAMAN);
    EXPECT_EQ(EQUIPPMENT_SLOTS::SOLDIER_CLASSES.get()[1][4], SOLDIER_CLASS::HUNTRESS);
}

TEST_F(PlayerProfile, WithANameThatNobodyCanSeeHasNone) {
    for (const char* name : {"李小龍 😀", "\u200B\u3164 \u202E"}) {
        {
            Device device(folder.path());
            device.player.PlayerDataFile.PlayerName = name;
            device.player.SavePlayerFileData();
            device.player.flush();
        }
        const bool isSeen = std::string_view(name).starts_with("李");
        Device device(folder.path());
        const SavedPlayerData& data = device.player.PlayerDataFile;
        EXPECT_EQ(data.PlayerName, isSeen ? name : "Guest_" + data.PlayerID.substr(28));
    }
}

TEST_F(PlayerProfile, ThatCannotBeReadLiesBesideTheNewOne) {
    {
        Device device(folder.path());
        device.player.SavePlayerDeckData(1);
    }
    std::string whole = *files::read(profile);
    for (std::size_t size = 0; size < whole.size(); size += whole.size() / 12) {
        std::string cut = whole.substr(0, size);
        files::TemporaryFolder other;
        files::write(other.path() / "playerdata", cut);
        files::copy(folder.path() / "playerdecksdata", other.path() / "playerdecksdata");
        Device device(other.path());
        EXPECT_EQ(device.player.PlayerDataFile.Level, 1);
        EXPECT_EQ(files::read(other.path() / "playerdata.damaged"), cut);
        EXPECT_TRUE(files::exists(other.path() / "playerdecksdata.damaged"));
    }
    // A decks record is no profile either.
    SaveGameHelper::SaveGame(PlayerDecks(), profile);
    Device device(folder.path());
    EXPECT_TRUE(files::exists(folder.path() / "playerdata.damaged"));
}

TEST_F(PlayerProfile, WritesEachChangedFileOnceAFrameAndInABattleBesideIt) {
    Device device(folder.path());
    PlayerData& player = device.player;
    auto waitsOfAFrame = [&] {
        const int before = files::diskWaits();
        player.AddGems(90);
        player.BuyCharacterCard({SOLDIER_RACE::ORC, SOLDIER_CLASS::SHAMAN}, 50);
        player.AddCoin(5);
        player.IncreaseSyncXp();
        player.SavePlayerDeckData(1);
        device.world.step();
        return files::diskWaits() - before;
    };
    device.world.loadScene("Menu");
    device.world.step();
    EXPECT_LE(waitsOfAFrame(), 3);  // profile, decks, progress counter; what is written already needs no wait
    EXPECT_NE(files::read(profile)->find("\"Coin\":5,"), std::string::npos);

    device.world.loadScene("GameScene");
    device.world.step();
    device.world.step();
    EXPECT_EQ(waitsOfAFrame(), 0);
    player.AddCoin(5);
    device.world.setPaused(true);
    EXPECT_NE(files::read(profile)->find("\"Coin\":15,"), std::string::npos);

    // How often he sends a unit out is counted for each team, and waits for something that matters.
    player.IncreaseUsingUnit(SOLDIER_RACE::ORC, SOLDIER_CLASS::SHAMAN, 700);
    player.IncreaseUsingUnit(SOLDIER_RACE::ORC, SOLDIER_CLASS::SHAMAN, 700);
    const std::string before = *files::read(profile);
    device.world.step();
    device.world.part<SaveQueue>().wait();
    EXPECT_EQ(files::read(profile), before);
    EXPECT_TRUE(player.flush());
    EXPECT_NE(files::read(profile)->find("\"NumberUsage\":701"), std::string::npos);
}

TEST_F(PlayerProfile, SurvivesAKillInTheMiddleOfASave) {
    { Device device(folder.path()); }
    int coins = 0;
    for (int round = 0; round < 8; ++round) {
        const std::optional<std::string> before = files::read(profile);
        pid_t child = fork();
        if (child == 0) {
            Device device(folder.path());
            while (true) {
                device.player.AddCoin(1);
                device.player.flush();
            }
        }
        while (files::read(profile) == before) usleep(100);  // a busy machine starts late
        usleep(1'000 + 3'137 * static_cast<unsigned>(round));
        kill(child, SIGKILL);
        waitpid(child, nullptr, 0);
        Device device(folder.path());
        EXPECT_GE(device.player.PlayerDataFile.Coin, coins);
        coins = device.player.PlayerDataFile.Coin;
        EXPECT_EQ(files::list(folder.path()), (std::vector<std::string>{"playerdata", "playerstuffdata"}));
    }
    EXPECT_GT(coins, 0);
}

TEST_F(PlayerProfile, SurvivesAFullDisk) {
    Device device(folder.path());
    std::string before = *files::read(profile);
    device.player.AddCoin(10);

    rlimit whole{};
    getrlimit(RLIMIT_FSIZE, &whole);
    rlimit full{1000, whole.rlim_max};
    auto handler = signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_FALSE(device.player.flush());
    setrlimit(RLIMIT_FSIZE, &whole);
    signal(SIGXFSZ, handler);

    EXPECT_TRUE(log.contains("### Save ERROR ==> filename: "));
    EXPECT_EQ(files::read(profile), before);
    EXPECT_EQ(device.saved().Coin, 10);
}

TEST_F(PlayerProfile, OfAnOlderGameIsCompleted) {
    std::string achievements;
    for (int i = 0; i < 40; ++i)
        achievements += engine::join(i ? "," : "", "{\"AchievementID\":", i, ",\"CurrentProcessCount\":3}");
    files::write(profile, engine::join(R"({"SavedPlayerData":{"PlayerName":"Old","Level":6,"LevelXP":70,"Money":9,)",
                                       R"("UnlockSoldierRaces":[1,3],"UnlockSoldierClasses":[2,21],)",
                                       R"("PlayerAchievement":[)", achievements, "]}}"));
    {
        Device device(folder.path());
        const SavedPlayerData& data = device.player.PlayerDataFile;
        EXPECT_EQ(data.PlayerName, "Old");
        EXPECT_EQ(device.player.UsageUnits.size(), 2u);
        EXPECT_EQ(device.player.UnlockMap, std::vector{MINI_MAP::HOLLY});
        EXPECT_EQ(data.PlayerAchievement.size(), kAchievements);
        EXPECT_EQ(data.PlayerAchievement[kAchievements - 1].AchievementID, static_cast<int>(kAchievements) - 1);
        EXPECT_EQ(data.PlayerAchievement[39].CurrentProcessCount, 3);
        EXPECT_EQ(device.saved().PlayerAchievement.size(), kAchievements);
        EXPECT_EQ(data.PrevUseXpTomeBook, -1);
        EXPECT_EQ(data.DailyDateDayBeginTimeData, engine::DateTime::of(2024, 5, 14, 23, 59, 59));
        EXPECT_TRUE(data.UnlockableStickerSets.empty());
        EXPECT_GT(data.MaxRemainStaminaForEnterBattle, 25);
        EXPECT_EQ(data.RemainStaminaForEnterBattle, data.MaxRemainStaminaForEnterBattle);
        EXPECT_EQ(device.player.PlayerStuffDataFile.SyncXp, 0u);
        EXPECT_FALSE(device.player.IncreasePlayerXP(1));
    }
    Device device(folder.path());
    EXPECT_EQ(device.player.PlayerStuffDataFile.SyncXp, 180071u);
}

TEST_F(PlayerProfile, LosesNothingButWhatNobodyKnows) {
    {
        Device device(folder.path());
        SavedPlayerData data = device.saved();
        data.Level = -4;
        data.DailyCurrentDay = 0;
        data.Coin = 50;
        data.UnlockSoldierRaces = {SOLDIER_RACE::HUMAN, SOLDIER_RACE::ELF, static_cast<SOLDIER_RACE>(70),
                                   SOLDIER_RACE::ORC};
        data.UnlockSoldierClasses = {SOLDIER_CLASS::GIANT, SOLDIER_CLASS::GIANT, static_cast<SOLDIER_CLASS>(-9)};
        data.UnlockMap = {static_cast<MINI_MAP>(44), MINI_MAP::ICE};
        GameDataHelper::SavePlayerData(data);
        PlayerDecks decks = device.player.PlayerDecksData;
        decks.DeckActiveIndex = 200;
        GameDataHelper::SavePlayerEquipmentDeckCard(decks);
    }
    Device device(folder.path());
    EXPECT_EQ(device.player.PlayerDataFile.Level, 1);
    EXPECT_EQ(device.player.GetCurrentDailyRewardCurrentDay(), 1);
    EXPECT_EQ(device.player.PlayerDataFile.Coin, 50);
    EXPECT_EQ(classes(device.player.UnlockSoldierKinds), std::vector{SOLDIER_CLASS::GIANT});
    EXPECT_EQ(device.player.UnlockMap, std::vector{MINI_MAP::ICE});
    EXPECT_EQ(device.player.PlayerDecksData.DeckActiveIndex, 0);
}

// The fields of a record, each as JSON.
struct FieldTexts {
    std::vector<std::pair<std::string, std::string>> all;
    template <class T>
    void operator()(std::string_view name, const T& value) {
        all.emplace_back(name, engine::json::toText(value));
    }
};

TEST_F(PlayerProfile, LosesOnlyTheFieldThatDoesNotFit) {
    SavedPlayerData data;
    {
        Device device(folder.path());
        device.player.AddCoin(50);
        device.player.AddXpTomeBook(XP_TOME_BOOK::LEVEL_2, 3);
        data = device.saved();
    }
    FieldTexts before;
    SavedPlayerData::visitFields(std::as_const(data), before);
    for (std::size_t odd = 0; odd < before.all.size(); ++odd)
        for (const char* value : {"-1", "\"x\"", "[7,\"x\",[]]", "{\"a\":1}", "99999999999999999999", "1.5"}) {
            std::string text = "{\"SavedPlayerData\":{";
            for (std::size_t i = 0; i < before.all.size(); ++i)
                text +=
                    engine::join(i ? ",\"" : "\"", before.all[i].first, "\":", i == odd ? value : before.all[i].second);
            std::ofstream(profile) << text + "}}";
            std::optional<SavedPlayerData> loaded = SaveGameHelper::LoadGame<SavedPlayerData>(profile);
            ASSERT_TRUE(loaded) << before.all[odd].first << value;
            bringIntoLimits(*loaded);
            FieldTexts after;
            SavedPlayerData::visitFields(std::as_const(*loaded), after);
            for (std::size_t i = 0; i < before.all.size(); ++i) {
                // Races and classes are one list, and so are the achievements and their design.
                const bool isPair = before.all[odd].first.starts_with("UnlockSoldier") &&
                                    before.all[i].first.starts_with("UnlockSoldier");
                if (i == odd || isPair) continue;
                EXPECT_EQ(after.all[i].second, before.all[i].second) << before.all[odd].first << " = " << value;
            }
        }
}

TEST_F(PlayerProfile, LosesOnlyTheCardThatNobodyKnows) {
    {
        Device device(folder.path());
        EQUIPPMENT_SLOTS::SOLDIER_RACES.get()[1][0] = SOLDIER_RACE::ORC;
        EQUIPPMENT_SLOTS::SOLDIER_CLASSES.get()[1][0] = SOLDIER_CLASS::SHAMAN;
        EQUIPPMENT_SLOTS::SOLDIER_CLASSES.get()[2][3] = static_cast<SOLDIER_CLASS>(99);
        device.player.SavePlayerDeckData(1);
    }
    Device device(folder.path());
    const auto& decks = device.player.PlayerDecksData;
    EXPECT_EQ(decks.DeckActiveIndex, 1);
    EXPECT_EQ(decks.Decks[1].CLASSES[0], SOLDIER_CLASS::SHAMAN);
    EXPECT_EQ(decks.Decks[2].CLASSES, decks.Decks[0].CLASSES);  // the free one of the first cards was the lost one
}

TEST_F(PlayerProfile, GivesANewPlayerTheSameDeckAtEachStart) {
    std::array<SOLDIER_CLASS, 5> first{};
    for (int start = 0; start < 2; ++start) {
        Device device(folder.path());
        const auto& deck = device.player.PlayerDecksData.Decks[0].CLASSES;
        if (start == 0) first = deck;
        EXPECT_EQ(deck, first);
        EXPECT_EQ(deck[1], SOLDIER_CLASS::AXE);
    }
}

// A folder cannot be read as a file, whoever asks.
TEST_F(PlayerProfile, ThatCannotBeReadJustNowIsNotWrittenOver) {
    files::makeFolder(profile / "whole");
    {
        Device device(folder.path());
        device.player.SavePlayerDeckData(0);
        EXPECT_FALSE(device.player.flush());
        EXPECT_FALSE(device.player.IsSaved());
    }
    EXPECT_TRUE(files::exists(profile / "whole"));
    EXPECT_FALSE(files::exists(folder.path() / "playerstuffdata"));
}

TEST_F(PlayerProfile, ThatIsALinkStaysOne) {
    files::TemporaryFolder elsewhere;
    std::filesystem::create_symlink(elsewhere.path() / "mine", profile);
    {
        Device device(folder.path());
        device.player.AddCoin(7);
    }
    EXPECT_TRUE(std::filesystem::is_symlink(profile));
    EXPECT_NE(files::read(elsewhere.path() / "mine")->find("\"Coin\":7,"), std::string::npos);
}

// Each folder of tests/saves was written by a program of its time and never changes. A new form of a record adds one.
TEST(SavedFiles, OfEarlierVersionsAreStillRead) {
    engine::log::Capture log;
    files::TemporaryFolder folder;
    std::filesystem::copy("tests/saves/1", folder.path(), std::filesystem::copy_options::recursive);
    Device device(folder.path());
    EXPECT_EQ(device.player.PlayerDataFile.PlayerName, "Veteran");
    EXPECT_EQ(device.player.PlayerDataFile.Coin, 1234);
    EXPECT_EQ(device.player.UnlockSoldierKinds.size(), 6u);
    EXPECT_EQ(device.player.PlayerDecksData.Decks[1].CLASSES[0], SOLDIER_CLASS::SHAMAN);
    EXPECT_GT(device.player.PlayerStuffDataFile.SyncXp, 30000u);
    const auto battles = GameDataHelper::LoadDataBattleResults();
    ASSERT_EQ(battles.size(), 1u);
    EXPECT_EQ(battles[0].result->ClientScores, 2);
    EXPECT_GT(GameDataHelper::LoadDataCommandById(1)->BattleData.size(), 100u);
    EXPECT_EQ(GameDataHelper::LoadDataStatisticById(1)->PlayerUnitStatistics.size(), 6u);
    for (const engine::log::Line& line : log.lines()) EXPECT_FALSE(line.isError) << line.text;
}

// What the fuzzer does for hours, for a moment.
TEST(SavedFiles, MayHoldAnything) {
    files::TemporaryFolder folder;
    const files::Path trial = folder.path() / "trial";
    engine::World world({.dataFolder = folder.path()});
    engine::World::Use use(world);
    engine::Random dice(1);
    for (const auto& entry : std::filesystem::recursive_directory_iterator("tests/saves")) {
        if (!entry.is_regular_file()) continue;
        const std::string content = files::read(entry.path()).value();
        for (int round = 0; round < 12; ++round) {
            std::string odd = content;
            for (int i = 0; i < round; ++i)
                odd[static_cast<std::size_t>(dice.below(0, static_cast<int>(odd.size())))] =
                    "0123456789-,:[]{}\"x"[dice.below(0, 19)];
            std::ofstream(trial, std::ios::binary) << odd;
            EXPECT_EQ(faultOfSavedFile(trial), "") << entry.path();
        }
    }
}

TEST_F(PlayerProfile, CountsThePlayTimeOnce) {
    Device device(folder.path());
    for (int i = 0; i < 3; ++i) {
        device.clock.advance(TimeSpan::hours(10));
        device.player.SavePlayerData();
        device.player.flush();
    }
    device.clock.advance(TimeSpan::hours(1.5));
    EXPECT_EQ(device.saved().TotalPlayedTimeTicks, TimeSpan::hours(30).Ticks);
    EXPECT_EQ(device.player.GetHoursFromBeginningToNow(), 31);
}

TEST_F(PlayerProfile, AClockThatWasAheadHoldsNothingBack) {
    {
        Device device(folder.path());
        device.clock.advance(TimeSpan::hours(24 * 1000));
        SavedPlayerData& data = device.player.PlayerDataFile;
        data.DailyDateDayBeginTimeData = device.clock.localNow().endOfDay();
        data.LastestTimeGiveStamina = device.clock.utcNow();
        device.player.SavePlayerData();
    }
    Device device(folder.path());
    const SavedPlayerData data = device.saved();
    EXPECT_LE(data.DailyDateDayBeginTimeData, device.clock.localNow().endOfDay());
    EXPECT_LE(data.LastestTimeGiveStamina, device.clock.utcNow());
}
