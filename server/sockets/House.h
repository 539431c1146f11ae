#pragma once
// What all connections of a SocketServer share. It belongs to the server's thread.
#include <boost/asio/io_context.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <chrono>

#include "online/sockets/Stream.h"
#include "server/sockets/Door.h"
#include "server/sockets/Gate.h"
#include "server/sockets/Site.h"
#include "server/sockets/SocketServer.h"

namespace server {

struct SocketServer::House {
    explicit House(Options& given);
    void listen(const std::string& place);
    void accept();
    void tick();
    void writeLine();  // of the last minute
    void readCertificate();
    void renewCertificate();  // whenever a signal asks for it
    void end();
    void finish();  // when nobody needs it any more, or when it is time

    boost::asio::io_context io{1};
    const std::string node;
    const bool isHome, isBehindProxy;
    const engine::files::Path certificate, key, disk;
    online::TlsContext tls;  // of the next connection
    const Door door;
    Site site;
    Gate gate;
    boost::asio::ip::tcp::acceptor acceptor{io};
    boost::asio::steady_timer ticks{io};
    boost::asio::signal_set ends{io}, renewals{io};
    bool isEnding = false;
    double endingSince = 0;
    int asked = 0;                                      // requests without their answer
    long long refused = 0, failed = 0;                  // requests of this minute
    long long calls = 0, refusedPlayers = 0;            // until this minute
    std::chrono::steady_clock::duration longestWait{};  // of this minute, for this thread
    std::chrono::steady_clock::time_point lineAt = std::chrono::steady_clock::now();
    Service service;
};

}  // namespace server
