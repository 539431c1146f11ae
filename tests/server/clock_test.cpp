// Clocks that somebody sets, or that start in the wrong year.
#include <gtest/gtest.h>

#include "engine/base/Text.h"
#include "server/Services.h"
#include "server/core/Accounts.h"
#include "server/core/Schema.h"

using namespace server::accounts;

namespace {

constexpr std::int64_t kDay = 86400, kToday = 20'000 * kDay;

class Accounts : public testing::TestWithParam<Kind> {};

}  // namespace

TEST_P(Accounts, EndOnlyWhenTheClockCanBeTrusted) {
    struct Case {
        const char* what;
        int days;          // since a guest was seen last each week
        int ahead;         // days that the clock is ahead
        bool someoneCame;  // by that clock
        bool isDeleted;    // who has been away for 500 days
    };
    const Case cases[] = {
        {"a busy service", 500, 0, false, true},
        {"a service that is young", 100, 0, false, false},
        {"a clock that is years ahead", 500, 2000, false, false},
        {"the same, and a guest came before it was cleaned", 500, 2000, true, false},
        {"a clock that is a year ahead", 500, 365, true, false},
    };
    const std::unique_ptr<server::Database> database =
        GetParam() == Kind::SQLITE ? sqliteIn({})() : postgresAt(PostgresCluster::newDatabase())();
    server::prepareTables(*database);
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        database->run("DELETE FROM player");
        const std::string old = online::newKey();
        std::string yesterday;
        makeGuest(*database, old, kToday - 500 * kDay);
        for (int day = c.days; day > 0; day -= 7)
            makeGuest(*database, yesterday = online::newKey(), kToday - day * kDay);
        const std::int64_t now = kToday + c.ahead * kDay;
        if (c.someoneCame) makeGuest(*database, online::newKey(), now);
        clean(*database, now + 60);
        EXPECT_TRUE(playerOf(*database, yesterday, now));
        EXPECT_EQ(!playerOf(*database, old, now), c.isDeleted);
    }
}

INSTANTIATE_TEST_SUITE_P(, Accounts, testing::Values(Kind::SQLITE, Kind::POSTGRES),
                         [](const auto& info) { return nameOf(info.param); });

TEST(Service, AnswersAfterItsClockIsSetBack) {
    std::atomic<double> now = 1e9;
    server::SocketServer::Options options;
    options.service.open = sqliteIn({});
    options.service.now = [&] { return now.load(); };
    RunningServer server(std::move(options));
    Device device(server.address());
    ASSERT_EQ(device.ask(online::Method::POST, "/v1/session").status, 200);
    now = now - 3600;
    EXPECT_EQ(device.ask(online::Method::POST, "/v1/session").status, 200);
}
