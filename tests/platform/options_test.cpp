#include "platform/Options.h"

#include <gtest/gtest.h>

namespace {

TEST(Options, AreTakenWhereTheyMakeSense) {
    platform::Options options;
    std::string page;
    std::vector<std::string> words;
    bool isQuiet = false;
    std::optional<std::string> friendsWord;
    const engine::CommandLine line("gallery", options.all({{"--page", "NAME", "begins with it", page},
                                                           {"--quiet", "", "says nothing", isQuiet},
                                                           {"--meet", "WORD", "a friend", friendsWord},
                                                           {"", "WORDS", "all else", words}}));
    line.take({"--size", "800x600", "one", "--seed", "18446744073709551615", "--quiet", "--page", "texts", "--at",
               "1.5", "two"});
    EXPECT_EQ(options.width, 800);
    EXPECT_EQ(options.height, 600);
    EXPECT_EQ(options.seed, 18446744073709551615u);
    EXPECT_EQ(options.at, 1.5f);
    EXPECT_EQ(page, "texts");
    EXPECT_TRUE(isQuiet);
    EXPECT_EQ(words, (std::vector<std::string>{"one", "two"}));

    EXPECT_FALSE(friendsWord);
    line.take({"--meet", "--quiet"});
    EXPECT_EQ(friendsWord, "");
    line.take({"--meet", "anna"});
    EXPECT_EQ(friendsWord, "anna");

    const std::vector<std::string> wrong[] = {{"--what"},     {"--shot"},         {"--size", "800"}, {"--size", "0x0"},
                                              {"--at", "-1"}, {"--seed", "many"}, {"--seed", "-1"},  {"--page"}};
    for (const auto& given : wrong) {
        try {
            line.take(given);
            ADD_FAILURE() << given[0];
        } catch (const engine::OptionError& error) {
            EXPECT_NE(std::string(error.what()).find(given[0]), std::string::npos) << error.what();
        }
    }
}

}  // namespace
