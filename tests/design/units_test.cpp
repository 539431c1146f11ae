#include <gtest/gtest.h>

#include "design/DesignHelper.h"
#include "names/Cards.h"
#include "names/UnitClass.h"

using enum SOLDIER_CLASS;

namespace {
Ser_Soldier unit(SOLDIER_CLASS soldierClass, int level) {  // without talents
    return DesignHelper::GetDesignSoldierData(unitClass(soldierClass).Race, soldierClass, level, -1, -1, -1);
}
}  // namespace

TEST(UnitDesigns, FiguresOfEveryPattern) {
    struct {
        SOLDIER_CLASS soldierClass;
        int level, hp, damage, size, cost;
        float range, rangeFind, speed;
    } cases[] = {
        {SWORDMAN, 2, 125, 50, 5, 3, 0.15f, 1, 0.55f},         {WINGS_RIDER, 2, 24, 66, 3, 4, 1.2f, 1.2f, 0.55f},
        {NECROMANCER_MINION, 2, 25, 60, 4, 0, 0.15f, 1, 0.5f}, {BOMB_SHIP_MINION, 3, 45, 105, 8, 0, 0.15f, 1, 0.65f},
        {LEAFAGON, 3, 3300, 333, 1, 0, 0.15f, 1, 0.2f},        {BOW_MAN, 9, 100, 84, 1, 0, 1.5f, 2, 0},
    };
    for (const auto& c : cases) {
        Ser_Soldier s = unit(c.soldierClass, c.level);
        SCOPED_TRACE(engine::enumName(c.soldierClass));
        EXPECT_EQ(s.JobClass, c.soldierClass);
        EXPECT_EQ(s.Hp, c.hp);
        EXPECT_EQ(s.MinDamage, c.damage);
        EXPECT_EQ(s.MaxDamage, c.damage);
        EXPECT_EQ(s.Size, c.size);
        EXPECT_EQ(s.Cost, c.cost);
        EXPECT_FLOAT_EQ(s.Range, c.range);
        EXPECT_FLOAT_EQ(s.RangeFind, c.rangeFind);
        EXPECT_FLOAT_EQ(s.Speed, c.speed);
    }
    EXPECT_EQ(unit(PRIEST, 1).RangeFind, 0);
    Ser_Soldier balloon = unit(BALLOON, 1);
    EXPECT_EQ(balloon.Range, 0);
    EXPECT_FLOAT_EQ(balloon.RangeBomb, 0.15f);
    EXPECT_EQ(balloon.SoldierType, SOLDIER_TYPE::AIR);
    EXPECT_EQ(unit(WINGS_RIDER, 1).pathToLoadRedPrefab, "Prefabs/Chars/Orc/Red/WingsRider");
}

TEST(UnitDesigns, EveryCardCanFightOnEveryLevel) {
    for (const CharacterSoldierKind& kind : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS)
        for (int level = 1; level <= 3; ++level) {
            Ser_Soldier s = unit(kind.SoldierClass, level);
            EXPECT_TRUE(s.Hp > 0 && s.Size > 0 && s.Cost > 0 && s.Speed > 0 && s.Attack_Speed >= 0 && s.Mass > 0 &&
                        s.PhysicsBodySizeRadius > 0 && !s.Target_Types.empty())
                << engine::enumName(kind.SoldierClass) << " " << level;
            EXPECT_EQ(s.Race, kind.SoldierRace);
        }
}

TEST(UnitDesigns, WrongRaceIsEmptyAndMissingLevelAnError) {
    Ser_Soldier s = DesignHelper::GetDesignSoldierData(SOLDIER_RACE::HUMAN, HUNTRESS, 1);
    EXPECT_EQ(s.Size, 0);
    EXPECT_EQ(s.JobClass, NONE);
    EXPECT_EQ(DesignHelper::GetDesignSoldierData(static_cast<SOLDIER_RACE>(9), static_cast<SOLDIER_CLASS>(99), 1).Size,
              0);
    EXPECT_EQ(unit(SWORDMAN, -5).Level, 1);
    EXPECT_THROW(unit(SWORDMAN, 4), std::out_of_range);
}

TEST(UnitDesigns, CarryTheTalentsOfTheirLevel) {
    auto swordmen = [](int level, int second, int third) {
        return DesignHelper::GetDesignSoldierData(SOLDIER_RACE::HUMAN, SWORDMAN, level, 0, second, third);
    };
    EXPECT_EQ(swordmen(1, 0, 0).Size, unit(SWORDMAN, 1).Size);
    EXPECT_EQ(swordmen(2, 0, 0).Hp, unit(SWORDMAN, 2).Hp + 12);
    EXPECT_EQ(swordmen(2, 1, 0).MinDamage, unit(SWORDMAN, 2).MinDamage + 5);
    EXPECT_EQ(swordmen(3, 0, 0).Size, unit(SWORDMAN, 3).Size + 1);
}

TEST(UnitDesigns, TargetsAreReadFromTheirWords) {
    using enum SOLDIER_TYPE;
    EXPECT_EQ(DesignHelper::GetSoldierTypesFromString("Air and Ground"), (SoldierTypes{GROUND, AIR}));
    EXPECT_EQ(DesignHelper::GetSoldierTypesFromString("tower"), SoldierTypes{TOWER});
    EXPECT_TRUE(DesignHelper::GetSoldierTypesFromString("").empty());
}
