#pragma once
// The same service in its three forms, each reached through the wire that a game would use.
#include <sys/types.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include "engine/scene/World.h"
#include "online/client/NetworkWire.h"
#include "online/wire/Key.h"
#include "server/embedded/EmbeddedWire.h"
#include "server/sockets/SocketServer.h"

// A server on a free port of this machine, on a thread of its own.
class RunningServer {
public:
    explicit RunningServer(server::SocketServer::Options options);
    ~RunningServer();
    std::string address() const { return (isSecret_ ? "https" : "http") + ("://127.0.0.1:" + std::to_string(port())); }
    int port() const { return server_.port(); }
    std::atomic<bool> hasEnded = false;
    server::SocketServer& operator*() { return server_; }

private:
    const bool isSecret_;
    server::SocketServer server_;
    std::thread thread_;
};

// What a connection to that port of this machine answers to the text, until it ends.
std::string rawAnswer(int port, const std::string& text);

// A PostgreSQL of the test's own, in a temporary folder and without a port. One serves the whole program.
class PostgresCluster {
public:
    static std::string newDatabase();  // how to connect to it
    ~PostgresCluster();
    void stopAtOnce();  // as if the machine had lost its power
    void start();
    static PostgresCluster& one();

private:
    PostgresCluster();
    pid_t run(const std::string& program, std::vector<std::string> arguments) const;
    engine::files::TemporaryFolder folder_;
    pid_t server_ = 0;
    int databases_ = 0;
};

enum class Kind { EMBEDDED, SQLITE, POSTGRES };
std::string nameOf(Kind kind);

class AnyService {
public:
    explicit AnyService(Kind kind);
    std::unique_ptr<online::Wire> wire(engine::World& world);

private:
    std::shared_ptr<server::EmbeddedService> embedded_;
    std::unique_ptr<RunningServer> server_;
};

server::Store::Open sqliteIn(const engine::files::Path& file);  // empty: in memory
server::Store::Open postgresAt(const std::string& connection);

// The end of a play line that only listens.
struct Listener : online::PlayListener {
    void onOpen() override { isOpen = true; }
    void onText(std::string_view text) override { texts.emplace_back(text); }
    void onClosed() override { isClosed = true; }
    // The newest notice of that kind; empty when there was none.
    std::string notice(const std::string& operation) const;
    bool isOpen = false, isClosed = false;
    std::vector<std::string> texts;
};

// Steps the world until it is so, for half a minute at most.
bool waitUntil(engine::World& world, const std::function<bool()>& isSo);

// A device without a game.
struct Device {
    engine::World world;
    std::unique_ptr<online::Wire> wire;
    std::string key = online::newKey();

    explicit Device(AnyService& service) : wire(service.wire(world)) {}
    explicit Device(const std::string& address, const engine::files::Path& authority = {})
        : wire(std::make_unique<online::NetworkWire>(world, address, authority)) {}
    explicit Device(std::shared_ptr<server::EmbeddedService> service)
        : wire(std::make_unique<server::EmbeddedWire>(world, std::move(service))) {}

    // Also checks that the answer comes once, and not inside the call.
    online::Answer ask(online::Method method, const std::string& path, const std::string& body = "");
    online::Answer ask(online::Request request);
};
