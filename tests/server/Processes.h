#pragma once
// Servers as programs of their own, which a test may kill, and the road to them, which it may cut.
#include <atomic>
#include <list>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// brakmoor-server on a free port. Ends with the object, and with the test program however that ends.
class ServerProcess {
public:
    explicit ServerProcess(std::vector<std::string> arguments);
    ~ServerProcess() { kill(); }
    ServerProcess(const ServerProcess&) = delete;
    int port() const { return port_; }  // 0: it did not start
    int process() const { return process_; }
    std::string address() const { return "http://127.0.0.1:" + std::to_string(port_); }
    void kill();  // at once, without a word

private:
    int process_ = 0, port_ = 0;
};

// Stands before the servers like a proxy: what asks for "/NAME/…" comes to the one of that name, all else to one after
// the other, as long as it answers. Each part of what is said takes `delay` ms.
class Proxy {
public:
    struct Server {
        std::string name;
        int port;
    };
    explicit Proxy(std::vector<Server> servers, int delay = 0);
    ~Proxy();
    int port() const { return port_; }
    std::string address() const { return "http://127.0.0.1:" + std::to_string(port_); }
    void cut();  // all connections of this moment
    std::atomic<bool> isStalled = false;  // nothing arrives meanwhile

private:
    void accept();
    void carry(int client);
    int connectTo(const std::string& firstLine);

    const std::vector<Server> servers_;
    const int delay_;
    int listener_ = -1, port_ = 0;
    std::atomic<bool> isOver_ = false;
    std::atomic<int> cuts_ = 0;
    std::atomic<std::size_t> turn_ = 0;
    std::mutex mutex_;
    std::list<std::thread> threads_;
};
