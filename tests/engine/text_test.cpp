/*
 * Checks how values become text and how text becomes values again, first for single numbers, names
 * and fields, then for whole structures as JSON. Parsers answer bad input with an empty result
 * that a caller can test. The JSON tests write and read two small nested structures, and cover
 * both a strict reading that fails at the first mistake and a tolerant one that counts wrong
 * values and goes on.
 */
#include "engine/base/Text.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <ctime>

#include "engine/base/Json.h"
#include "engine/base/Random.h"

using namespace engine;

// The values count from 0, so "1" reads as GOLD and "3" is already out of range.
NAMED_ENUM(Metal, IRON, GOLD, SILVER)

TEST(Text, NumbersReadTheSameEverywhere) {
    EXPECT_EQ(join(10.0f, ' ', 12.5f, ' ', -0.0f, ' ', 31.1f, ' ', 0.1f + 0.2f), "10 12.5 0 31.1 0.3");
    EXPECT_EQ(join(true, false, -7, Metal::GOLD), "TrueFalse-7GOLD");
}

// Battles write floats all the time, by a shorter way for ordinary numbers.
TEST(Text, FloatsHaveSevenDigitsWhateverTheirSize) {
    Random dice;
    for (int i = 0; i < 20000; ++i) {
        float value = dice.real(-1, 1) * std::pow(10.0f, static_cast<float>(dice.within(-6, 9)));
        // 12345.125, for example, is exact as a float and lies just between 12345.12 and 12345.13,
        // so the shorter way must settle ties as printf does.
        if (i % 4 == 0) value = std::round(value * 64) / 64;  // also numbers that lie half-way between two texts
        char expected[32];
        std::snprintf(expected, sizeof expected, "%.7g", value);
        // Rounding a small negative number can give -0, which printf writes as "-0" but text
        // writes as "0".
        ASSERT_EQ(text(value), value == 0 ? "0" : expected);
    }
}

TEST(Text, ParsingRefusesWhatIsNoNumber) {
    EXPECT_EQ(parseInt(" +12 "), 12);
    EXPECT_EQ(parseInt("-3"), -3);
    // The long number does not fit an int and must be refused, not cut down or wrapped round.
    for (const char* bad : {"", "1.5", "12x", "+-3", "99999999999", "0x10"}) EXPECT_FALSE(parseInt(bad)) << bad;
    EXPECT_EQ(parseFloat("2.50"), 2.5f);
    for (const char* bad : {"", "nan", "inf", "1,5"}) EXPECT_FALSE(parseFloat(bad)) << bad;
}

TEST(Text, EnumerationsKnowTheirNames) {
    EXPECT_EQ(enumFromText<Metal>("SILVER"), Metal::SILVER);
    EXPECT_EQ(enumFromText<Metal>("1"), Metal::GOLD);
    for (const char* bad : {"TIN", "3", "-1", "", "silver"}) EXPECT_FALSE(enumFromText<Metal>(bad)) << bad;
}

// Two blanks in a row enclose an empty field, and a blank at the end opens one more.
TEST(Text, SplittingKeepsEmptyFields) { EXPECT_EQ(split("a  b ", ' '), (std::vector<std::string>{"a", "", "b", ""})); }

namespace {
struct Coin {
    int value = 1;
    std::optional<std::string> stamp;
    FIELDS(value, stamp)
};
// The order in FIELDS is the order of the keys in the written text.
struct Purse {
    std::string owner;
    std::vector<Coin> coins;
    std::array<std::uint8_t, 2> pockets{};
    Metal metal = Metal::IRON;
    float weight = 0;
    FIELDS(owner, coins, pockets, metal, weight)
};
}  // namespace

TEST(Json, WritesKeysInOrderAndReadsThemBack) {
    Purse purse{"Ann \"B\"\n", {{2, "x"}, {3, {}}}, {7, 255}, Metal::GOLD, 0.1f};
    std::string text = json::toText(purse);
    EXPECT_EQ(text, R"({"owner":"Ann \"B\"\u000a","coins":[{"value":2,"stamp":"x"},{"value":3,"stamp":null}],)"
                    R"("pockets":[7,255],"metal":1,"weight":0.1})");
    auto back = json::fromText<Purse>(text);
    ASSERT_TRUE(back);
    // The structures have no comparison of their own, so writing the copy again shows that nothing
    // was lost.
    EXPECT_EQ(json::toText(*back), text);
}

TEST(Json, SkipsWhatItDoesNotKnowAndKeepsDefaults) {
    auto purse = json::fromText<Purse>(R"( { "new" : {"a":[1,{"b":null}]}, "coins":[{}] , "weight":2 } )");
    ASSERT_TRUE(purse);
    // The empty object still makes a coin, which keeps the default value of 1.
    EXPECT_EQ(purse->coins.at(0).value, 1);
    EXPECT_EQ(purse->weight, 2);
}

TEST(Json, LeavesOutAHundredThousandWrongEntriesInAMoment) {
    std::string cut = "{\"coins\":[\n{\"value\":1}";
    for (int i = 0; i < 100'000; ++i) cut += ",\n{\"value\":\"gold\"}";
    const std::string text = cut + "]}";
    const std::clock_t begin = std::clock();
    // With true, a value of the wrong type is counted and passed over instead of ending the
    // reading.
    json::Reader in(text, true);
    Purse purse;
    json::read(in, purse);
    // Processor time, with room for slow machines. Work that grew with the square of the entries,
    // such as counting lines from the start for each misfit, would not fit in it.
    EXPECT_LT(std::clock() - begin, 2 * CLOCKS_PER_SEC);
    EXPECT_FALSE(in.failed());
    // Just the wrong values are left out: their coins stay with defaults, so one good coin and
    // 100'000 others remain.
    EXPECT_EQ(purse.coins.size(), 100'001u);
    EXPECT_EQ(in.misfits(), 100'000);
    EXPECT_EQ(in.firstMisfit(), "value: number expected at line 3, column 10");

    json::Reader broken(cut, true);
    json::read(broken, purse);
    EXPECT_EQ(broken.error(), "\"]\" expected at line 100002, column 17");
}

TEST(Json, BrokenTextFailsWithItsPlace) {
    std::string deep(200, '[');
    // Besides cut-off texts, these hold a number too big for a byte, three values for an array of
    // two, an enumeration by name and signs after the end. Even the empty text must report a
    // place.
    for (std::string bad : {std::string(R"({"owner":"x)"), std::string(R"({"pockets":[1,256]})"), "{\"new\":" + deep,
                            std::string(R"({"pockets":[1,2,3]})"), std::string(R"({"metal":"GOLD"})"),
                            std::string("{}x"), std::string(R"({"owner":"\u12"})"), std::string()}) {
        std::string error;
        EXPECT_FALSE(json::fromText<Purse>(bad, &error)) << bad;
        EXPECT_NE(error.find("line 1"), std::string::npos) << error;
    }
}
