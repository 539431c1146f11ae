// What a stranger may take, and what is left for all others.
#include <gtest/gtest.h>

#include <algorithm>
#include <ctime>
#include <future>
#include <map>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/wire/Requests.h"
#include "server/Services.h"
#include "server/core/SqliteDatabase.h"
#include "server/postgres/PostgresDatabase.h"
#include "server/sockets/Gate.h"

using enum online::Method;

namespace {

server::SocketServer::Options with(std::vector<online::Setting> settings) {
    server::SocketServer::Options options;
    options.service.open = sqliteIn({});
    options.service.firstSettings = std::move(settings);
    return options;
}

std::string secretOf(const std::string& kind, const std::string& key) {
    return R"({"provider":")" + kind + R"(","secret":")" + key + "\"}";
}

}  // namespace

TEST(Limits, DoNoHarmWhateverTheyAre) {
    for (const char* value : {"0", "-7", "2147483647", "99999999999", "many"}) {
        SCOPED_TRACE(value);
        std::vector<online::Setting> settings;
        server::Limits names;
        auto visit = [&](std::string_view name, int&) { settings.push_back({engine::join("limit_", name), value}); };
        server::Limits::visitFields(names, visit);
        RunningServer server(with(std::move(settings)));
        Device device(server.address());
        EXPECT_EQ(device.ask(GET, "/v1/health").status, 200);
        const int status = device.ask(POST, "/v1/session").status;
        EXPECT_TRUE(status == 200 || status == 429) << status;
    }
    server::Meter meter(60);
    EXPECT_EQ(meter.wait("anna", 0), 60);
}

// 300 players behind one address, in seconds instead of minutes.
TEST(Limits, LetAWholeSchoolPlay) {
    RunningServer server(with({}));
    Device device(server.address());
    constexpr int kPlayers = 300;
    const std::string save(30'000, 's');
    std::vector<std::unique_ptr<Listener>> listeners;
    std::vector<std::unique_ptr<online::PlayLine>> lines;
    for (int player = 0; player < kPlayers; ++player) {
        device.key = online::newKey();
        ASSERT_EQ(device.ask(POST, "/v1/session").status, 200) << player;
        ASSERT_EQ(device.ask(GET, "/v1/config").status, 200);
        for (const char* file : {"playerdata", "decks", "achievements"})
            ASSERT_EQ(device.ask(PUT, engine::join("/v1/me/files/", file), save).status, 204) << player;
        ASSERT_EQ(device.ask(GET, "/v1/me/files/playerdata").status, 200);
        ASSERT_EQ(device.ask(POST, "/v1/me/events", R"({"batch":"1","events":[{"name":"HERO_BATTLE"}]})").status, 204);
        listeners.push_back(std::make_unique<Listener>());
        lines.push_back(device.wire->openPlay(*listeners.back(), "", device.key));
    }
    const auto all = [&](const auto& isSo) {
        return waitUntil(device.world, [&] { return std::ranges::all_of(listeners, isSo); });
    };
    ASSERT_TRUE(all([](const auto& listener) { return listener->isOpen; }));
    for (int player = 0; player < kPlayers; ++player) {
        online::PlayLine& line = *lines[static_cast<std::size_t>(player)];
        line.send(R"({"op":"hello","version":"1"})");
        if (player % 2 == 0) line.send(engine::join(R"({"op":"open","level":)", player, "}"));
    }
    const auto hasRoom = [](const auto& listener) { return !listener->notice("room").empty(); };
    ASSERT_TRUE(waitUntil(device.world, [&] { return std::ranges::count_if(listeners, hasRoom) == kPlayers / 2; }));
    for (int player = 1; player < kPlayers; player += 2)
        lines[static_cast<std::size_t>(player)]->send(
            engine::join(R"({"op":"find","from":)", player - 1, R"(,"to":)", player - 1, "}"));
    EXPECT_TRUE(all(hasRoom));
}

TEST(Limits, StandBetweenAnAddressAndAllConnections) {
    server::Limits limits;
    limits.connections = 3;
    limits.transfers = 1;
    limits.address_transfers = 2;
    std::vector<std::function<void()>> later;
    server::Gate gate([&](std::function<void()> call) { later.push_back(std::move(call)); });
    std::vector<server::Gate::Pass> inside;
    for (int i = 0; i < 5; ++i)
        if (auto pass = gate.enter("here", limits)) inside.push_back(std::move(pass));
    EXPECT_EQ(inside.size(), 3u);
    EXPECT_TRUE(gate.enter("elsewhere", limits));
    inside.pop_back();
    EXPECT_TRUE(gate.enter("here", limits));
    limits.greetings = 4;
    EXPECT_FALSE(gate.enter("here", limits)) << "too many within the minute";

    std::string going;
    std::map<char, server::Gate::Pass> passes;
    for (const char* file : {"anna 1", "anna 2", "ben 3", "carl 4"})
        gate.carry("here", std::string(file, std::string_view(file).find(' ')), limits,
                   [&, name = file[std::string_view(file).size() - 1]](server::Gate::Pass pass) {
                       going += name;
                       passes[name] = std::move(pass);
                   });
    const auto end = [&](char name) {
        passes.erase(name);
        for (const auto& call : std::exchange(later, {})) call();
    };
    EXPECT_EQ(going, "13") << "one of each player, two of all";
    end('3');
    EXPECT_EQ(going, "134") << "Anna still fetches her first";
    end('1');
    EXPECT_EQ(going, "1342");
}

// A stranger's connections ask again and again, and all battles wait for the same thread.
TEST(Limits, LetNoRequestTakeLong) {
    engine::files::TemporaryFolder folder;
    for (const char* file : {"index.html", "game.js", "game.js.gz"}) engine::files::write(folder.path() / file, "");
    auto options = with({});
    options.site = folder.path();
    RunningServer server(std::move(options));
    constexpr std::size_t kLong = 7000;
    const auto cost = [&](const std::string& asked) {
        std::string requests;
        for (int i = 0; i < 200; ++i) requests += asked + "\r\nHost: localhost\r\n\r\n";
        const std::clock_t begin = std::clock();
        rawAnswer(server.port(), requests + "GET / HTTP/1.1\r\nHost: localhost\r\nConnection: close\r\n\r\n");
        return std::clock() - begin;
    };
    const std::clock_t usual = cost("GET /v1/ready HTTP/1.1\r\nX: " + std::string(kLong, 'x'));
    for (const std::string& asked :
         {"GET /game.js HTTP/1.1\r\nAccept-Encoding: " + std::string(kLong, ','),
          "GET /game.js HTTP/1.1\r\nRange: bytes=" + std::string(kLong, '-'),
          "GET /v1/ready HTTP/1.1\r\nSec-WebSocket-Protocol: " + std::string(kLong, ','),
          "GET /v1/health HTTP/1.1\r\nOrigin: http://localhost\r\nCookie: " + std::string(kLong, ';')})
        EXPECT_LT(cost(asked), 5 * usual) << asked.substr(0, 70);
}

// ---- what is kept ----

TEST(Limits, HoldWhatAPlayerAndAnAddressMayAdd) {
    engine::files::TemporaryFolder folder;
    auto options = with({{"limit_growth", "100"}, {"limit_address_growth", "300"}, {"limit_guests", "6"}});
    options.service.open = sqliteIn(folder.path() / "service.db");
    RunningServer server(std::move(options));
    Device device(server.address());
    std::string events = R"({"batch":")" + std::string(250, 'b') + R"(","events":[{})";
    for (int i = 1; i < 100; ++i) events += ",{}";
    events += "]}";
    const auto refusalAfter = [&] {
        EXPECT_EQ(device.ask(POST, "/v1/session").status, 200);
        for (int requests = 0; requests < 50; ++requests) {
            std::string another = events;
            another.replace(10, 2, std::to_string(requests + 10));
            if (device.ask(POST, "/v1/me/events", another).status == 429) return requests;
        }
        return 50;
    };
    EXPECT_EQ(refusalAfter(), 7) << "100 KB, with 15 for each request";
    device.key = online::newKey();
    EXPECT_EQ(refusalAfter(), 7);
    device.key = online::newKey();
    EXPECT_EQ(refusalAfter(), 6) << "no more from this address";
    EXPECT_EQ(device.ask(PUT, "/v1/me/files/a", "x").status, 429);
    server::SqliteDatabase database(folder.path() / "service.db");
    EXPECT_EQ(database.run("SELECT COUNT(*) FROM event", {}).at(0).number(0), 2000);
    EXPECT_LT(database.run("SELECT MAX(LENGTH(batch)) FROM event", {}).at(0).number(0), 20);

    // A key file that nobody knows makes a player as well.
    int made = 0;
    for (int i = 0; i < 10; ++i) {
        const auto proof = engine::json::fromText<online::CredentialAnswer>(
            device.ask(POST, "/v1/credentials", secretOf("games", online::newKey())).body);
        ASSERT_TRUE(proof);
        const std::string asked = engine::json::toText(online::SessionRequest{proof->credential, online::newKey()});
        made += device.ask(POST, "/v1/session", asked).status == 200;
    }
    EXPECT_EQ(made, 3) << "six, with the three guests";
    const std::string mail = R"({"provider":"email","address":"a@b.c","password":"correct horse","isNew":)";
    EXPECT_EQ(device.ask(POST, "/v1/credentials", mail + "true}").status, 429);
    EXPECT_EQ(device.ask(POST, "/v1/credentials", mail + "false}").status, 403);
}

namespace {

// Everything can be read, and nothing is kept.
std::atomic<bool> isFull;
template <class Database>
struct OnAFullDisk : Database {
    using Database::Database;
    bool hasWritten = false;
    server::Rows run(const std::string& sql, const std::vector<server::Value>& values) override {
        if (sql.starts_with("BEGIN")) hasWritten = false;
        if (isFull && sql == "COMMIT" && hasWritten) throw server::DatabaseError("the disk is full");
        hasWritten |= sql.starts_with("INSERT") || sql.starts_with("UPDATE") || sql.starts_with("DELETE");
        return Database::run(sql, values);
    }
};

class Storage : public testing::TestWithParam<Kind> {};

}  // namespace

TEST_P(Storage, ThatIsFullShowsInTheServicesHealth) {
    isFull = false;
    auto options = with({});
    if (GetParam() == Kind::SQLITE)
        options.service.open = [] { return std::make_unique<OnAFullDisk<server::SqliteDatabase>>(""); };
    else
        options.service.open = [to = PostgresCluster::newDatabase()] {
            return std::make_unique<OnAFullDisk<server::PostgresDatabase>>(to);
        };
    RunningServer server(std::move(options));
    Device device(server.address());
    EXPECT_EQ(device.ask(GET, "/v1/health").status, 200);
    ASSERT_EQ(device.ask(POST, "/v1/session").status, 200);
    isFull = true;
    online::Answer answer;
    EXPECT_TRUE(waitUntil(device.world, [&] { return (answer = device.ask(GET, "/v1/health")).status == 503; }));
    EXPECT_EQ(answer.body, R"({"error":"nothing_can_be_written"})");
    EXPECT_EQ(device.ask(GET, "/v1/ready").status, 204) << "a proxy would let nobody in";
    EXPECT_EQ(device.ask(PUT, "/v1/me/files/a", "x").status, 500);
    EXPECT_EQ(device.ask(GET, "/v1/me/files/a").status, 404) << "what is there can be read";
    isFull = false;
    EXPECT_EQ(device.ask(GET, "/v1/health").status, 200);
}

INSTANTIATE_TEST_SUITE_P(, Storage, testing::Values(Kind::SQLITE, Kind::POSTGRES),
                         [](const auto& info) { return nameOf(info.param); });

// ---- who somebody is ----

TEST(Limits, LetNobodyGuessAPasswordNorWhoHasOne) {
    auto options = with({{"limit_account_failures", "4"}});
    options.isBehindProxy = true;
    RunningServer server(std::move(options));
    int addresses = 0;
    const auto ask = [&](const std::string& path, const std::string& body) {
        const std::string answer = rawAnswer(
            server.port(), engine::join("POST ", path, " HTTP/1.1\r\nHost: localhost\r\nConnection: close\r\n",
                                        "X-Forwarded-For: 192.0.2.", ++addresses, "\r\nAuthorization: Bearer ",
                                        online::newKey(), "\r\nContent-Length: ", body.size(), "\r\n\r\n", body));
        return answer.substr(answer.find(' ') + 1, 3) + answer.substr(answer.find("\r\n\r\n") + 4);
    };
    const auto mail = [](const std::string& who, const std::string& password, bool isNew) {
        return R"({"provider":"email","address":")" + who + R"(@example.org","password":")" + password +
               R"(","isNew":)" + (isNew ? "true}" : "false}");
    };
    const std::string made = ask("/v1/credentials", mail("anna", "correct horse", true));
    const auto proof = engine::json::fromText<online::CredentialAnswer>(made.substr(3));
    ASSERT_TRUE(proof) << made;
    ASSERT_TRUE(ask("/v1/session", engine::json::toText(online::SessionRequest{proof->credential, online::newKey()}))
                    .starts_with("200"));
    // From everywhere, for one who has an account and one who has none.
    std::string heard[2];
    for (int guess = 0; guess < 6; ++guess)
        for (int who = 0; who < 2; ++who)
            heard[who] += ask("/v1/credentials", mail(who ? "Anna" : "Bea", "a wrong horse", false)) + " ";
    EXPECT_EQ(heard[0], heard[1]);
    EXPECT_EQ(std::ranges::count(heard[0], ' '), 6);
    EXPECT_NE(heard[0].find(R"(429{"error":"too_many_failures"})"), std::string::npos) << heard[0];
    EXPECT_EQ(ask("/v1/credentials", mail("anna", "another horse", true)).substr(0, 3),
              ask("/v1/credentials", mail("bea", "another horse", true)).substr(0, 3));
}

TEST(Limits, LetAProviderWhoHangsHoldUpNobodyElse) {
    struct Hanging : server::IdentityProvider {
        explicit Hanging(std::shared_future<void> end) : end(std::move(end)) {}
        std::string page() override {
            end.wait();
            return "";
        }
        std::optional<std::string> subject(const online::CredentialRequest&) override { return std::nullopt; }
        std::shared_future<void> end;
    };
    std::promise<void> end;
    auto options = with({});
    options.service.providers["social"] = std::make_shared<Hanging>(end.get_future().share());
    RunningServer server(std::move(options));
    Device device(server.address());
    int answers = 0;
    for (int i = 0; i < 5; ++i)
        device.wire->ask({POST, "/v1/credentials", device.key, secretOf("social", "")},
                         [&](const online::Answer&) { ++answers; });
    device.world.run(0.1f);
    EXPECT_EQ(device.ask(POST, "/v1/credentials", secretOf("games", online::newKey())).status, 200);
    EXPECT_EQ(answers, 0);
    end.set_value();
    EXPECT_TRUE(waitUntil(device.world, [&] { return answers == 5; }));
}
