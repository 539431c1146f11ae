// What a unit with a card needs in the design tables: whoever adds one is told here what it still lacks.
#include <gtest/gtest.h>

#include <algorithm>

#include "design/DesignHelper.h"
#include "design/TalentTrees.h"
#include "engine/base/Text.h"
#include "names/Cards.h"

TEST(Cards, HaveAllThatTheyNeed) {
    using namespace DesignHelper;
    constexpr int kHighest = 99;  // more levels than there are
    const auto unlocked = GetDesignAllUnlockCharacterByLevel(kHighest);
    const auto skins = GetDesignAllShopAvatarSkinItem();
    for (const CharacterSoldierKind& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS) {
        const UnitClass& unit = unitClass(card.SoldierClass);
        std::string missing;
        auto needs = [&](bool isThere, const auto&... what) {
            if (!isThere) missing += engine::join("\n  ", what...);
        };
        const std::string race = engine::lowerCase(engine::enumName(unit.Race));
        needs(ConvertDesignNameToClassName(unit.DesignName).isSameUnit(card), "a design name of its own");
        needs(!GetDesignText(unit.NameTxtID).empty(), "its name, \"", unit.NameTxtID, "\", in parameters_text");
        needs(!GetSoldierDesc(unit.DescriptionTxtID).empty(), "\"", unit.DescriptionTxtID, "\" in desc_unit");
        needs(std::ranges::count_if(unlocked, [&](auto& kind) { return kind.isSameUnit(card); }) == 1,
              "one level that unlocks it, in Unlock_Pool");
        needs(GetDesignUnlockCharacterPrice(unit.Race, unit.Class).coins > 0, "a price in ", race, "_price");
        needs(std::ranges::any_of(skins, [&](auto& skin) { return skin.Kind.isSameUnit(card); }),
              "its golden skin in the shop: an id at the end of the others in SHOP_ITEM_ID, its row in iap, and its "
              "place in kGoldenSkins (design/RewardDesigns.cpp)");
        needs(!GetDesignAISoldierBattleType(unit.Class).empty(), "what the computer uses it for, in Type");
        needs(!GetDesignAIPositionTarget(card).empty(), "where the computer puts it, in ai_deploy");
        needs(GetTalentBySoldier(unit.Class), "talents in talents.csv");
        for (int level : {2, 3})
            for (int branch : {0, 1})
                needs(!GetSoldierTalentDescription(unit.Race, unit.Class, level, branch).empty(), "\"Talent ",
                      level - 1, branch == 0 ? " left " : " right ", unit.TalentWord, "\" in talent_text");
        EXPECT_TRUE(missing.empty()) << engine::enumName(unit.Class) << " still needs" << missing;
    }
}
