#include "online/sockets/Stream.h"

#include <array>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <optional>
#include <vector>

#include "online/wire/SendAtOnce.h"

namespace online {

namespace {
constexpr std::size_t kMostGathered = 64 * 1024;
constexpr std::chrono::seconds kLinger{2};
}  // namespace

struct Stream::State : std::enable_shared_from_this<State> {
    net::io_context& io;
    boost::beast::tcp_stream tcp;
    std::optional<net::ssl::stream<boost::beast::tcp_stream&>> tls;
    net::ip::tcp::resolver resolver{io};
    std::string waiting, leaving;
    std::vector<std::pair<Done, std::size_t>> written;  // who waits for what is leaving
    std::function<void(error_code)> finished;
    std::array<char, 4096> rest;
    bool gathers = false, isDue = false, isFinishing = false;

    State(net::io_context& io, net::ip::tcp::socket&& socket, net::ssl::context* context)
        : io(io), tcp(std::move(socket)) {
        if (context) tls.emplace(tcp, *context);
    }

    void send() {
        isDue = false;
        if (!leaving.empty() || waiting.empty()) return;
        leaving.swap(waiting);
        auto sent = [self = shared_from_this(), done = std::exchange(written, {})](error_code error, std::size_t) {
            self->leaving.clear();
            for (const auto& [tell, size] : done) tell(error, error ? 0 : size);
            if (error) return;  // reading fails too
            self->send();
            self->finish();
        };
        // As a whole: a short write would only mean another one.
        if (tls)
            writeAll(*tls, std::move(sent));
        else
            writeAll(tcp, std::move(sent));
    }
    template <class Layer>
    void writeAll(Layer& layer, Done done, std::size_t from = 0) {
        layer.async_write_some(net::buffer(leaving) + from, [this, &layer, from, done = std::move(done)](
                                                                error_code error, std::size_t size) mutable {
            if (error || from + size == leaving.size()) return done(error, from + size);
            writeAll(layer, std::move(done), from + size);
        });
    }

    void finish() {
        if (!finished || isFinishing || !leaving.empty() || !waiting.empty()) return;
        isFinishing = true;
        error_code ignored;
        tcp.socket().shutdown(net::ip::tcp::socket::shutdown_send, ignored);
        tcp.expires_after(kLinger);
        drain();
    }
    // Closing at once could take the last words from who is still sending.
    void drain() {
        tcp.async_read_some(net::buffer(rest), [self = shared_from_this()](error_code error, std::size_t) {
            if (!error) return self->drain();
            self->tcp.close();
            std::exchange(self->finished, nullptr)({});
        });
    }
};

Stream::Stream(net::io_context& io, net::ssl::context* tls) : Stream(io, net::ip::tcp::socket(io), tls) {}
Stream::Stream(net::io_context& io, net::ip::tcp::socket&& socket, net::ssl::context* tls)
    : state_(std::make_shared<State>(io, std::move(socket), tls)) {}

void Stream::connect(const Address& address, std::function<void(error_code)> done) {
    State& s = *state_;
    if (s.tls) {
        ::SSL_set_tlsext_host_name(s.tls->native_handle(), address.host.c_str());
        s.tls->set_verify_callback(net::ssl::host_name_verification(address.host));
    }
    auto connected = [self = state_, done](error_code error, const net::ip::tcp::endpoint&) {
        if (error) return done(error);
        sendAtOnce(self->tcp.socket().native_handle());
        self->tls ? self->tls->async_handshake(net::ssl::stream_base::client, done) : done(error);
    };
    s.resolver.async_resolve(
        address.host, address.port,
        [self = state_, connected, done](error_code error, net::ip::tcp::resolver::results_type found) {
            error ? done(error) : self->tcp.async_connect(found, connected);
        });
}

void Stream::greet(std::function<void(error_code)> done) {
    sendAtOnce(state_->tcp.socket().native_handle());
    if (state_->tls)
        state_->tls->async_handshake(net::ssl::stream_base::server,
                                     [self = state_, done = std::move(done)](error_code error) { done(error); });
    else
        done({});
}

void Stream::expireAfter(std::chrono::milliseconds time) { state_->tcp.expires_after(time); }
void Stream::expireNever() { state_->tcp.expires_never(); }
void Stream::gather() { state_->gathers = true; }
Stream::executor_type Stream::get_executor() const { return state_->io.get_executor(); }

void Stream::close() {
    state_->resolver.cancel();
    state_->tcp.close();
}

void Stream::finish(std::function<void(error_code)> done) {
    state_->finished = std::move(done);
    state_->finish();
}

void Stream::read(net::mutable_buffer into, Done done) {
    // The state goes on until nothing more is asked of it.
    auto received = [self = state_, done = std::move(done)](error_code error, std::size_t size) { done(error, size); };
    state_->tls ? state_->tls->async_read_some(into, std::move(received))
                : state_->tcp.async_read_some(into, std::move(received));
}

std::string& Stream::room(std::size_t size) {
    state_->waiting.resize(state_->waiting.size() + size);
    return state_->waiting;
}

void Stream::write(std::size_t size, Done done) {
    State& s = *state_;
    if (!s.gathers) {
        s.written.emplace_back(std::move(done), size);
        return s.send();
    }
    if (s.waiting.size() < kMostGathered)
        net::post(s.io, [done = std::move(done), size] { done({}, size); });
    else
        s.written.emplace_back(std::move(done), size);
    if (!std::exchange(s.isDue, true)) net::post(s.io, [self = state_] { self->send(); });
}

}  // namespace online
