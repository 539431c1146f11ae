// Signing in at somebody else's page, with a provider of the test's own and a browser that follows where it is sent.
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <ctime>
#include <map>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/scene/Browser.h"
#include "online/client/BrowserLogin.h"
#include "online/wire/Encoding.h"
#include "online/wire/Requests.h"
#include "server/Services.h"
#include "server/sockets/OpenIdProvider.h"

using online::BrowserLogin;
using online::Method;

namespace {

// An OpenID Connect provider that knows one player, "Anna". What it says of her can be made false.
class Provider {
public:
    Provider() {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof place;
        EXPECT_EQ(::bind(listener_, reinterpret_cast<sockaddr*>(&place), size), 0);
        EXPECT_EQ(::listen(listener_, 8), 0);
        ::getsockname(listener_, reinterpret_cast<sockaddr*>(&place), &size);
        issuer = engine::join("http://127.0.0.1:", ntohs(place.sin_port));
        thread_ = std::thread([this] { serve(); });
    }
    ~Provider() {
        isOver_ = true;
        thread_.join();
        ::close(listener_);
    }

    std::string issuer;
    // Instead of the true ones; set while nobody asks.
    std::map<std::string, std::string> claims;

private:
    void serve() {
        while (!isOver_) {
            pollfd look{listener_, POLLIN, 0};
            if (::poll(&look, 1, 20) <= 0) continue;
            const int client = ::accept(listener_, nullptr, nullptr);
            std::string request;
            char part[8192];
            auto isWhole = [&] {
                const std::size_t end = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
                return end != std::string::npos &&
                       (length == std::string::npos ||
                        request.size() >= end + 4 + std::strtoul(&request[length + 16], nullptr, 10));
            };
            while (!isWhole()) {
                const ssize_t size = ::recv(client, part, sizeof part, 0);
                if (size <= 0) break;
                request.append(part, static_cast<std::size_t>(size));
            }
            const std::string answer = answerTo(request);
            ::send(client, answer.data(), answer.size(), MSG_NOSIGNAL);
            ::close(client);
        }
    }
    static std::string field(const std::string& text, const std::string& name) {
        const std::size_t at = text.find(name + "=");
        if (at == std::string::npos) return "";
        return online::fromAddress(
            text.substr(at + name.size() + 1, text.find_first_of("& ", at) - at - name.size() - 1));
    }
    std::string answerTo(const std::string& request) {
        if (request.starts_with("GET /.well-known/"))
            return "HTTP/1.1 200 OK\r\n\r\n{\"issuer\":\"" + issuer + "\",\"authorization_endpoint\":\"" + issuer +
                   "/page\",\"token_endpoint\":\"" + issuer + "/token\"}";
        if (request.starts_with("GET /page?")) {
            nonce_ = field(request, "nonce");
            return "HTTP/1.1 302 Found\r\nLocation: " + field(request, "redirect_uri") +
                   "?code=c0de&state=" + field(request, "state") + "\r\n\r\n";
        }
        if (field(request, "code") != "c0de" || field(request, "code_verifier").size() < 43 ||
            request.find("Authorization: Basic " + online::base64("game:secret")) == std::string::npos)
            return "HTTP/1.1 400 Bad Request\r\n\r\n{}";
        std::map<std::string, std::string> token = {
            {"iss", issuer}, {"aud", "game"}, {"sub", "Anna"}, {"nonce", nonce_}};
        for (const auto& [name, value] : claims) token[name] = value;
        std::string payload = "{\"exp\":" + std::to_string(std::time(nullptr) + 60);
        for (const auto& [name, value] : token) payload += ",\"" + name + "\":\"" + value + "\"";
        return "HTTP/1.1 200 OK\r\n\r\n{\"id_token\":\"e30." + online::base64Url(payload + "}") + ".x\"}";
    }

    int listener_ = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    std::string nonce_;
    std::atomic<bool> isOver_ = false;
    std::thread thread_;
};

// What a browser does with an address of this machine; gives the next one it is sent to.
std::string visit(const std::string& address) {
    const std::size_t port = address.find(':', 7) + 1, path = address.find('/', port);
    const std::string answer = rawAnswer(std::stoi(address.substr(port)),
                                         "GET " + address.substr(path) + " HTTP/1.1\r\nHost: localhost\r\n\r\n");
    const std::size_t next = answer.find("Location: ");
    return next == std::string::npos ? answer.substr(0, answer.find("\r\n"))
                                     : answer.substr(next + 10, answer.find("\r\n", next) - next - 10);
}

class Identity : public testing::Test {
protected:
    Identity() {
        server::SocketServer::Options options;
        options.service.open = sqliteIn({});
        options.service.providers["social"] =
            std::make_shared<server::OpenIdProvider>(provider.issuer, "game", "secret");
        server = std::make_unique<RunningServer>(std::move(options));
    }
    // The credential, or nothing.
    std::string prove(Device& device) {
        auto ask = [&](const online::CredentialRequest& asked) {
            const auto answer = device.ask(Method::POST, "/v1/credentials", engine::json::toText(asked));
            return engine::json::fromText<online::CredentialAnswer>(answer.body).value_or(online::CredentialAnswer());
        };
        online::CredentialRequest asked;
        asked.provider = "social";
        const std::string page = ask(asked).page;
        device.world.part<engine::Browser>().opener = [](const std::string& address) { visit(visit(address)); };
        std::optional<BrowserLogin::Proof> proof;
        bool isDone = false;
        BrowserLogin login(device.world, page, [&](const auto& given) {
            proof = given;
            isDone = true;
        });
        EXPECT_TRUE(waitUntil(device.world, [&] { return isDone; }));
        if (!proof) return "";
        asked.code = proof->code;
        asked.verifier = proof->verifier;
        asked.nonce = proof->nonce;
        asked.redirect = proof->redirect;
        return ask(asked).credential;
    }

    Provider provider;
    std::unique_ptr<RunningServer> server;
};

}  // namespace

TEST_F(Identity, LinkedInTheBrowserBringsThePlayerBack) {
    Device first(server->address()), second(server->address());
    const std::string guest = first.ask(Method::POST, "/v1/session").body;
    const std::string linked =
        first.ask(Method::POST, "/v1/me/identities", engine::json::toText(online::IdentityRequest{prove(first)})).body;
    EXPECT_NE(linked.find(R"("providers":["social"])"), std::string::npos) << linked;
    const auto back = second.ask(Method::POST, "/v1/session",
                                 engine::json::toText(online::SessionRequest{prove(second), second.key}));
    EXPECT_EQ(back.body, linked);
    EXPECT_EQ(back.body.substr(0, 30), guest.substr(0, 30)) << "the same uid";
}

TEST_F(Identity, IsNotProvenByATokenForSomethingElse) {
    Device device(server->address());
    const std::map<std::string, std::string> falseClaims[] = {
        {{"nonce", "another sign-in"}}, {{"aud", "another game"}}, {{"iss", "https://example.org"}}, {{"sub", ""}}};
    for (const auto& claims : falseClaims) {
        provider.claims = claims;
        EXPECT_EQ(prove(device), "") << claims.begin()->first;
    }
    provider.claims = {};
    EXPECT_NE(prove(device), "");
}

TEST_F(Identity, IsNotTakenFromAPageThatTheGameDidNotOpen) {
    engine::World world;
    std::string page;
    world.part<engine::Browser>().opener = [&](const std::string& address) { page = address; };
    int answers = 0;
    BrowserLogin login(world, provider.issuer + "/page?x", [&](const auto&) { ++answers; });
    const std::string way = visit(page);  // back to the game, with code and state
    EXPECT_EQ(visit(way.substr(0, way.find("&state=")) + "&state=guess"), "HTTP/1.1 400 Bad Request");
    world.run(0.1f);
    EXPECT_EQ(answers, 0);
    EXPECT_EQ(visit(way), "HTTP/1.1 200 OK");
    EXPECT_TRUE(waitUntil(world, [&] { return answers == 1; }));
}
