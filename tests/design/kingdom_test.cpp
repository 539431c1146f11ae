#include <gtest/gtest.h>

#include "design/DesignHelper.h"

TEST(KingdomDesigns, BuildingsGrowWithTheKingdom) {
    struct {
        int level, used, castleHp, wallHp;
    } cases[] = {{0, 1, 5600, 4200}, {1, 1, 5600, 4200}, {2, 2, 7000, 5600}, {3, 3, 8400, 7000}, {9, 3, 8400, 7000}};
    for (const auto& c : cases) {
        Ser_Pillar castle = DesignHelper::GetDesignPillarMain(c.level),
                   wall = DesignHelper::GetDesignPillarWall(c.level);
        EXPECT_EQ(castle.Level, c.used);
        EXPECT_EQ(castle.MaxHp, c.castleHp);
        EXPECT_EQ(wall.Level, c.used);
        EXPECT_EQ(wall.MaxHp, c.wallHp);
    }
    EXPECT_EQ(DesignHelper::GetDesignPillarMain(2).AttackPower, 84);
    EXPECT_FLOAT_EQ(DesignHelper::GetDesignPillarMain(2).AOE, 1);
}

TEST(KingdomDesigns, StaminaAndNextUpgrade) {
    struct {
        int level, maxStamina, cost;
        float perRound, seconds;
    } cases[] = {{1, 8, 5, 0.85f, 60}, {2, 10, 8, 1.15f, 45}, {3, 12, 10, 1.35f, 30}, {5, 8, 10, 1.35f, 30}};
    for (const auto& c : cases) {
        Ser_OverallParameters o = DesignHelper::GetDesignOverall(c.level);
        EXPECT_EQ(o.Level, c.level);
        EXPECT_EQ(o.MaxStamina, c.maxStamina);
        EXPECT_FLOAT_EQ(o.StaminaOneRound, c.perRound);
        EXPECT_FLOAT_EQ(o.StaminaRegenerate, 2);
        EXPECT_FLOAT_EQ(o.TimeToNextUpgrade, c.seconds);
        EXPECT_EQ(o.CostToNextUpgrade, c.cost);
    }
    EXPECT_THROW(DesignHelper::GetDesignOverall(0), std::out_of_range);
}

TEST(BattleParameters, RankNeedsStreaksByLevelAndWinRate) {
    struct {
        int level;
        unsigned wins, losses;
        int toRise, toDrop;
    } cases[] = {{3, 6, 4, 3, 2}, {3, 5, 5, 3, 1}, {1, 0, 0, 3, 2}, {12, 1, 9, 2, 2}, {15, 9, 1, 1, 3}};
    for (const auto& c : cases) {
        auto needs = DesignHelper::GetDesignNeedUpDropRank(c.level, c.wins, c.losses);
        ASSERT_TRUE(needs);
        EXPECT_EQ(needs->winsToRise, c.toRise) << c.level << " " << c.wins;
        EXPECT_EQ(needs->lossesToDrop, c.toDrop) << c.level << " " << c.wins;
    }
    EXPECT_FALSE(DesignHelper::GetDesignNeedUpDropRank(16, 1, 1));
}

TEST(BattleParameters, FirstOpponentIsAlwaysABotAndTheLastRowServesAllAbove) {
    auto first = DesignHelper::GetDesignFindMatchPercent(1), later = DesignHelper::GetDesignFindMatchPercent(7);
    EXPECT_EQ(first.aiPercent, 100);
    EXPECT_EQ(first.leastWait, 3);
    EXPECT_EQ(first.longestWait, 5);
    EXPECT_EQ(later.aiPercent, 30);
    EXPECT_EQ(DesignHelper::GetDesignMaxStaminaAtLevel(99), DesignHelper::GetDesignMaxStaminaAtLevel(15));
}
