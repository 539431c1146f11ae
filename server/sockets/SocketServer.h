#pragma once
// The service behind HTTP and WebSocket, with or without TLS. One thread moves everything.
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Files.h"
#include "server/core/Service.h"

namespace server {

class SocketServer {
public:
    struct Options {
        Service::Options service;
        std::string listen = "127.0.0.1:7780";  // port 0: any free one
        engine::files::Path certificate, key;   // PEM; none: plain HTTP
        std::vector<std::string> names;         // by which browsers and devices know it, beside the certificate's
        bool isHome = false;  // needs no certificate, and serves nobody but who is in the same private network
        // The connection comes from a proxy, which names the client in X-Forwarded-For and does TLS.
        bool isBehindProxy = false;
        engine::files::Path site;   // folder of the page that browsers play on; none: it is not offered
        engine::files::Path disk;   // whose free space the minute's line tells; none: of no disk
        bool hearsSignals = false;  // SIGTERM and SIGINT: as end(); SIGHUP: reads the certificate again
    };
    // Throws a std::runtime_error with a clear line when it can't start.
    explicit SocketServer(Options options);
    ~SocketServer();
    SocketServer(const SocketServer&) = delete;

    int port() const;
    void run();  // until it has ended
    // From any thread. The first time it lets battles end and takes no new ones; the second time it stops at once.
    void end();

    struct House;

private:
    std::unique_ptr<House> house_;
};

}  // namespace server
