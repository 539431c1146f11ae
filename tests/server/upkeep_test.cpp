// What whoever runs the service does with a player, while the service runs.
#include <gtest/gtest.h>

#include "engine/base/Json.h"
#include "online/wire/Requests.h"
#include "server/Services.h"
#include "server/core/Upkeep.h"

using enum online::Method;

TEST(Upkeep, FindsShutsOutAndRemovesAPlayer) {
    engine::files::TemporaryFolder folder;
    for (const auto& open : {sqliteIn(folder.path() / "service.db"), postgresAt(PostgresCluster::newDatabase())}) {
        server::SocketServer::Options options;
        options.service.open = open;
        RunningServer server(std::move(options));
        server::Store outside(open, 1);
        auto idOf = [](Device& device) {
            return engine::json::fromText<online::SessionAnswer>(device.ask(POST, "/v1/session").body)->uid;
        };
        Device anna(server.address()), ben(server.address());
        const std::string name = "An\"na 50%";
        const std::string annas = idOf(anna), bens = idOf(ben);
        for (auto [device, uid, called] : {std::tuple(&anna, annas, name), {&ben, bens, "An\"na 500%"}}) {
            const PlayerDatabaseNode record{.UserID = uid, .PlayerName = called};
            ASSERT_EQ(device->ask(PUT, "/v1/me/record", engine::json::toText(record)).status, 204);
            ASSERT_EQ(device->ask(PUT, "/v1/me/files/playerdata", "one").status, 204);
        }
        std::vector<server::upkeep::Person> found;
        outside.runNow([&](server::Database& database) { found = server::upkeep::called(database, name); });
        ASSERT_EQ(found.size(), 1u);
        EXPECT_EQ(found[0].uid, annas);

        auto set = [&](const std::string& setting) {
            EXPECT_TRUE(outside.runNow([&](server::Database& database) { server::upkeep::set(database, setting); }));
        };
        set("shut_out_" + annas + "=insults");
        EXPECT_EQ(anna.ask(GET, "/v1/me/record").status, 403);
        Listener listener;
        const auto line = anna.wire->openPlay(listener, "", anna.key);
        EXPECT_TRUE(waitUntil(anna.world, [&] { return listener.isClosed; }));
        EXPECT_EQ(ben.ask(GET, "/v1/config").body.find(annas), std::string::npos);
        set("shut_out_" + annas + "=");
        EXPECT_EQ(anna.ask(GET, "/v1/me/record").status, 200);

        // Ben had two kingdoms, and has kept the wrong one.
        auto exchange = [&](bool isThere) {
            outside.runNow(
                [&](server::Database& database) { EXPECT_EQ(server::upkeep::exchange(database, bens), isThere); });
        };
        exchange(false);
        for (const std::string file : {"playerdata", "playerdecksdata"})
            EXPECT_EQ(ben.ask(PUT, "/v1/me/files/aside_" + file, "other").status, 204);
        ben.ask(PUT, "/v1/me/files/playerstuffdata", R"({"SyncXp":70,"Level":1})");
        ben.ask(PUT, "/v1/me/files/aside_playerstuffdata", R"({"SyncXp":9,"Level":2})");
        exchange(true);
        EXPECT_EQ(ben.ask(GET, "/v1/me/files/playerdata").body, "other");
        EXPECT_EQ(ben.ask(GET, "/v1/me/files/aside_playerdata").body, "one");
        EXPECT_EQ(ben.ask(GET, "/v1/me/files/playerstuffdata").body, R"({"SyncXp":71,"Level":2})");

        EXPECT_TRUE(outside.runNow([&](server::Database& database) {
            EXPECT_TRUE(server::upkeep::remove(database, annas));
            EXPECT_FALSE(server::upkeep::remove(database, annas));
        }));
        EXPECT_EQ(anna.ask(GET, "/v1/me/record").status, 401);
        EXPECT_NE(idOf(anna), annas);
        EXPECT_EQ(anna.ask(GET, "/v1/me/files/playerdata").status, 404);
        EXPECT_EQ(ben.ask(GET, "/v1/me/files/playerdata").body, "other");
    }
}
