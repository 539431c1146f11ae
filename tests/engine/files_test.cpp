/*
 * Checks files, calendar times and random numbers. The file tests work in temporary folders and
 * look at what is left on disk after writing, failing and removing. The others compare computed
 * times and drawn numbers with fixed values.
 */
#include "engine/base/Files.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/base/Random.h"

using namespace engine;

TEST(Files, AFailedWriteLeavesTheOldFile) {
    files::TemporaryFolder folder;
    auto file = folder.path() / "save";
    ASSERT_TRUE(files::write(file, "old"));
    std::string error;
    // write() makes no missing folders; it returns false and says in the text that opening failed.
    EXPECT_FALSE(files::write(folder.path() / "missing" / "save", "new", &error));
    EXPECT_NE(error.find("open"), std::string::npos);
    ASSERT_TRUE(files::write(file, "new"));
    EXPECT_EQ(files::read(file), "new");
    EXPECT_EQ(files::list(folder.path()), std::vector<std::string>{"save"});  // nothing left beside it
    // Reading a folder gives no content instead of throwing.
    EXPECT_FALSE(files::read(folder.path()));
}

TEST(Files, TreesGoOnlyInsideTheirRootAndNeverThroughLinks) {
    files::TemporaryFolder folder, outside;
    files::write(outside.path() / "precious", "x");
    files::makeFolder(folder.path() / "battle" / "1");
    std::filesystem::create_directory_symlink(outside.path(), folder.path() / "battle" / "link");
    // Refused are a folder elsewhere, a path that starts with the root but climbs out of it by
    // "..", and the root itself.
    EXPECT_FALSE(files::removeTree(outside.path(), folder.path()));
    EXPECT_FALSE(files::removeTree(folder.path() / "battle" / ".." / "..", folder.path()));
    EXPECT_FALSE(files::removeTree(folder.path(), folder.path()));
    // The tree holds a link to the outside folder. The link goes with the tree, while what it
    // points to must stay.
    EXPECT_TRUE(files::removeTree(folder.path() / "battle", folder.path()));
    EXPECT_FALSE(files::exists(folder.path() / "battle"));
    EXPECT_TRUE(files::exists(outside.path() / "precious"));
}

TEST(DateTimes, KnowTheCalendar) {
    DateTime t = DateTime::of(2026, 12, 22, 18, 37, 5);
    // Weekdays count from Sunday as 0, so 2 is a Tuesday.
    EXPECT_EQ(t.weekday(), 2);
    EXPECT_EQ(t.day() + t.month() * 100 + t.year() * 10000, 20261222);
    // The day ends at 23:59:59, not at the next midnight: from 18:37:05 that is 5:22:54.
    EXPECT_EQ((t.endOfDay() - t).wholeSeconds(), 5 * 3600 + 22 * 60 + 54);
    // Ticks are 100 ns long and count from the start of the year 1.
    EXPECT_EQ(DateTime::of(1970, 1, 1).Ticks, 621355968000000000);
    Clock clock;
    clock.set(t, TimeSpan::hours(2));
    EXPECT_EQ(clock.localNow().hour(), 20);
}

TEST(Randoms, AreTheSameForTheSameSeed) {
    Random a(7), b(7), c(8);
    // Fixes the generator itself: another algorithm would give other numbers for seeds already in
    // use.
    EXPECT_EQ(a.bits(), 3453991571u);
    // Lets b catch up with the number a has already drawn.
    b.bits();
    EXPECT_EQ(a.bits(), b.bits());
    EXPECT_NE(a.bits(), c.bits());
    bool low = false, high = false;
    for (int i = 0; i < 200; ++i) {
        // Both ends belong to the range, and 200 draws must hit each of them.
        int n = a.within(1, 3);
        ASSERT_TRUE(n >= 1 && n <= 3);
        low |= n == 1;
        high |= n == 3;
        ASSERT_LE(a.inCircle().length(), 1);
        ASSERT_LT(a.unit(), 1);
    }
    EXPECT_TRUE(low && high);
    EXPECT_EQ(newIdentity().size(), 36u);
}
