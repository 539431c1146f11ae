#include "platform/Options.h"

#include <gtest/gtest.h>

namespace {
std::optional<platform::Options> read(std::vector<std::string> words, std::string& help) {
    std::vector<char*> argv{help.data()};
    for (std::string& word : words) argv.push_back(word.data());
    return platform::Options::read(static_cast<int>(argv.size()), argv.data(), 
                                   {{"--page", "NAME", "begins with it"}, {"--quiet", "", "says nothing"}}, help);
}

TEST(Options, readWhatTheyKnowAndExplainTheRest) {
    std::string help;
    auto good = read({"--size", "800x600", "--seed", "18446744073709551615", "--quiet", "--page", "texts", "--at", "1.5"},
                     help);
    ASSERT_TRUE(good);
    EXPECT_EQ(good->width, 800);
    EXPECT_EQ(good->height, 600);
    EXPECT_EQ(good->seed, 18446744073709551615u);
    EXPECT_EQ(good->at, 1.5f);
    EXPECT_EQ(good->own["--page"], "texts");
    EXPECT_TRUE(good->own.contains("--quiet"));

    const std::vector<std::string> wrong[] = {{"--what"},     {"--shot"},         {"--size", "800"}, {"--size", "0x0"},
                                              {"--at", "-1"}, {"--seed", "many"}, {"--page"}};
    for (const auto& words : wrong) {
        help.clear();
        EXPECT_FALSE(read(words, help)) << words[0];
        EXPECT_NE(help.find(words[0]), std::string::npos);
        EXPECT_NE(help.find("--no-window"), std::string::npos);
    }
}
}  // namespace
