// The provider's page stands in the system's browser, which brings the proof back to a port of this machine.
#include "online/client/BrowserLogin.h"

#include <netinet/in.h>
#include <openssl/sha.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <thread>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Browser.h"
#include "online/client/WayBack.h"
#include "online/wire/Address.h"
#include "online/wire/Encoding.h"
#include "online/wire/Key.h"

namespace online {

namespace {

constexpr std::chrono::minutes kLongest{2};
constexpr int kLook = 100;  // ms between looks whether the game still wants it

// The S256 challenge of PKCE: the page sees only the hash, and whoever redeems the code later has
// to show the verifier itself. The 32 bytes of the hash are encoded raw, not as hex digits.
std::string challengeOf(const std::string& verifier) {
    unsigned char hash[SHA256_DIGEST_LENGTH];
    ::SHA256(reinterpret_cast<const unsigned char*>(verifier.data()), verifier.size(), hash);
    return base64Url({reinterpret_cast<const char*>(hash), sizeof hash});
}

// A socket on a free port that only this machine can reach; -1 when there is none.
int listenHere(int& port) {
    const int listener = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // Zeroed, so bind() is asked for port 0 and the system picks a free one; getsockname() then
    // writes the real number into place. On failure port is left as the caller set it.
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof place;
    auto* address = reinterpret_cast<sockaddr*>(&place);
    if (listener >= 0 && ::bind(listener, address, size) == 0 && ::listen(listener, 4) == 0 &&
        ::getsockname(listener, address, &size) == 0) {
        port = ntohs(place.sin_port);
        return listener;
    }
    if (listener >= 0) ::close(listener);
    return -1;
}

// Waits at most kLook. It is also true when the other side has hung up, since poll() reports that
// as well; recv() then gives no bytes and firstLine() stops.
bool isReady(int socket) {
    pollfd look{socket, POLLIN, 0};
    return ::poll(&look, 1, kLook) > 0;
}

// The first line of what a browser asks for, "GET /?code=… HTTP/1.1".
std::string firstLine(int socket) {
    // The line may come in several parts. Reading stops at its end, when the browser is silent for
    // kLook or hangs up, or once 16'384 bytes are there. The size is looked at before each part,
    // so text can grow to 16'383 + 4'096 = 20'479 bytes.
    std::string text;
    char part[4096];
    while (text.find("\r\n") == std::string::npos && text.size() < 16'384) {
        const ssize_t size = isReady(socket) ? ::recv(socket, part, sizeof part, 0) : 0;
        if (size <= 0) break;
        text.append(part, static_cast<std::size_t>(size));
    }
    return text.substr(0, text.find("\r\n"));
}

// In "GET /?code=ab&state=cd HTTP/1.1" the '?' stands at 5 and the next space at 22, so 22 - 5 - 1
// = 16 characters are split into "code=ab" and "state=cd". A missing query or name gives an empty
// value.
std::string valueOf(const std::string& line, const std::string& name) {
    const std::size_t query = line.find('?');
    if (query == std::string::npos) return "";
    for (const std::string& field : engine::split(line.substr(query + 1, line.find(' ', query) - query - 1), '&'))
        if (field.starts_with(name + "=")) return fromAddress(field.substr(name.size() + 1));
    return "";
}

void answer(int socket, const char* status, const char* text) {
    const std::string page = engine::join("HTTP/1.1 ", status,
                                          "\r\nContent-Type: text/html; charset=utf-8\r\nConnection: close\r\n\r\n"
                                          "<!DOCTYPE html><title>Brakmoor</title><p>",
                                          text);
    // Writing to a browser that has already gone would raise SIGPIPE, which by default ends the
    // whole game. With MSG_NOSIGNAL it is only an error, and the page is a courtesy that may fail.
    [[maybe_unused]] const ssize_t sent = ::send(socket, page.data(), page.size(), MSG_NOSIGNAL);
}

}  // namespace

using Proof = BrowserLogin::Proof;

struct BrowserLogin::Visit {
    Visit(engine::World& world, const std::string& page, std::function<void(std::optional<Proof>)> done);
    ~Visit();
    void finish(std::optional<Proof> proof);
    void wait(int listener, std::string state);

    const std::shared_ptr<WayBack> back;
    const std::shared_ptr<std::function<void(std::optional<Proof>)>> done;  // what is on its way asks if it still lives
    Proof proof;
    // Set by the game's thread and read by wait() on the other, hence atomic.
    std::atomic<bool> isOver = false;
    std::thread thread;
};

bool BrowserLogin::isPossible() { return true; }

BrowserLogin::BrowserLogin(engine::World& world, const std::string& page,
                           std::function<void(std::optional<Proof>)> done)
    : visit_(std::make_unique<Visit>(world, page, std::move(done))) {}
BrowserLogin::~BrowserLogin() = default;

BrowserLogin::Visit::Visit(engine::World& world, const std::string& page,
                           std::function<void(std::optional<Proof>)> wanted)
    : back(std::make_shared<WayBack>(world)),
      done(std::make_shared<std::function<void(std::optional<Proof>)>>(std::move(wanted))) {
    int port = 0;
    const int listener = listenHere(port);
    const auto& opener = world.part<engine::Browser>().opener;
    try {
        Address::of(page);
    } catch (const std::exception& e) {
        engine::log::error("sign-in: ", e.what());
        // Leads into the refusal below, which also closes the listener if there is one.
        port = 0;
    }
    if (listener < 0 || port == 0 || !opener) {
        if (listener >= 0) ::close(listener);
        finish(std::nullopt);
        return;
    }
    const std::string state = newKey();
    // Filled before the thread starts and not changed afterwards, so wait() may read it without a
    // lock. Only the code is still to come.
    proof = {"", newKey(), newKey(), engine::join("http://127.0.0.1:", port, "/")};
    thread = std::thread([this, listener, state] { wait(listener, state); });
    // page must already have a query, since everything is added with '&'. The socket has been
    // listening since listenHere(), so the browser can't come back too early.
    opener(page + "&redirect_uri=" + forAddress(proof.redirect) + "&state=" + state + "&nonce=" + proof.nonce +
           "&code_challenge_method=S256&code_challenge=" + challengeOf(proof.verifier));
}

// After end() nothing from the thread reaches the game. The thread uses this Visit until its
// finish() returns, so it has to be joined before the members go; while no browser is there it
// notices isOver within about 100 ms. There is no thread to join when the constructor gave up.
BrowserLogin::Visit::~Visit() {
    back->end();
    isOver = true;
    if (thread.joinable()) thread.join();
}

void BrowserLogin::Visit::finish(std::optional<Proof> proof) {
    back->post([waiting = std::weak_ptr(done), proof = std::move(proof)] {
        if (const auto done = waiting.lock()) (*done)(proof);
    });
}

// Runs on the Visit's own thread and takes one browser after another until one brings the state,
// kLongest has passed or the Visit ends. In the last two cases given stays empty. A request like
// "GET /favicon.ico HTTP/1.1" carries no state: it gets a 400 and the waiting goes on.
void BrowserLogin::Visit::wait(int listener, std::string state) {
    std::optional<Proof> given;
    const auto end = std::chrono::steady_clock::now() + kLongest;
    while (!isOver && std::chrono::steady_clock::now() < end) {
        // Returns to the loop's conditions every 100 ms. A bare accept4() would block, and the
        // destructor with it.
        if (!isReady(listener)) continue;
        const int browser = ::accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
        if (browser < 0) continue;
        const std::string line = firstLine(browser);
        // Whoever doesn't know the state has not come from the page that was opened.
        const bool isOurs = valueOf(line, "state") == state;
        if (isOurs) {
            given = proof;
            given->code = valueOf(line, "code");
            if (given->code.empty()) given.reset();  // the player has refused
        }
        answer(browser, isOurs ? "200 OK" : "400 Bad Request",
               isOurs ? "You can go back to the game." : "This page has nothing to say.");
        ::close(browser);
        if (isOurs) break;
    }
    ::close(listener);
    finish(std::move(given));
}

}  // namespace online
