#include <gtest/gtest.h>

#include "design/DesignHelper.h"
#include "design/tables/DesignTable.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "names/Cards.h"
#include "names/UnitClass.h"

using enum SOLDIER_CLASS;

TEST(DesignTexts, AreFoundByExactIdsAndMissedByName) {
    const engine::log::Capture log;
    EXPECT_EQ(DesignHelper::GetSoldierTalentDescription(SOLDIER_RACE::ELF, HUNTRESS, 3, 1),
              "Split shot and damage in half.");
    EXPECT_EQ(DesignHelper::GetSoldierTalentDescription(SOLDIER_RACE::HUMAN, TREANT, 3, 1), "");
    EXPECT_NE(DesignHelper::GetDesignText("giant"), "");
    EXPECT_EQ(DesignHelper::GetDesignText("Giant"), "");
    EXPECT_TRUE(log.contains("parameters_text: there is no text \"Giant\""));
    for (SOLDIER_RACE race : {SOLDIER_RACE::HUMAN, SOLDIER_RACE::ELF, SOLDIER_RACE::ORC, SOLDIER_RACE::UNDEAD})
        EXPECT_NE(DesignHelper::GetRaceNameText(race), "");
}

// The rows of the table follow the ids: one too many, and every item behind it has another's name and price.
TEST(Shop, EveryItemStandsInItsRow) {
    using namespace DesignHelper;
    auto expectAll = [](const auto& items, auto nameOf) {
        EXPECT_FALSE(items.empty());
        for (const auto& item : items) {
            const std::string name = nameOf(item);
            EXPECT_TRUE(item.Name.find(name) != item.Name.npos) << item.Name << " stands where " << name << " should";
            if constexpr (requires { item.GemCost; })
                EXPECT_GT(item.GemCost, 0) << item.Name;
            else
                EXPECT_GT(item.Price, 0) << item.Name;
        }
    };
    auto always = [](const char* name) { return [name](const auto&) { return name; }; };
    expectAll(GetDesignAllIAP(), always(" of Gems"));
    expectAll(GetDesignAllShopXpItems(), always(" of Knowledge"));
    expectAll(GetDesignAllShopTrophyItems(), always(" of Glory"));
    expectAll(GetDesignAllShopTreasureBookItems(),
              [](const auto& chest) { return chest.IsXp ? "Chest of Knowledge" : "Chest of Glory"; });
    expectAll(GetDesignAllShopAvatarSkinItem(), [](const AvatarShopItem& skin) {
        return engine::join("Golden ", GetDesignText(unitClass(skin.Kind.SoldierClass).NameTxtID));
    });
    expectAll(GetDesignAllShopStickerItems(), [](const StickerShopItem& set) {
        std::string name = engine::lowerCase(engine::enumName(set.StickerSetID));
        name[0] = static_cast<char>(std::toupper(name[0]));
        return name + " Sticker";
    });
    expectAll(GetDesignAllMapItems(), [](const MapShopItem& land) { return std::string(GetDesignMapName(land.ID)); });
    expectAll(GetDesignAllShopCoinItems(), always(" of Coins"));
    expectAll(GetDesignAllShopTalentStoneItems(), always(" of Talent Stones"));
    for (const TradingShopItem& trade : GetDesignAllShopCoinItems()) EXPECT_GT(trade.CoinValue, 0) << trade.Name;
    for (const TradingShopItem& trade : GetDesignAllShopTalentStoneItems())
        EXPECT_GT(trade.TalentStoneValue, 0) << trade.Name;
}

TEST(Shop, WhatIsNotForSaleHasNoPrice) {
    EXPECT_EQ(DesignHelper::GetDesignUnlockCharacterPrice(SOLDIER_RACE::ELF, TREANT_MINION).coins, 0);
    EXPECT_EQ(DesignHelper::GetDesignMapMoney(MINI_MAP::HOLLY), 0);
    EXPECT_EQ(DesignHelper::GetDesignMapMoney(static_cast<MINI_MAP>(7)), 0);
}

TEST(Rewards, AchievementsGrowByStar) {
    struct {
        int star, target, gems;
        bool done;
    } cases[] = {{-1, 0, 0, false}, {0, 5, 3, false}, {1, 20, 5, false}, {2, 100, 7, false}, {3, 0, 0, true}};
    for (const auto& c : cases) {
        Achievement headHunter = DesignHelper::GetDesignAchievementData(1, c.star);
        EXPECT_EQ(headHunter.AchievementName, "Head-Hunter");
        EXPECT_EQ(headHunter.MaxRequireProcess, c.target);
        EXPECT_EQ(headHunter.GemeReward, c.gems);
        EXPECT_EQ(headHunter.GotReward, c.done);
    }
    const int count = engine::enumCount<ACHIEVEMENT>;
    EXPECT_EQ(DesignHelper::GetDesignAllAchievementData().size(), static_cast<std::size_t>(count));
    EXPECT_EQ(DesignHelper::GetDesignAchievementData(count, 0).AchievementName, "");
}

TEST(Rewards, BooksTitansAndFalls) {
    EXPECT_FLOAT_EQ(DesignHelper::GetXpTomeBookBonus(XP_TOME_BOOK::LEVEL_1), 1.08f);
    EXPECT_THROW(DesignHelper::GetTrophyTomeBookBonus(static_cast<TROPHY_TOME_BOOK>(5)), std::out_of_range);
    EXPECT_FLOAT_EQ(DesignHelper::GetTitanTimeBeginSpawn(), 150);
    EXPECT_EQ(DesignHelper::GetDesignWingsRiderFalldownHP(2), 210);
    EXPECT_EQ(DesignHelper::GetCoinDropRateDesign().most, 30);
    for (const auto& row : designTable<DesignRows::achievement_treasure>())
        if (row.item == "avatar_bundle")
            EXPECT_EQ(DesignHelper::GetDesignAchievementTreasureAvatarBundlePercent(), static_cast<float>(row.chance));
}
