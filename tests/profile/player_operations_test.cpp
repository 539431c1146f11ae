#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "profile/Device.h"
#include "profile/StickerHelper.h"

using SOLDIER_RACE::ELF, SOLDIER_RACE::HUMAN, SOLDIER_RACE::ORC, SOLDIER_RACE::UNDEAD;
using enum SOLDIER_CLASS;

namespace {
struct PlayerOperations : testing::Test {
    engine::log::Capture log;
    Device device;
    PlayerData& player = device.player;
    SavedPlayerData& data = player.PlayerDataFile;

    int progress(ACHIEVEMENT id) { return device.achievements.GetAchievement(id).ProcessCount; }
};
}  // namespace

TEST_F(PlayerOperations, NothingFallsBelowZero) {
    player.AddGems(30);
    player.AddGems(-50);
    EXPECT_EQ(data.Money, 0);
    EXPECT_EQ(progress(ACHIEVEMENT::PRECIOUS_TREASURE), 50);
    EXPECT_EQ(progress(ACHIEVEMENT::THE_WEALTHY), 0);
    EXPECT_FALSE(player.BuyCharacterCard({ORC, BEAST}, 1));

    player.AddImmediateBonusAfterBattle(-20, 7, 2, -99);
    EXPECT_EQ(data.TrophyEXP, 0);
    EXPECT_EQ(data.Coin, 7);
    EXPECT_EQ(data.TalentStone, 2);
    EXPECT_EQ(data.RemainStaminaForEnterBattle, 0);
    player.AddStaminaForEnterBattle(1000);
    EXPECT_EQ(data.RemainStaminaForEnterBattle, data.MaxRemainStaminaForEnterBattle);
    player.flush();
    EXPECT_EQ(GameDataHelper::LoadPlayerStuffData()->SyncXp, 30001u);
}

TEST_F(PlayerOperations, NoneIsForgottenBeforeTheNextStart) {
    using Operation = std::function<void()>;
    const std::pair<const char*, Operation> operations[] = {
        {"gems", [&] { player.AddGems(5); }},
        {"coins", [&] { player.AddCoin(5); }},
        {"stones", [&] { player.AddTalentStone(5); }},
        {"energy", [&] { player.AddStaminaForEnterBattle(-3); }},
        {"trophies", [&] { player.AddImmediateBonusAfterBattle(25, 0, 0, 0); }},
        {"experience", [&] { player.IncreasePlayerXP(5); }},
        {"victory", [&] { player.IncreaseWinCount(); }},
        {"defeat", [&] { player.DecreaseWinCount(); }},
        {"unit",
         [&] {
             player.UnlockCharacterCard({ELF, DRUID});
         }},
        {"unit seen", [&] { player.RefreshNewUnitList(); }},
        {"unit for gems",
         [&] {
             player.BuyCharacterCard({ORC, BEAST}, 0);
         }},
        {"offer", [&] { player.setOnBonusCharacter(std::array{CharacterSoldierKind(ELF, GROVE)}); }},
        {"choice", [&] { player.SetOffBonusCharacter(); }},
        {"land", [&] { player.AddNewMap(MINI_MAP::ICE); }},
        {"stickers", [&] { player.UnlockStickerSet(STICKER_SET::AXE); }},
        {"used sticker",
         [] {
             StickerHelper::AddStickerToHistories({STICKER_SET::GUNNER, "cry"});
         }},
        {"thanks", [&] { player.ClaimUltimateThankYouReward(); }},
        {"skin", [&] { player.ChangeDataSoldierSkin(HUMAN, GIANT, SOLDIER_SKIN_TYPE::GOLDEN); }},
        {"talents",
         [&] {
             player.ChangeDataSoldierTalentBranchIndices(HUMAN, GIANT, {0, 1, 1});
         }},
        {"talents to choose",
         [&] {
             player.UnlockTalentTreeForSoldier(HUMAN, GIANT, {0, 1, 0});
         }},
        {"book of knowledge", [&] { player.AddXpTomeBook(XP_TOME_BOOK::LEVEL_2, 1); }},
        {"book of glory", [&] { player.AddTrophyTomeBook(TROPHY_TOME_BOOK::LEVEL_2, 1); }},
        {"rotation", [&] { player.UpdateNewRotationHeroes(std::array{CharacterSoldierKind(ORC, AXE)}); }},
        {"achievement", [&] { device.achievements.UpdateAchievement(ACHIEVEMENT::CHARGE); }},
    };
    auto onDisk = [&] {
        SavedPlayerData saved = device.saved();
        saved.TotalPlayedTimeTicks = 0;
        return engine::json::toText(saved);
    };
    std::string before = onDisk();
    for (const auto& [name, change] : operations) {
        change();
        const std::string after = onDisk();
        EXPECT_NE(after, before) << name;
        player.SavePlayerData();
        EXPECT_EQ(onDisk(), after) << name;
        before = after;
    }
}

TEST_F(PlayerOperations, OneLevelIsGainedAtATime) {
    int needed = data.Design_Data.NextLevelExpPoint;
    EXPECT_FALSE(player.IncreasePlayerXP(needed - 1));
    EXPECT_TRUE(player.IncreasePlayerXP(10 * needed));
    EXPECT_EQ(data.Level, 2);
    EXPECT_EQ(data.LevelXP, 10 * needed - 1);
    EXPECT_GT(data.Design_Data.NextLevelExpPoint, needed);

    data.Level = 15;
    data.LevelXP = 0;
    EXPECT_FALSE(player.IncreasePlayerXP(1'000'000));
    EXPECT_EQ(data.LevelXP, 0);
}

TEST_F(PlayerOperations, ResultsInARowMoveTheRanks) {
    for (int i = 0; i < 30; ++i) player.IncreaseWinCount();
    EXPECT_EQ(data.RankID, 1);
    EXPECT_GT(data.AIRankID, 0);
    EXPECT_EQ(data.TotalWin, 30u);
    int rank = data.AIRankID;
    player.DecreaseWinCount();
    EXPECT_EQ(data.ContinuousWinCount, 0);
    EXPECT_GE(data.AIRankID, rank - 1);
    for (int i = 0; i < 200; ++i) player.DecreaseWinCount();
    EXPECT_EQ(data.RankID, 0);
    EXPECT_EQ(data.AIRankID, 0);
    EXPECT_EQ(data.TotalLose, 201u);
}

TEST_F(PlayerOperations, AnUnlockIsMarkedNewUntilSeen) {
    player.UnlockCharacterCard({ELF, DRUID});
    player.UnlockCharacterCard({ELF, DRUID});
    EXPECT_EQ(device.saved().NewUnits.size(), 1u);
    EXPECT_EQ(device.saved().UnlockSoldierClasses.size(), 7u);
    EXPECT_EQ(player.GetNewUnit().SoldierClass, DRUID);
    player.RefreshNewUnitList();
    EXPECT_TRUE(device.saved().NewUnits.empty());

    // A list changed by hand is stored by either save.
    player.UnlockSoldierKinds.push_back({ORC, RIDER});
    player.SavePlayerFileData();
    EXPECT_EQ(device.saved().UnlockSoldierClasses.size(), 8u);
}

TEST_F(PlayerOperations, SkinAndTalentsBelongToAKind) {
    player.ChangeDataSoldierTalentBranchIndices(HUMAN, GIANT, {0, 1, 1});
    player.ChangeDataSoldierSkin(HUMAN, GIANT, SOLDIER_SKIN_TYPE::GOLDEN);
    CharacterSoldierKind giant = player.GetDataSoldierWithSkinAndTalents(HUMAN, GIANT);
    EXPECT_EQ(giant.SoldierSkinType, SOLDIER_SKIN_TYPE::GOLDEN);
    EXPECT_EQ(giant.TalentBranchSelectedIndices, (TalentTree{0, 1, 1}));
    EXPECT_EQ(device.saved().EquippedSkinTypes.size(), 1u);
    EXPECT_EQ(player.GetDataSoldierTalentBranchIndices(HUMAN, LANCER), (TalentTree{0, 0, 1}));
    player.ChangeDataSoldierSkin(HUMAN, LANCER, SOLDIER_SKIN_TYPE::GOLDEN);
    EXPECT_EQ(player.GetDataSoldierTalentBranchIndices(HUMAN, LANCER), (TalentTree{0, 0, 1}));

    player.UnlockTalentTreeForSoldier(ORC, AXE, {1, 0, 1});
    player.UnlockTalentTreeForSoldier(ORC, AXE, {0, 1, 1});
    EXPECT_EQ(player.GetSoldierTalentTreeUnlockables(AXE), (std::vector<TalentTree>{{0, 0, 1}, {0, 1, 1}}));
    EXPECT_EQ(player.GetDataSoldierTalentBranchIndices(ORC, AXE),
              (TalentTree{0, 0, 1}));  // the others wait to be chosen
    player.UnlockTalentTreeForSoldier(ORC, AXE, {0, 0, 0});
    player.ChangeDataSoldierTalentBranchIndices(ORC, AXE, {0, 0, 0});
    EXPECT_EQ(player.GetDataSoldierTalentBranchIndices(ORC, AXE), TalentTree{});
}

TEST_F(PlayerOperations, BooksAndDeploymentsAddUp) {
    player.AddXpTomeBook(XP_TOME_BOOK::LEVEL_3, 2);
    player.AddXpTomeBook(XP_TOME_BOOK::LEVEL_3, -1);
    player.AddTrophyTomeBook(TROPHY_TOME_BOOK::LEVEL_1, -1);
    EXPECT_EQ(device.saved().PlayerXpTomeBookRemain.at(0).number, 1);
    EXPECT_EQ(device.saved().PlayerTrophyTomeBookRemain.at(0).number, 0);

    player.IncreaseUsingUnit(HUMAN, SWORDMAN, 3);
    player.IncreaseUsingUnit(UNDEAD, DRAGON, 3);
    EXPECT_EQ(player.UsageUnits.front().NumberUsage, 3u);
    EXPECT_EQ(player.UsageUnits.back().NumberUsage, 1u);
}

TEST_F(PlayerOperations, DailyRewardsBeginAnewAfterTheLast) {
    for (auto [day, shown] : {std::pair{1, 1}, {28, 28}, {29, 1}, {56, 28}}) {
        data.DailyCurrentDay = day;
        EXPECT_EQ(player.GetCurrentDailyRewardCurrentDay(), shown) << day;
    }
}

TEST_F(PlayerOperations, RotationIsNewWhenOneClassIs) {
    std::vector<CharacterSoldierKind> first = {{ORC, AXE}, {ELF, DRUID}}, swapped = {{ELF, DRUID}, {ORC, AXE}};
    EXPECT_TRUE(player.CompareWithNewRotationHeroes(first));
    player.UpdateNewRotationHeroes(first);
    EXPECT_FALSE(player.CompareWithNewRotationHeroes(swapped));
    EXPECT_FALSE(player.CompareWithNewRotationHeroes({}));
    swapped[0] = {HUMAN, PRIEST};
    EXPECT_TRUE(player.CompareWithNewRotationHeroes(swapped));
}
