#pragma once
// A WebSocket that carries texts both ways, seen from either end.
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <deque>
#include <string_view>

#include "online/sockets/Stream.h"

namespace online {

class TextLine : public std::enable_shared_from_this<TextLine> {
public:
    struct Listener {
        std::function<void()> opened;
        std::function<void(std::string_view)> text;
        // Once, and nothing after it. "Too long": the other end sent more than it may.
        std::function<void(bool isTooLong)> closed;
    };
    struct Limits {
        std::size_t text = 16 * 1024 * 1024;   // bytes that one may have
        std::size_t queue = 16 * 1024 * 1024;  // bytes that the other end doesn't fetch
    };
    TextLine(Stream stream, Listener listener, Limits limits);
    ~TextLine();

    // The service's end: answers a request that asked for it.
    void accept(const boost::beast::http::request<boost::beast::http::string_body>& request);
    void greet(const Address& address, const std::string& path, const std::string& authorization);  // the game's end
    void send(std::string text);
    void close();  // when all has left

private:
    struct Socket;

    void open(error_code error);
    void read();
    void write();
    void shut();
    void end(bool isTooLong = false);

    std::unique_ptr<Socket> socket_;
    Listener listener_;
    const Limits limits_;
    std::deque<std::string> waiting_;
    std::size_t queued_ = 0;
    bool isOpen_ = false, isClosing_ = false;
};

}  // namespace online
