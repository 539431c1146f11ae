/*
 * Opens addresses through a Browser whose opener only writes them down, so no real browser starts.
 * Accepted addresses reach the opener unchanged; an empty one is refused in silence, and each of
 * the six bad ones leaves a line in the log.
 */
#include "engine/scene/Browser.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"

TEST(Browser, opensNothingButHttpsAddresses) {
    engine::log::Capture lines;
    engine::Browser browser;
    std::string opened;
    browser.opener = [&](const std::string& address) { opened += address + " "; };
    EXPECT_TRUE(browser.open("https://example.org/a?b=1&c=%20"));
    EXPECT_FALSE(browser.open(""));
    EXPECT_TRUE(lines.lines().empty());
    for (const char* bad :
         {"http://example.org", "file:///etc/passwd", "https://", "https://a b", "https://a\nb", "-h"})
        EXPECT_FALSE(browser.open(bad)) << bad;
    EXPECT_EQ(opened, "https://example.org/a?b=1&c=%20 ");
    EXPECT_EQ(lines.lines().size(), 6u);
}
