// What talents do to a unit's figures, and what is told of them.
#include <gtest/gtest.h>

#include <map>

#include "design/DesignHelper.h"
#include "design/TalentTrees.h"
#include "engine/base/Log.h"
#include "names/UnitClass.h"

using engine::enumName;
using enum TALENT_ID;
using Values = std::vector<std::string_view>;

namespace {
template <class T>
T changed(TALENT_ID id, const Values& values, T Ser_Soldier::*figure, T before) {
    Ser_Soldier record;
    record.*figure = before;
    Talent(id, values).ExecuteAtGetDesign(record);
    return record.*figure;
}
}  // namespace

TEST(Talents, RaiseFiguresOfTheDesign) {
    struct {
        TALENT_ID id;
        Values values;
        int Ser_Soldier::*figure;
        int before, after;
    } whole[] = {
        {HEALTH, {"10", "5"}, &Ser_Soldier::Hp, 120, 137},
        {HEALTH, {"10", "0"}, &Ser_Soldier::Hp, 115, 126},  // 10 % is a little less in single precision
        {HEALTH, {"1", "0"}, &Ser_Soldier::Hp, 250, 252},   // halves go to the even neighbour
        {HEALTH, {"1", "0"}, &Ser_Soldier::Hp, 350, 354},
        {COST, {"-50", "0"}, &Ser_Soldier::Cost, 3, 1},
        {DAMAGE, {"10", "0"}, &Ser_Soldier::MinDamage, 30, 33},
        {DAMAGE, {"10", "0"}, &Ser_Soldier::MaxDamage, 30, 33},
        {DAMAGE, {"10", "0"}, &Ser_Soldier::Hp, 200, 200},
    };
    for (const auto& c : whole) EXPECT_EQ(changed(c.id, c.values, c.figure, c.before), c.after) << enumName(c.id);

    struct {
        TALENT_ID id;
        Values values;
        float Ser_Soldier::*figure;
        float before, after;
    } real[] = {
        {RANGE, {"10", "0"}, &Ser_Soldier::Range, 1.5f, 1.5f},  // a percentage comes out as whole units
        {RANGE, {"0", "0.25"}, &Ser_Soldier::Range, 1.5f, 1.75f},
        {MOVE_SPEED, {"0", "20"}, &Ser_Soldier::Speed, 0.5f, 0.7f},  // in pixels
        {ATTACK_SPEED, {"30", "0"}, &Ser_Soldier::Attack_Speed, 12, 16},
        {DEPLOY_TIME, {"-10", "0"}, &Ser_Soldier::Deploy_Time, 5, 4},  // rounds down
        {ATTACK_BUFF, {"5"}, &Ser_Soldier::Attack_Buff, 10.5f, 15.5f},
    };
    for (const auto& c : real) EXPECT_FLOAT_EQ(changed(c.id, c.values, c.figure, c.before), c.after) << enumName(c.id);
}

TEST(Talents, BrokenValuesChangeNothingAndAreLogged) {
    for (const Values& values : {Values{"10", "x"}, Values{"10"}, Values{"10", "1.5"}, Values{}}) {
        engine::log::Capture log;
        EXPECT_EQ(changed(SIZE, values, &Ser_Soldier::Size, 20), 20);
        EXPECT_EQ(log.count("SetParametersFromDesign Size Talent: "), 1);
    }
}

// Broken values read as zeros, so no text may show one.
TEST(Talents, FillTheTextOfEveryBranch) {
    std::map<std::tuple<SOLDIER_CLASS, int, int>, std::string> texts;
    for (int i = 0; i < engine::enumCount<SOLDIER_CLASS>; ++i) {
        const auto soldierClass = static_cast<SOLDIER_CLASS>(i);
        const SoldierTalentDesign* tree = GetTalentBySoldier(soldierClass);
        EXPECT_TRUE(!tree || unitClass(soldierClass).isCard()) << enumName(soldierClass);
        for (int level = 1; tree && level <= 3; ++level)
            for (int branch = 0; branch < 2; ++branch) {
                const Talent* talent = tree->at(level, branch);
                if (!talent) continue;
                EXPECT_NE(talent->GetTalentID(), BASE) << enumName(soldierClass) << level << branch;
                std::string text(DesignHelper::GetSoldierTalentDescription(unitClass(soldierClass).Race, soldierClass,
                                                                           level, branch));
                const std::vector<std::string> values = talent->GetDisplayValueParameter();
                for (std::size_t v = 0; v < values.size(); ++v)
                    if (values[v] != "0" && values[v] != "0%")
                        text = engine::replaceAll(text, engine::join("[param", v + 1, "]"), values[v]);
                EXPECT_FALSE(text.empty()) << enumName(soldierClass) << level << branch;
                EXPECT_EQ(text.find("[param"), std::string::npos) << enumName(soldierClass) << ": " << text;
                texts[{soldierClass, level, branch}] = text;
            }
    }
    EXPECT_EQ((texts[{SOLDIER_CLASS::CAVALRY, 3, 0}]), "Block 30% damage from range units");
    EXPECT_EQ((texts[{SOLDIER_CLASS::CAVALRY, 3, 1}]), "x1.5 damage on building");
    EXPECT_EQ((texts[{SOLDIER_CLASS::DRUID, 2, 1}]), "+ 1 seconds Root effect.");
    EXPECT_EQ((texts[{SOLDIER_CLASS::HUNTRESS, 3, 0}]), "Have 20% chance to deal 200% damage.");
}

// Some units don't pause between their attacks, so there is nothing to take from a pause.
TEST(Talents, ShortenAnAttackByWhatTheirTextSays) {
    auto seconds = [](const Ser_Soldier& unit) { return unit.Attack_Speed + unit.AttackFrames; };
    int seen = 0;
    for (int i = 0; i < engine::enumCount<SOLDIER_CLASS>; ++i) {
        const auto soldierClass = static_cast<SOLDIER_CLASS>(i);
        const SoldierTalentDesign* tree = GetTalentBySoldier(soldierClass);
        for (int branch = 0; tree && branch < 4; ++branch) {
            const Talent* talent = tree->at(2 + branch / 2, branch % 2);
            if (!talent || talent->GetTalentID() != ATTACK_SPEED) continue;
            const Ser_Soldier before =
                DesignHelper::GetDesignSoldierData(unitClass(soldierClass).Race, soldierClass, 1);
            Ser_Soldier after = before;
            talent->ExecuteAtGetDesign(after);
            EXPECT_NEAR(seconds(before) - seconds(after),
                        engine::parseFloat(talent->GetDisplayValueParameter().back()).value_or(0), 0.001f)
                << enumName(soldierClass);
            EXPECT_GE(after.Attack_Speed, 0) << enumName(soldierClass);
            EXPECT_LT(after.AttackDealDamageFrameIndex, after.AttackFrames) << enumName(soldierClass);
            ++seen;
        }
    }
    EXPECT_GT(seen, 5);
}
