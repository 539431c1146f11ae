// The page that browsers play on: how it is handed out, and from where the service may be used.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/stat.h>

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
        {TLS, "play.example.org", "https://eu.example.org", nullptr},  // a neighbour
        {TLS, "play.example.org", "http://eu.example.org", "foreign_page"},
        {TLS, "example.org", "https://eu.example.org", "unknown_name"},
    };
    for (const auto& [way, host, origin, refusal] : kCases) {
        online::HttpMessage request;
        request.fields = {{"Host", host}};
        if (*origin) request.fields.emplace_back("Origin", origin);
        const server::Door door({"laptop.home"}, way == PROXY);
        EXPECT_STREQ(
            door.refuses(request, way == TLS ? secret : nullptr, "https://us.example.org;https://eu.example.org"),
            refusal)
            << host << " from " << origin;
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
    const timespec times[] = {{0, UTIME_OMIT}, {1772236800, 0}};
    ASSERT_EQ(::utimensat(AT_FDCWD, (folder.path() / "index.html").c_str(), times, 0), 0);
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
        {"GET / HTTP/1.1",
         {"200 OK", "Type: text/html", ask, "frame-ancestors 'none'", "nosniff",
          "Last-Modified: Sat, 28 Feb 2026 00:00:00 GMT"},
         "<html>"},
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
        {"GET /game.0a1b2c3d.wasm HTTP/1.1\r\nRange: bytes=1-2",
         {"206 Partial Content", "Content-Range: bytes 1-2/4", "Content-Length: 2"},
         "as"},
        {"HEAD /game.0a1b2c3d.wasm HTTP/1.1\r\nRange: bytes=1-2", {"206 Partial Content", "Content-Length: 2"}, ""},
        {"GET /game.0a1b2c3d.wasm HTTP/1.1\r\nRange: bytes=-3", {"Content-Range: bytes 1-3/4"}, "asm"},
        {"GET /game.0a1b2c3d.wasm HTTP/1.1\r\nRange: bytes=2-99", {"Content-Range: bytes 2-3/4"}, "sm"},
        {"GET /game.0a1b2c3d.wasm HTTP/1.1\r\nRange: bytes=4-", {"416 ", "Content-Range: bytes */4"}, ""},
        {"GET /game.0a1b2c3d.wasm HTTP/1.1\r\nRange: bytes=-0", {"416 "}, ""},
        {"GET /game.0a1b2c3d.wasm HTTP/1.1\r\nRange: bytes=2-1", {"200 OK"}, "wasm"},
        {"GET /game.0a1b2c3d.wasm HTTP/1.1\r\nRange: bytes=0-0,2-2", {"200 OK"}, "wasm"},
        {"GET / HTTP/1.1\r\nRange: bytes=1-4\r\nIf-Range: Sat, 28 Feb 2026 00:00:00 GMT", {"206 "}, "html"},
        {"GET / HTTP/1.1\r\nRange: bytes=1-4\r\nIf-Range: Sun, 01 Mar 2026 00:00:00 GMT", {"200 OK"}, "<html>"},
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

// A messenger reads the page, and fetches the picture by its whole address.
TEST(Page, TellsMessengersWhereItsPictureIs) {
    engine::files::TemporaryFolder folder;
    auto pageWith = [](const char* title, const std::string& picture) {
        return engine::join(R"(<meta property="og:title" content=")", title, R"("><meta property="og:image" content=")",
                            picture, R"(">)");
    };
    ASSERT_TRUE(engine::files::write(folder.path() / "index.html", pageWith("Brakmoor", "link.jpg")));
    ASSERT_TRUE(engine::files::write(folder.path() / "index.html.gz", "packed"));
    const struct {
        bool isBehindProxy;
        const char *path, *fields, *title, *picture;
    } kCases[] = {
        {false, "/", "Host: localhost:7780", "Brakmoor", "http://localhost:7780/link.jpg"},
        {true, "/", "Host: 10.0.0.1\r\nAccept-Encoding: gzip", "Brakmoor", "https://10.0.0.1/link.jpg"},
        {true, "/", "Host: localhost\r\nX-Forwarded-Proto: http", "Brakmoor", "http://localhost/link.jpg"},
        {true, "/?fbclid=a&meet=anna", "Host: localhost", "Brakmoor: fight me!", "https://localhost/link.jpg"},
        {true, "/?meeting", "Host: localhost", "Brakmoor", "https://localhost/link.jpg"},
        // What a stranger puts there.
        {true, "/", "Host: localhost:\"><script>", "Brakmoor", "link.jpg"},
        {true, "/", "Host: [::1]\"><script>", "Brakmoor", "link.jpg"},
        {true, "/", "Host: localhost\r\nX-Forwarded-Proto: \"><script>", "Brakmoor", "link.jpg"},
    };
    for (const auto& [isBehindProxy, path, fields, title, picture] : kCases) {
        server::SocketServer::Options options;
        options.service.open = sqliteIn({});
        options.site = folder.path();
        options.isBehindProxy = isBehindProxy;
        RunningServer server(std::move(options));
        const std::string answer = rawAnswer(
            server.port(), engine::join("GET ", path, " HTTP/1.1\r\n", fields, "\r\nConnection: close\r\n\r\n"));
        EXPECT_EQ(answer.substr(answer.find("\r\n\r\n") + 4), pageWith(title, picture)) << path << ' ' << fields;
    }
}

// Players still have the last page open, and another process may offer the next one already.
TEST(Page, HasTheFilesOfTheLastVersionAndOfTheNext) {
    engine::files::TemporaryFolder folder;
    auto write = [&](const char* name, const char* content) {
        ASSERT_TRUE(engine::files::makeFolder((folder.path() / name).parent_path()));
        ASSERT_TRUE(engine::files::write(folder.path() / name, content));
    };
    write("index.html", "now");
    write("game.0a1b2c3d.js", "now");
    write("last/game.00000000.js", "last");
    server::SocketServer::Options options;
    options.service.open = sqliteIn({});
    options.site = folder.path();
    RunningServer server(std::move(options));
    write("index.html", "next");
    write("game.11111111.js", "next");
    write("secret.txt", "next");
    const std::pair<const char*, const char*> kFiles[] = {
        {"/", "now"},
        {"/game.0a1b2c3d.js", "now"},
        {"/game.00000000.js", "last"},
        {"/game.11111111.js", "next"},
        {"/game.22222222.js", ""},
        {"/secret.txt", ""},
        {"/last/../game.11111111.js", ""},
    };
    for (const auto& [path, content] : kFiles)
        EXPECT_TRUE(rawAnswer(server.port(),
                              engine::join("GET ", path, " HTTP/1.1\r\nHost: localhost\r\nConnection: close\r\n\r\n"))
                        .ends_with(engine::join("\r\n\r\n", content)))
            << path;
}

// A browser that has forgotten all but its cookie.
TEST(Page, ComesBackToItsPlayerByACookieThatOpensNothingElse) {
    server::SocketServer::Options options;
    options.service.open = sqliteIn({});
    RunningServer server(std::move(options));
    const std::string port = std::to_string(server.port()), own = "http://127.0.0.1:" + port;
    auto ask = [&](const std::string& asked, const std::string& fields, const std::string& body) {
        return rawAnswer(server.port(), engine::join(asked, " HTTP/1.1\r\nHost: 127.0.0.1:", port,
                                                     "\r\nConnection: close\r\nContent-Length: ", body.size(), "\r\n",
                                                     fields, "\r\n", body));
    };
    const std::string key = online::newKey();
    const std::string session =
        ask("POST /v1/session", "Authorization: Bearer " + key + "\r\nOrigin: " + own + "\r\n", "");
    const std::string player = session.substr(session.rfind("{\"uid\""));
    const std::size_t begin = session.find("Set-Cookie: ") + 12, end = session.find(';', begin);
    ASSERT_LT(end, session.size()) << session;
    const std::string cookie = session.substr(begin, end - begin), secret = cookie.substr(cookie.find('=') + 1);
    EXPECT_EQ(session.substr(end, session.find("\r\n", end) - end),
              "; Path=/v1/session; Max-Age=34560000; HttpOnly; SameSite=Strict");

    const std::string back = R"({"newKey":")" + online::newKey() + "\"}";
    const struct {
        std::string asked, fields, body, answer;
    } kCases[] = {
        {"POST /v1/session", "Cookie: a=b; " + cookie + "\r\nOrigin: " + own, back, player},
        {"POST /v1/session", "Cookie: a=b; " + cookie + "\r\nOrigin: " + own, back, player},  // the answer was lost
        {"POST /v1/session", "Cookie: " + cookie + "\r\nOrigin: http://127.0.0.1:1", back, "foreign_page"},
        {"POST /v1/session", "Cookie: " + cookie + "\r\nOrigin: http://example.org", back, "foreign_page"},
        {"POST /v1/session", "Cookie: " + cookie, back, "not_found"},  // no page
        {"POST /v1/session", "Cookie: " + cookie.substr(0, 50) + "\r\nOrigin: " + own, back, "not_found"},
        {"POST /v1/session", "Origin: " + own, back, "not_found"},
        {"GET /v1/me/record", "Cookie: " + cookie + "\r\nOrigin: " + own, "", "unknown_key"},
        {"GET /v1/me/record", "Authorization: Bearer " + secret, "", "unknown_key"},
    };
    for (const auto& [asked, fields, body, answer] : kCases)
        EXPECT_NE(ask(asked, fields + "\r\n", body).find(answer), std::string::npos) << asked << ' ' << fields;
}
