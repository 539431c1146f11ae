// The page that browsers play on: how it is handed out, and from where the service may be used.
#include <gtest/gtest.h>

#include "engine/base/Text.h"
#include "online/wire/Address.h"
#include "server/Certificate.h"
#include "server/Services.h"
#include "server/sockets/Door.h"

TEST(Page, SpeaksToItsOwnServiceAlone) {
    const Certificate certificate("DNS:play.example.org");
    const online::TlsContext secret = online::tlsOfService(certificate.certificate.string(), certificate.key.string());
    enum Way { PLAIN, TLS, PROXY };
    const struct {
        Way way;
        const char *host, *origin, *refusal;
    } kCases[] = {
        {PLAIN, "192.168.1.20:7780", "", nullptr},
        {PLAIN, "192.168.1.20:7780", "http://192.168.1.20:7780", nullptr},
        {PLAIN, "[fe80::1]:7780", "http://[fe80::1]:7780", nullptr},
        {PLAIN, "LOCALHOST", "http://localhost", nullptr},
        {PLAIN, "laptop.home:80", "http://laptop.home", nullptr},
        {PLAIN, "", "", nullptr},  // a proxy that asks whether the service lives
        {PLAIN, "192.168.1.20:7780", "https://192.168.1.20:7780", "foreign_page"},
        {PLAIN, "192.168.1.20:7780", "http://192.168.1.20:8080", "foreign_page"},
        {PLAIN, "192.168.1.20:7780", "http://192.168.1.20", "foreign_page"},
        {PLAIN, "192.168.1.20:7780", "http://example.org", "foreign_page"},
        {PLAIN, "192.168.1.20:7780", "null", "foreign_page"},
        {PLAIN, "", "http://", "foreign_page"},
        // A name that somebody has pointed here.
        {PLAIN, "example.org:7780", "http://example.org:7780", "unknown_name"},
        {PLAIN, "192.168.1.20.example.org", "", "unknown_name"},
        {PLAIN, "play.example.org", "", "unknown_name"},
        {TLS, "play.example.org", "https://play.example.org", nullptr},
        {TLS, "play.example.org:443", "https://play.example.org", nullptr},
        {TLS, "play.example.org:8443", "https://play.example.org:8443", nullptr},
        {TLS, "play.example.org", "http://play.example.org", "foreign_page"},
        {TLS, "example.org", "", "unknown_name"},
        {PROXY, "laptop.home", "https://laptop.home", nullptr},
        {PROXY, "laptop.home", "http://laptop.home", "foreign_page"},
    };
    for (const auto& [way, host, origin, refusal] : kCases) {
        online::HttpMessage request;
        request.fields = {{"Host", host}};
        if (*origin) request.fields.emplace_back("Origin", origin);
        const server::Door door({"laptop.home"}, way == PROXY);
        EXPECT_STREQ(door.refuses(request, way == TLS ? secret : nullptr), refusal) << host << " from " << origin;
    }
}

TEST(Page, IsForTheOwnNetworkAtHome) {
    const std::pair<const char*, bool> kAddresses[] = {
        {"127.0.0.1", true},       {"10.200.0.1", true},      {"172.16.0.1", true},
        {"172.31.255.1", true},    {"192.168.1.20", true},    {"::1", true},
        {"fd12::1", true},         {"fe80::1", true},         {"febf::1", true},
        {"::ffff:10.0.0.1", true}, {"172.32.0.1", false},     {"172.15.0.1", false},
        {"192.169.1.1", false},    {"11.0.0.1", false},       {"2001:db8::1", false},
        {"fec0::1", false},        {"::ffff:8.8.8.8", false}, {"0.0.0.0", false},
        {"fe80::1%eth0", true},    {"10.example.org", false}};
    for (const auto& [address, isAtHome] : kAddresses) EXPECT_EQ(online::isPrivate(address), isAtHome) << address;

    server::SocketServer::Options options;
    options.service.open = sqliteIn({});
    options.isHome = options.isBehindProxy = true;
    EXPECT_THROW(server::SocketServer{std::move(options)}, std::runtime_error) << "all would come from the proxy";
}

TEST(Page, IsHandedOutAsBrowsersWantIt) {
    engine::files::TemporaryFolder folder;
    const std::string much(6'000'000, 'm');  // more than may wait for who doesn't fetch it
    const std::pair<const char*, std::string> kFiles[] = {
        {"index.html", "<html>"},     {"game.js", "plain"},
        {"game.js.gz", "packed"},     {"game.0a1b2c3d.wasm", "wasm"},
        {"game.0a1b2c3d.data", much}, {"game.js.map", "a word of three parts is no hash"}};
    for (const auto& [name, content] : kFiles) ASSERT_TRUE(engine::files::write(folder.path() / name, content));
    server::SocketServer::Options options;
    options.service.open = sqliteIn({});
    options.site = folder.path();
    RunningServer server(std::move(options));

    const std::string ever = "Cache-Control: public, max-age=31536000, immutable", ask = "Cache-Control: no-cache";
    const struct {
        const char* asked;
        std::vector<std::string> fields;
        std::string body;
    } kCases[] = {
        {"GET / HTTP/1.1", {"200 OK", "Type: text/html", ask, "frame-ancestors 'none'", "nosniff"}, "<html>"},
        {"GET /?meet HTTP/1.1", {"200 OK", "Type: text/html", ask}, "<html>"},
        {"HEAD / HTTP/1.1", {"200 OK", "Content-Length: 6"}, ""},
        {"GET /game.js HTTP/1.1", {"200 OK", "Type: text/javascript", ask, "Vary: Accept-Encoding"}, "plain"},
        {"GET /game.js HTTP/1.1\r\nAccept-Encoding: br, gzip", {"Encoding: gzip", "Type: text/javascript"}, "packed"},
        {"GET /game.js HTTP/1.1\r\nAccept-Encoding: gzip;q=0", {"200 OK"}, "plain"},
        {"GET /game.js.map HTTP/1.1", {"200 OK", ask}, kFiles[5].second},
        {"GET /game.0a1b2c3d.wasm HTTP/1.1", {"Type: application/wasm", ever}, "wasm"},
        {"GET /game.0a1b2c3d.data HTTP/1.1", {"200 OK", ever, "Content-Length: 6000000"}, much},
        {"GET /game.0a1b2c3d.data HTTP/1.1\r\nRange: bytes=5999998-",
         {"206 Partial Content", ever, "Content-Range: bytes 5999998-5999999/6000000", "Content-Length: 2"},
         "mm"},
        {"GET /game.0a1b2c3d.data HTTP/1.1\r\nRange: bytes=6000000-", {"200 OK"}, much},
        {"GET /favicon.ico HTTP/1.1", {"204 No Content"}, ""},
        {"GET /other.js HTTP/1.1", {"404 Not Found"}, ""},
        {"GET /../game.js HTTP/1.1", {"404 Not Found"}, ""},
        {"POST / HTTP/1.1\r\nContent-Length: 0", {"404 Not Found"}, R"({"error":"no_such_request"})"},
    };
    for (const auto& [asked, fields, body] : kCases) {
        const std::string answer =
            rawAnswer(server.port(), engine::join(asked, "\r\nHost: localhost\r\nConnection: close\r\n\r\n"));
        const std::size_t end = answer.find("\r\n\r\n");
        for (const std::string& field : fields)
            EXPECT_LT(answer.find(field), end) << asked << " without " << field << ":\n" << answer.substr(0, end);
        EXPECT_TRUE(answer.substr(end + 4) == body) << asked;
    }
}
