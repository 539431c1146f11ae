/*
 * Speaks to the service from one thread of its own. NetworkWire and GameEnd only post work to
 * Road's io_context, and that thread alone touches sockets, lines and the kept connection, so none
 * of these needs a lock. An Exchange carries one HTTP request and its answer and may leave its
 * connection for the next one. A NetworkLine is one WebSocket: texts go out through GameEnd and
 * come in through PlayNotices. The destructor of NetworkWire lets open lines say goodbye before it
 * joins the thread.
 */
#include "online/client/NetworkWire.h"

#include <deque>
#include <set>
#include <thread>
#include <utility>
//
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>

#include "engine/base/Text.h"
#include "online/wire/Address.h"
#include "online/wire/SendAtOnce.h"

namespace net = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
namespace websocket = beast::websocket;
using tcp = net::ip::tcp;
using beast::error_code;

namespace online {

namespace {
using Plain = beast::tcp_stream;
using Secret = beast::ssl_stream<beast::tcp_stream>;
constexpr std::chrono::seconds kAnswer{10}, kFileAnswer{30};
// Has to stay below the service's own limit, or requests would often meet a connection that is
// just being ended.
constexpr std::chrono::seconds kKept{8};             // a quiet connection; the service ends it after 10
constexpr std::chrono::milliseconds kFarewell{300};  // for what was said last
constexpr std::size_t kLongestAnswer = 4 * 1024 * 1024;

class OpenLine {
public:
    virtual ~OpenLine() = default;
    virtual void send(std::string text) = 0;
    virtual void close() = 0;
};
}  // namespace

// Where the service is, and what belongs to the thread that speaks to it.
struct NetworkWire::Road {
    net::io_context io{1};
    // Keeps io.run() from returning while there is nothing to do; the thread ends only through
    // io.stop().
    net::executor_work_guard<net::io_context::executor_type> work{io.get_executor()};
    net::ssl::context tls{net::ssl::context::tls_client};
    const Address address;
    // Keeps each line alive from its start until its end, also when the game has let go of it.
    // Used on the network thread only.
    std::set<std::shared_ptr<OpenLine>> lines;
    bool isEnding = false;
    // At most one connection waits for the next request. Address decides which of the two kinds is
    // in use.
    std::unique_ptr<Secret> keptSecret;
    std::unique_ptr<Plain> keptPlain;
    std::chrono::steady_clock::time_point keptAt;
    std::thread thread;

    explicit Road(const std::string& text) : address(Address::of(text)) {}
    template <class Stream>
    std::unique_ptr<Stream>& kept() {
        if constexpr (std::is_same_v<Stream, Plain>)
            return keptPlain;
        else
            return keptSecret;
    }
    template <class Stream>
    std::unique_ptr<Stream> makeStream() {
        if constexpr (std::is_same_v<Stream, Plain>) {
            return std::make_unique<Plain>(io);
        } else {
            // The host name goes into the TLS greeting, for servers that hold several
            // certificates, and the certificate that comes back is checked against the same name.
            // A valid certificate of another host is refused.
            auto stream = std::make_unique<Secret>(io, tls);
            ::SSL_set_tlsext_host_name(stream->native_handle(), address.host.c_str());
            stream->set_verify_callback(net::ssl::host_name_verification(address.host));
            return stream;
        }
    }
    // Once the wire is ending, the last line to go stops the thread, so the destructor needn't
    // wait for the whole farewell time.
    void close(const std::shared_ptr<OpenLine>& line) {
        lines.erase(line);
        if (isEnding && lines.empty()) io.stop();
    }
};

namespace {

using Road = NetworkWire::Road;

// Looks up the service, connects and agrees on a secret; then calls `done` with the error, if any.
template <class Stream, class Done>
void connect(Road& road, Stream& stream, std::shared_ptr<tcp::resolver> resolver, Done done) {
    // Holds the stream by reference. What keeps it alive is `done`, in which the callers capture a
    // shared pointer to the stream's owner.
    auto secured = [&stream, done](error_code error, const tcp::endpoint&) {
        if (error) return done(error);
        sendAtOnce(beast::get_lowest_layer(stream).socket().native_handle());
        if constexpr (std::is_same_v<Stream, Plain>)
            done(error);
        else
            stream.async_handshake(net::ssl::stream_base::client, done);
    };
    // The handler captures the resolver too, since nobody else holds it while the lookup runs.
    resolver->async_resolve(road.address.host, road.address.port,
                            [&stream, resolver, secured, done](error_code error, tcp::resolver::results_type found) {
                                if (error) return done(error);
                                beast::get_lowest_layer(stream).async_connect(found, secured);
                            });
}

// One request with its answer.
template <class Stream>
class Exchange : public std::enable_shared_from_this<Exchange<Stream>> {
public:
    Exchange(Road& road, Request request, std::function<void(Answer)> done)
        : road_(road), time_(road.io), done_(std::move(done)) {
        // Indexed by the number of the method, so the order here has to follow online::Method.
        constexpr http::verb kVerbs[] = {http::verb::get, http::verb::put, http::verb::post};
        request_.method(kVerbs[static_cast<int>(request.method)]);
        request_.target(request.path);
        request_.set(http::field::host, road.address.name);
        if (!request.key.empty()) request_.set(http::field::authorization, "Bearer " + request.key);
        request_.set(http::field::content_type, request.isFile ? "application/octet-stream" : "application/json");
        request_.body() = std::move(request.body);
        // Sets the length header from the body, so it has to come after the body is in place.
        request_.prepare_payload();
        // One limit for the whole exchange, a second attempt included: if a kept connection fails
        // after 4 seconds, a new one has 6 left of the 10.
        time_.expires_after(request.isFile ? kFileAnswer : kAnswer);
    }
    void begin() {
        time_.async_wait([self = this->shared_from_this()](error_code error) {
            // An error here means that finish has cancelled the timer. Without one the time is up,
            // and the caller gets an empty answer.
            if (!error) self->finish({});
        });
        // Taking the connection out of Road keeps two exchanges from sharing it; a second one that
        // begins meanwhile finds nothing and connects anew. After an answer at second 100, a
        // request at 107 uses the connection again, and one at 108 doesn't.
        stream_ = std::move(road_.kept<Stream>());
        isKept_ = stream_ && std::chrono::steady_clock::now() - road_.keptAt < kKept;
        isKept_ ? send() : connectAnew();
    }

private:
    void connectAnew() {
        isKept_ = false;
        stream_ = road_.makeStream<Stream>();
        connect(road_, *stream_, std::make_shared<tcp::resolver>(road_.io),
                [self = this->shared_from_this()](error_code error) {
                    error || !self->done_ ? self->finish({}) : self->send();
                });
    }
    void send() {
        http::async_write(*stream_, request_, [self = this->shared_from_this()](error_code error, std::size_t) {
            error ? self->failed() : self->receive();
        });
    }
    void receive() {
        // A parser reads one message only, so each attempt gets a new one.
        parser_.emplace();
        // A longer body makes the read fail, and that is handled like a broken connection.
        parser_->body_limit(kLongestAnswer);
        http::async_read(*stream_, buffer_, *parser_, [self = this->shared_from_this()](error_code error, std::size_t) {
            if (error) return self->failed();
            auto response = self->parser_->release();
            Answer answer{static_cast<int>(response.result_int()), std::move(response.body()), 0};
            // A missing header counts as 0.
            answer.retryAfter = engine::parseInt(std::string(response[http::field::retry_after])).value_or(0);
            // After a timeout done_ is empty, and the connection isn't kept.
            const bool isKept = response.keep_alive() && self->done_;
            self->finish(std::move(answer), isKept);
        });
    }
    // The service may have ended a quiet connection just now. Every request can be repeated.
    void failed() {
        if (!done_) return;
        // Only a kept connection earns a second attempt. connectAnew clears isKept_, so the next
        // failure is final.
        isKept_ ? connectAnew() : finish({});
    }
    // Every way out leads here, and the first one wins: done_ is empty afterwards, and whatever
    // handler still comes in returns at once. Closing the stream makes pending operations on it
    // fail, which releases their hold on this object.
    void finish(Answer answer, bool keep = false) {
        if (!done_) return;
        time_.cancel();
        if (keep) {
            road_.kept<Stream>() = std::move(stream_);
            road_.keptAt = std::chrono::steady_clock::now();
        } else if (stream_) {
            beast::get_lowest_layer(*stream_).close();
        }
        std::exchange(done_, nullptr)(std::move(answer));
    }

    Road& road_;
    net::steady_timer time_;
    std::function<void(Answer)> done_;
    std::unique_ptr<Stream> stream_;
    bool isKept_ = false;
    http::request<http::string_body> request_;
    beast::flat_buffer buffer_;
    std::optional<http::response_parser<http::string_body>> parser_;
};

// The life of a WebSocket: begin connects, greet does the handshake, then read repeats until an
// error while write empties the queue. Handlers hold a shared pointer to the line, so it outlives
// its last operation.
template <class Stream>
class NetworkLine : public OpenLine, public std::enable_shared_from_this<NetworkLine<Stream>> {
public:
    NetworkLine(Road& road, std::shared_ptr<PlayNotices> notices)
        : road_(road), notices_(std::move(notices)), socket_(std::move(*road.makeStream<Stream>())) {}

    void begin(const std::string& path, const std::string& key) {
        beast::get_lowest_layer(socket_).expires_after(kAnswer);
        connect(road_, socket_.next_layer(), std::make_shared<tcp::resolver>(road_.io),
                [self = this->shared_from_this(), path, key](error_code error) {
                    error ? self->end() : self->greet(path, key);
                });
    }
    void send(std::string text) override {
        // What is said before the line is open is dropped, not kept for later.
        if (!isOpen_) return;
        waiting_.push_back(std::move(text));
        // Beast allows one write at a time. The text being written stays at the front, so a size
        // of 1 means that nothing was under way; otherwise the handler in write goes on with the
        // next text.
        if (waiting_.size() == 1) write();
    }
    void close() override {
        // Only the first call counts. A line that isn't open ends at once; one with texts still
        // waiting is shut by write after the last of them.
        if (std::exchange(isClosing_, true)) return;
        if (!isOpen_) return end();
        if (waiting_.empty()) shut();
    }

private:
    void greet(const std::string& path, const std::string& key) {
        // The WebSocket stream brings its own timeouts, and the deadline of the TCP stream beneath
        // would interfere with them. The handshake gets 10 seconds; after that silence is allowed,
        // and no pings are sent.
        beast::get_lowest_layer(socket_).expires_never();
        socket_.set_option(websocket::stream_base::timeout{kAnswer, websocket::stream_base::none(), false});
        socket_.set_option(websocket::stream_base::decorator(
            [key](websocket::request_type& request) { request.set(http::field::authorization, "Bearer " + key); }));
        socket_.auto_fragment(false);
        socket_.async_handshake(road_.address.name, path, [self = this->shared_from_this()](error_code error) {
            // The game may have closed the line while the handshake was under way.
            if (error || self->isClosing_) return self->end();
            self->isOpen_ = true;
            self->notices_->opened();
            self->read();
        });
    }
    void read() {
        socket_.async_read(buffer_, [self = this->shared_from_this()](error_code error, std::size_t size) {
            if (error) return self->end();
            // The text is copied out before its bytes are consumed and the buffer is used again.
            self->notices_->text(std::string(static_cast<const char*>(self->buffer_.data().data()), size));
            self->buffer_.consume(size);
            self->read();
        });
    }
    void write() {
        socket_.async_write(net::buffer(waiting_.front()),
                            [self = this->shared_from_this()](error_code error, std::size_t) {
                                if (error) return;  // reading fails too
                                // Not before now: the write refers to the memory of the front
                                // text. Adding others at the back of a deque doesn't move it.
                                self->waiting_.pop_front();
                                if (!self->waiting_.empty()) return self->write();
                                if (self->isClosing_) self->shut();
                            });
    }
    void shut() {
        socket_.async_close(websocket::close_code::normal,
                            [self = this->shared_from_this()](error_code) { self->end(); });
    }
    void end() {
        isOpen_ = false;
        beast::get_lowest_layer(socket_).close();
        notices_->closed();
        // This may drop the last lasting reference; the handler that is running still holds one.
        road_.close(this->shared_from_this());
    }

    Road& road_;
    std::shared_ptr<PlayNotices> notices_;
    websocket::stream<Stream> socket_;
    beast::flat_buffer buffer_;
    std::deque<std::string> waiting_;
    bool isOpen_ = false, isClosing_ = false;
};

// The game's end of a line.
class GameEnd : public PlayLine {
public:
    // Holding Road lets this object outlive the NetworkWire: what it posts then has a context to
    // go to, though no thread runs it any more. The members go in reverse order, line_ before the
    // road_ it refers to.
    GameEnd(std::shared_ptr<Road> road, std::shared_ptr<PlayNotices> notices, std::shared_ptr<OpenLine> line)
        : road_(std::move(road)), notices_(std::move(notices)), line_(std::move(line)) {}
    ~GameEnd() override { close(); }
    void send(std::string text) override {
        if (notices_->isHeard())
            net::post(road_->io, [line = line_, text = std::move(text)]() mutable { line->send(std::move(text)); });
    }
    void close() override {
        if (notices_->hangUp()) net::post(road_->io, [line = line_] { line->close(); });
    }

private:
    std::shared_ptr<Road> road_;
    std::shared_ptr<PlayNotices> notices_;
    std::shared_ptr<OpenLine> line_;
};

// Called on the game's thread, so it only makes the line. Entering it in Road and connecting are
// left to the network thread.
template <class Stream>
std::shared_ptr<OpenLine> openLine(Road& road, std::shared_ptr<PlayNotices> notices, std::string path,
                                   std::string key) {
    auto line = std::make_shared<NetworkLine<Stream>>(road, std::move(notices));
    net::post(road.io, [&road, line, path = std::move(path), key = std::move(key)] {
        road.lines.insert(line);
        line->begin(path, key);
    });
    return line;
}

}  // namespace

// The thread starts last, when the TLS settings are complete. An authority file that can't be
// loaded throws before there is a thread to join.
NetworkWire::NetworkWire(engine::World& world, const std::string& address, const engine::files::Path& authority)
    : back_(std::make_shared<WayBack>(world)), road_(std::make_shared<Road>(address)) {
    road_->tls.set_options(net::ssl::context::no_tlsv1 | net::ssl::context::no_tlsv1_1);
    road_->tls.set_verify_mode(net::ssl::verify_peer);
    if (authority.empty())
        road_->tls.set_default_verify_paths();
    else
        road_->tls.load_verify_file(authority.string());
    road_->thread = std::thread([&io = road_->io] { io.run(); });
}

// Blocks until the network thread has ended, for open lines about 300 milliseconds at the longest.
// After the join nothing uses the bare Road pointers in the posted work.
NetworkWire::~NetworkWire() {
    back_->end();
    // What was said last, such as a farewell, still leaves.
    net::post(road_->io, [road = road_.get()] {
        road->isEnding = true;
        // Goes through a copy, because a line that isn't open yet removes itself from the set
        // inside close().
        for (const auto& line : std::set(road->lines)) line->close();
        if (road->lines.empty()) road->io.stop();
        auto longest = std::make_shared<net::steady_timer>(road->io, kFarewell);
        longest->async_wait([road, longest](error_code) { road->io.stop(); });
    });
    road_->thread.join();
}

// The answer takes the way through WayBack, as `done` belongs to the game and the exchange runs on
// the network thread.
void NetworkWire::ask(Request request, std::function<void(Answer)> done) {
    net::post(road_->io,
              [road = road_.get(), request = std::move(request), answer = back_->answerTo(std::move(done))]() mutable {
                  if (road->address.isSecret)
                      std::make_shared<Exchange<Secret>>(*road, std::move(request), std::move(answer))->begin();
                  else
                      std::make_shared<Exchange<Plain>>(*road, std::move(request), std::move(answer))->begin();
              });
}

std::unique_ptr<PlayLine> NetworkWire::openPlay(PlayListener& listener, const std::string& node,
                                                const std::string& key) {
    auto notices = std::make_shared<PlayNotices>(listener, back_);
    // A node "a1" gives "/a1/v1/play", and no node gives "/v1/play".
    const std::string path = (node.empty() ? "" : "/" + node) + "/v1/play";
    auto line = road_->address.isSecret ? openLine<Secret>(*road_, notices, path, key)
                                        : openLine<Plain>(*road_, notices, path, key);
    return std::make_unique<GameEnd>(road_, std::move(notices), std::move(line));
}

}  // namespace online
