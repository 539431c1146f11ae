// Who may meet whom, by the tables that all processes share.
#include <gtest/gtest.h>

#include <future>

#include "engine/base/Text.h"
#include "server/Services.h"
#include "server/core/OpenRooms.h"
#include "server/core/Schema.h"

using server::Company;
using server::Seeker;

namespace {

class Companies : public testing::TestWithParam<Kind> {
protected:
    static std::string home(int number) { return engine::join("198.51.100.", number); }
    static Seeker at(const std::string& uid, const std::string& address) { return {uid, address, "1"}; }

    // Whether they meet, whoever of them opens the room.
    bool meet(const Seeker& one, const Seeker& other) {
        const bool isFound = finds(one, other);
        EXPECT_EQ(finds(other, one), isFound) << one.uid << " and " << other.uid;
        return isFound;
    }
    void hear(const std::string& uid, const std::string& home, const std::string& address, bool isGood = false) {
        rooms.hear({uid, home, address, isGood});
    }
    void pass(double minutes) { now = now + minutes * 60; }

    std::atomic<double> now = 1e9;
    server::Store store{GetParam() == Kind::SQLITE ? sqliteIn({}) : postgresAt(PostgresCluster::newDatabase()), 1};
    server::StoredOpenRooms rooms{store, "us", [](const std::function<void()>& call) { call(); },
                                  [this] { return now.load(); }};

private:
    bool finds(const Seeker& seeker, const Seeker& owner) {
        std::promise<bool> found;
        rooms.add({"room", "", 5}, owner, [](bool isGood) { EXPECT_TRUE(isGood); });
        rooms.take(seeker, 5, 5, [&](const auto& room) { found.set_value(room.has_value()); });
        rooms.remove("room");
        return found.get_future().get();
    }
};

}  // namespace

TEST_P(Companies, PartWhoHasFoughtInVain) {
    const Seeker anna = at("anna", home(1)), thief = at("thief", home(2)), neighbour = at("carl", home(2));
    hear("anna", home(1), home(2));
    EXPECT_TRUE(meet(anna, thief)) << "once may happen";
    hear("anna", home(1), home(2));
    EXPECT_FALSE(meet(anna, thief));
    EXPECT_FALSE(meet(anna, neighbour)) << "guests are made in no time, addresses are not";
    EXPECT_TRUE(meet(at("ben", home(1)), thief)) << "he has not met him yet";
    pass(1.1);
    EXPECT_TRUE(meet(anna, thief));
    hear("anna", home(1), home(2));
    pass(3.9);
    EXPECT_FALSE(meet(anna, thief)) << "four times as long";
    pass(0.2);
    hear("anna", home(1), home(2), true);
    hear("anna", home(1), home(2));
    EXPECT_TRUE(meet(anna, thief)) << "they had a battle in between";
    const Seeker eva = at("eva", home(3)), finn = at("finn", home(3));
    for (int battle = 1; battle <= 2; ++battle) hear("eva", home(3), home(3));
    EXPECT_FALSE(meet(eva, finn));
    pass(0.3);
    EXPECT_TRUE(meet(eva, finn)) << "neighbours have few others";
    for (int battle = 1; battle <= 9; ++battle) hear("anna", home(1), home(2));
    pass(59);
    EXPECT_FALSE(meet(anna, thief));
    pass(2);
    hear("anna", home(1), home(3));  // which forgets what is old
    hear("anna", home(1), home(2));
    EXPECT_TRUE(meet(anna, thief)) << "after an hour all is forgotten";
}

TEST_P(Companies, LeaveThoseToThemselvesOfWhomManyComplain) {
    const Seeker anna = at("anna", home(1)), thief = at("thief", home(2)), other = at("other", home(3));
    for (int guest = 0; guest < 100; ++guest) hear(engine::join("guest", guest), home(4), home(1));
    pass(0.1);
    EXPECT_TRUE(meet(anna, other)) << "all of them at one address";
    for (int victim = 11; victim < 19; ++victim) {
        EXPECT_TRUE(meet(anna, thief));
        hear(engine::join("victim", victim), home(victim), home(2));
        hear(engine::join("victim", victim), home(victim), home(3));
        pass(0.1);
    }
    EXPECT_FALSE(meet(anna, thief));
    EXPECT_TRUE(meet(other, thief)) << "they are both bad company";
    for (int victim = 21; victim < 29; ++victim) hear(engine::join("victim", victim), home(victim), home(2), true);
    pass(0.1);
    EXPECT_TRUE(meet(anna, thief)) << "as many say otherwise";
}

TEST_P(Companies, LetFriendsMeetWhateverOthersSay) {
    const std::string word = "\xC3\x9C" + std::string(1000, '\xFF');  // neither short nor a text
    const Seeker anna = at("anna", home(1)), ben = at("ben", home(2));
    for (int battle = 0; battle < 3; ++battle) hear("anna", home(1), home(2));
    for (int guest = 11; guest < 30; ++guest) hear(engine::join("guest", guest), home(guest), home(1));
    EXPECT_FALSE(meet(anna, ben));
    EXPECT_TRUE(meet(Company::friendOf(word, anna), Company::friendOf(word, ben)));
    EXPECT_FALSE(meet(Company::friendOf(word, anna), Company::friendOf("another", ben)));
    EXPECT_FALSE(meet(Company::friendOf(word, anna), at("carl", home(3))));
}

INSTANTIATE_TEST_SUITE_P(, Companies, testing::Values(Kind::SQLITE, Kind::POSTGRES),
                         [](const auto& info) { return nameOf(info.param); });

TEST(Company, TakesAHouseholdForOneAddress) {
    EXPECT_EQ(Company::placeOf("192.0.2.1"), "192.0.2.1");
    EXPECT_EQ(Company::placeOf("2001:db8:1:ff00::"), Company::placeOf("2001:db8:1::5"));
    EXPECT_NE(Company::placeOf("2001:db8:1::"), Company::placeOf("2001:db8:2::"));
}

// While an update runs, both open rooms in one table.
TEST(Company, SharesItsRoomsWithAnOlderProgram) {
    const auto database = postgresAt(PostgresCluster::newDatabase())();
    database->run(
        "CREATE UNLOGGED TABLE room (id TEXT PRIMARY KEY, node TEXT NOT NULL, uid TEXT NOT NULL, "
        "version TEXT NOT NULL, region TEXT NOT NULL, level BIGINT NOT NULL, opened BIGINT NOT NULL)");
    server::prepareTables(*database);
    database->run(
        "INSERT INTO room (id, node, uid, version, region, level, opened) "
        "VALUES ('old', 'b1', 'ben', '1', 'us', 5, 1000000)");
    const auto room = Company("us").find(*database, {"anna", "192.0.2.1", "1"}, 5, 5, 1'000'001);
    ASSERT_TRUE(room);
    EXPECT_EQ(room->node, "b1");
}
