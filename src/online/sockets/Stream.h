#pragma once
// A connection over TCP, with TLS or without. It belongs to the thread of its io_context; who waits for something is
// always told later, never inside the call.
#include <algorithm>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <chrono>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "online/sockets/Tls.h"
#include "online/wire/Address.h"

namespace online {

namespace net = boost::asio;
using Socket = net::basic_stream_socket<net::ip::tcp, net::io_context::executor_type>;

class Stream {
public:
    using Done = std::function<void(bool isGood)>;
    // What has come, to be changed at will until the call returns. No bytes: the connection has ended.
    using Heard = std::function<void(std::span<char> bytes)>;

    struct File {
        std::shared_ptr<const std::string> content;    // null: none
        std::size_t from = 0, to = std::string::npos;  // only what stands between
        std::size_t size() const { return content ? std::min(to, content->size()) - from : 0; }
    };

    Stream(net::io_context& io, const TlsContext& tls);  // null: no TLS
    // `pass`: is let go with the connection.
    Stream(Socket&& socket, const TlsContext& tls, std::shared_ptr<void> pass = nullptr);

    // Looks up the service, connects, and agrees on a secret with whom its certificate names.
    void connect(const Address& address, Done done);
    void greet(Done done);  // the service's part of that

    void read(Heard heard);              // once
    void write(std::string_view bytes);  // leaves at the end of this turn of the thread, with all else written in it
    // Leaves as the other end fetches it; the file is not copied. Nobody may write meanwhile.
    void send(std::string text, File file, Done done);
    net::io_context& io() const;
    std::size_t waiting() const;  // bytes that the other end doesn't fetch

    void expireAfter(std::chrono::milliseconds time);  // as close(), unless told otherwise until then
    void expireNever();
    void close();  // at once; who reads hears that it has ended
    // When all has left: says that nothing more comes, throws away what the other end still sends, and closes.
    // Nobody may be reading.
    void finish();

private:
    struct State;
    std::shared_ptr<State> state_;
};

}  // namespace online
