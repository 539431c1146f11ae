#pragma once
// A connection over TCP, with TLS or without: one type for both, and one for whoever waits on it, so that HTTP and
// WebSocket are compiled once.
#include <boost/asio/buffer.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/beast/core/role.hpp>
#include <boost/system/error_code.hpp>
#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <utility>

#include "online/wire/Address.h"

namespace online {

namespace net = boost::asio;
using boost::system::error_code;

class Stream {
public:
    using Done = std::function<void(error_code, std::size_t)>;
    using executor_type = net::io_context::executor_type;

    Stream(net::io_context& io, net::ssl::context* tls);  // without a context: no TLS
    Stream(net::io_context& io, net::ip::tcp::socket&& socket, net::ssl::context* tls);

    // Looks up the service, connects and agrees on a secret with whom its certificate names.
    void connect(const Address& address, std::function<void(error_code)> done);
    void greet(std::function<void(error_code)> done);  // the service's part of that

    // What takes longer ends with an error, and the connection with it.
    void expireAfter(std::chrono::milliseconds time);
    void expireNever();
    void close();  // at once
    // When all has left: says that nothing more comes, throws away what the other one still sends, and closes.
    void finish(std::function<void(error_code)> done);
    // From now on what is written within one turn of the thread leaves together.
    void gather();

    // What HTTP and WebSocket ask of a stream.
    executor_type get_executor() const;
    template <class Buffers, class Handler>
    void async_read_some(const Buffers& into, Handler&& handler) {
        read(*net::buffer_sequence_begin(into), shared(std::forward<Handler>(handler)));
    }
    template <class Buffers, class Handler>
    void async_write_some(const Buffers& from, Handler&& handler) {
        const std::size_t size = net::buffer_size(from);
        std::string& out = room(size);
        net::buffer_copy(net::buffer(&out[out.size() - size], size), from);
        write(size, shared(std::forward<Handler>(handler)));
    }
    template <class Handler>
    friend void async_teardown(boost::beast::role_type, Stream& stream, Handler&& handler) {
        stream.finish([done = shared(std::forward<Handler>(handler))](error_code error) { done(error, 0); });
    }
    friend void beast_close_socket(Stream& stream) { stream.close(); }

private:
    struct State;

    // Handlers can only be moved, functions are copied.
    template <class Handler>
    static Done shared(Handler&& handler) {
        return [kept = std::make_shared<std::decay_t<Handler>>(std::forward<Handler>(handler))](
                   error_code error, [[maybe_unused]] std::size_t size) {
            if constexpr (std::is_invocable_v<std::decay_t<Handler>&, error_code, std::size_t>)
                (*kept)(error, size);
            else
                (*kept)(error);
        };
    }
    void read(net::mutable_buffer into, Done done);
    std::string& room(std::size_t size);  // longer by so much
    void write(std::size_t size, Done done);

    std::shared_ptr<State> state_;
};

}  // namespace online
