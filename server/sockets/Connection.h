#pragma once
// A connection with one request after the other, until it becomes a play line.
#include <optional>

#include "server/sockets/House.h"

namespace server {

class Connection : public std::enable_shared_from_this<Connection> {
public:
    // `address`: who is counted as one by the limits.
    Connection(online::Stream stream, SocketServer::House& house, std::string address)
        : house_(house), tls_(house.tls), stream_(std::move(stream)), address_(std::move(address)) {}
    void begin();

    // Who counts as one for all limits: of IPv6 a household may have a whole /48.
    static std::string clientOf(const std::string& address);

private:
    void read();
    void receive();
    void take(std::string_view bytes);
    void goOn(online::HttpReader::State state);
    void meet(const online::HttpMessage& head);
    void expectBody(std::size_t longest, bool isAwaited);
    void answer(online::HttpMessage request);
    void ask(online::Request request);
    void play(online::HttpMessage request, const std::string& key);
    void refuse(int status, const char* reason);
    void write(online::Answer answer);
    void write(online::HttpMessage head, std::string body, online::Stream::File file);

    SocketServer::House& house_;
    const online::TlsContext tls_;
    online::Stream stream_;
    std::string address_, path_, origin_;  // the last is the page that asks
    std::optional<online::HttpReader> reader_;
    Gate::Pass transfer_;  // of the file that is on its way
    bool hasBegun_ = true, isLast_ = false, wantsHead_ = false;
};

}  // namespace server
