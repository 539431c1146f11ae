#include <gtest/gtest.h>

#include "design/DesignHelper.h"
#include "engine/base/Text.h"
#include "names/Cards.h"
#include "names/UnitClass.h"

using enum SOLDIER_CLASS;

TEST(DesignTexts, EveryCardHasItsTexts) {
    for (const CharacterSoldierKind& kind : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        const UnitClass& unit = unitClass(kind.SoldierClass);
        SCOPED_TRACE(engine::enumName(unit.Class));
        EXPECT_NE(DesignHelper::GetDesignText(unit.NameTxtID), "");
        EXPECT_NE(DesignHelper::GetSoldierDesc(unit.DescriptionTxtID), "");
        EXPECT_NE(DesignHelper::GetRaceNameText(unit.Race), "");
        for (int level : {2, 3})
            for (int branch : {0, 1})
                EXPECT_NE(DesignHelper::GetSoldierTalentDescription(unit.Race, unit.Class, level, branch), "");
    }
    EXPECT_EQ(DesignHelper::GetSoldierTalentDescription(SOLDIER_RACE::ELF, HUNTRESS, 3, 1),
              "Split shot and damage in half.");
    EXPECT_EQ(DesignHelper::GetSoldierTalentDescription(SOLDIER_RACE::HUMAN, TREANT, 3, 1), "");
    EXPECT_EQ(DesignHelper::GetDesignText("Giant"), "");  // ids are exact
}

TEST(Shop, EveryItemStandsInItsRow) {
    using namespace DesignHelper;
    auto expect = [](const auto& items, std::size_t count, std::string_view first, std::string_view last,
                     int lastPrice) {
        ASSERT_EQ(items.size(), count);
        EXPECT_EQ(items.front().Name, first);
        EXPECT_EQ(items.back().Name, last);
        if constexpr (requires { items.back().GemCost; })
            EXPECT_EQ(items.back().GemCost, lastPrice);
        else
            EXPECT_EQ(items.back().Price, lastPrice);
    };
    expect(GetDesignAllShopXpItems(), 5, "Booklet of Knowledge", "Compendium of Knowledge", 50);
    expect(GetDesignAllShopTrophyItems(), 5, "Booklet of Glory", "Compendium of Glory", 70);
    expect(GetDesignAllShopTreasureBookItems(), 2, "Chest of Knowledge", "Chest of Glory", 10);
    expect(GetDesignAllShopAvatarSkinItem(), 27, "Golden Swordman", "Golden Boom Ship", 135);
    expect(GetDesignAllShopStickerItems(), 3, "Axe Sticker", "Treant Sticker", 60);
    expect(GetDesignAllMapItems(), 3, "Frozen Island", "Fireland", 200);
    expect(GetDesignAllShopCoinItems(), 6, "Handful of Coins", "Mega Chest of Coins", 550);
    expect(GetDesignAllShopTalentStoneItems(), 6, "Handful of Talent Stones", "Mega Chest of Talent Stones", 550);

    EXPECT_FLOAT_EQ(GetDesignAllIAP().at(1).Price, 4.99f);
    EXPECT_FALSE(GetDesignAllShopTreasureBookItems().back().IsXp);
    EXPECT_EQ(GetDesignAllShopStickerItems().back().StickerSetID, STICKER_SET::TREANT);
    EXPECT_EQ(GetDesignAllMapItems().back().ID, MINI_MAP::VOLCANO);
    EXPECT_EQ(GetDesignAllShopCoinItems().back().CoinValue, 5500);
    EXPECT_EQ(GetDesignAllShopTalentStoneItems().back().TalentStoneValue, 1650);
    for (const AvatarShopItem& skin : GetDesignAllShopAvatarSkinItem()) {
        if (skin.Kind.SoldierClass == SWORDMAN) continue;  // the shop spells him its own way
        EXPECT_EQ(skin.Name, engine::join("Golden ", GetDesignText(unitClass(skin.Kind.SoldierClass).NameTxtID)));
    }
}

TEST(Shop, CardsAndMapsHaveAPrice) {
    for (const CharacterSoldierKind& kind : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS)
        EXPECT_GT(DesignHelper::GetDesignUnlockCharacterPrice(kind.SoldierRace, kind.SoldierClass).coins, 0)
            << engine::enumName(kind.SoldierClass);
    EXPECT_EQ(DesignHelper::GetDesignUnlockCharacterPrice(SOLDIER_RACE::ELF, TREANT_MINION).coins, 0);
    EXPECT_EQ(DesignHelper::GetDesignMapName(MINI_MAP::SMUG), "Outpost");
    EXPECT_EQ(DesignHelper::GetDesignMapMoney(MINI_MAP::HOLLY), 0);
    EXPECT_EQ(DesignHelper::GetDesignMapMoney(static_cast<MINI_MAP>(7)), 0);
}

TEST(Rewards, AchievementsGrowByStar) {
    struct {
        int star, target, gems;
        bool done;
    } cases[] = {{-1, 0, 0, false}, {0, 5, 3, false}, {2, 100, 7, false}, {3, 0, 0, true}};
    for (const auto& c : cases) {
        Achievement headHunter = DesignHelper::GetDesignAchievementData(1, c.star);
        EXPECT_EQ(headHunter.AchievementName, "Head-Hunter");
        EXPECT_EQ(headHunter.MaxRequireProcess, c.target);
        EXPECT_EQ(headHunter.GemeReward, c.gems);
        EXPECT_EQ(headHunter.GotReward, c.done);
    }
    EXPECT_EQ(DesignHelper::GetDesignAchievementData(55, 0).AchievementName, "");
    EXPECT_EQ(DesignHelper::GetDesignAllAchievementData().size(), 55u);
}

TEST(Rewards, BooksTitansAndFalls) {
    EXPECT_FLOAT_EQ(DesignHelper::GetXpTomeBookBonus(XP_TOME_BOOK::LEVEL_1), 1.08f);
    EXPECT_THROW(DesignHelper::GetTrophyTomeBookBonus(static_cast<TROPHY_TOME_BOOK>(5)), std::out_of_range);
    EXPECT_FLOAT_EQ(DesignHelper::GetTitanTimeBeginSpawn(), 150);
    EXPECT_EQ(DesignHelper::GetDesignWingsRiderFalldownHP(2), 210);
    EXPECT_EQ(DesignHelper::GetDesignAllDailyReward().size(), 28u);
    EXPECT_EQ(DesignHelper::GetCoinDropRateDesign().most, 30);
}
