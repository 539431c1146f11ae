// What whoever runs the service does with a player, while the service runs.
#include <gtest/gtest.h>

#include "engine/base/Json.h"
#include "online/wire/Requests.h"
#include "server/Services.h"
#include "server/core/Schema.h"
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
        ben.ask(PUT, "/v1/me/files/playerstuffdata", R"({"SyncXp":70,"Level":1})");
        ben.ask(PUT, "/v1/me/files/aside_playerstuffdata", R"({"SyncXp":9,"Level":2})");
        for (const std::string file : {"playerdata", "playerdecksdata"}) {
            exchange(false);  // his line was cut, and only a part has come
            EXPECT_EQ(ben.ask(PUT, "/v1/me/files/aside_" + file, "other").status, 204);
        }
        exchange(true);
        EXPECT_EQ(ben.ask(GET, "/v1/me/files/playerdata").body, "other");
        EXPECT_EQ(ben.ask(GET, "/v1/me/files/aside_playerdata").body, "one");
        EXPECT_EQ(ben.ask(GET, "/v1/me/files/playerstuffdata").body, R"({"SyncXp":1000070,"Level":2})")
            << "out of reach for a device that plays on";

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

// Whoever adds a table need not think of this one: each that knows players gets a row of his.
TEST(Upkeep, LeavesNothingOfARemovedPlayer) {
    const auto database = sqliteIn("")();
    server::prepareTables(*database);
    const std::string anna = "anna";
    const server::Rows tables = database->run(
        "SELECT t.schema || '.' || t.name, group_concat('$1') FROM pragma_table_list t, "
        "pragma_table_info(t.name, t.schema) c WHERE t.type = 'table' GROUP BY 1 HAVING SUM(c.name = 'uid') > 0 "
        "ORDER BY t.name <> 'player'");  // the others refer to it
    EXPECT_GE(tables.size(), 7u);
    for (const server::Row& table : tables)
        database->run("INSERT INTO " + table.text(0) + " VALUES (" + table.text(1) + ")", {anna});
    EXPECT_TRUE(server::upkeep::remove(*database, anna));
    for (const server::Row& table : tables)
        EXPECT_TRUE(database->run("SELECT 1 FROM " + table.text(0) + " WHERE uid = $1", {anna}).empty())
            << table.text(0);
}

TEST(Upkeep, TakesOnlySettingsThatDoSomething) {
    engine::files::TemporaryFolder folder;
    const auto database = sqliteIn(folder.path() / "service.db")();
    server::prepareTables(*database);
    database->run("INSERT INTO setting (name, value) VALUES ('limit_of_yore', '1'), ('limit_guests', 'many')");
    const auto isTaken = [&](const std::string& setting) {
        try {
            server::upkeep::set(*database, setting);
            return true;
        } catch (const std::runtime_error&) {
            return false;
        }
    };
    for (const char* setting :
         {"GameVersion=24", "trophies_min=-30", "HeroRotation1=Wings Rider", "HeroRotation1=NONE", "limit_guests=0",
          "GameUrlUpdate=https://example.org/new?x=1", "Photon_Setting_Zone=us;eu", "pages=https://play.example.org",
          "regions=eu=https://eu.example.org;home=http://192.168.1.20:7780",
          "GameVersion=", "GameVersion=", "limit_of_yore=2", "limit_of_yore="})  // another version's
        EXPECT_TRUE(isTaken(setting)) << setting;
    for (const char* setting :
         {"GameVersoin=24", "GameVersion=new", "GameVersion=-1", "GameVersion", "HeroRotation1=Wing Rider",
          "limit_gusts=100", "limit_guests=many", "limit_guests=-1", "limit_connections=1", "shut_out_nobody=insults",
          "GameUrlUpdate=example.org", "Photon_Setting_Zone=us, eu", "pages=https://play.example.org/",
          "regions=https://eu.example.org", "limit_of_yore=2"})
        EXPECT_FALSE(isTaken(setting)) << setting;
}
