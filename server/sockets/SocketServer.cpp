#include "server/sockets/SocketServer.h"

#include <boost/asio/post.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <optional>
#include <thread>
#include <utility>

#include "engine/base/Log.h"
#include "online/sockets/TextLine.h"
#include "server/sockets/Site.h"

namespace net = boost::asio;
using tcp = net::ip::tcp;
using boost::system::error_code;

namespace server {

namespace {

constexpr int kHeadBytes = 8 * 1024;
constexpr std::chrono::seconds kArrival{10}, kFileArrival{30};
constexpr std::size_t kMostQueued = 4 * 1024 * 1024;  // bytes that a device doesn't fetch
// Waking up costs more than a message does: those of a moment are handed on together.
constexpr std::chrono::microseconds kMoment{250};
constexpr std::string_view kFiles = "/v1/me/files/", kPlay = "/v1/play";

// Who is counted as one by the limits. A household has a whole /64 of IPv6.
std::string clientOf(const std::string& address) {
    error_code error;
    const auto parsed = net::ip::make_address(address, error);
    if (error || parsed.is_v4()) return address;
    if (parsed.to_v6().is_v4_mapped()) return net::ip::make_address_v4(net::ip::v4_mapped, parsed.to_v6()).to_string();
    auto bytes = parsed.to_v6().to_bytes();
    std::fill(bytes.begin() + 8, bytes.end(), 0);
    return net::ip::address_v6(bytes).to_string();
}

}  // namespace

struct SocketServer::Home {
    explicit Home(Options& given);
    void accept();
    void tick();
    void end();
    void finish();  // when it is time

    net::io_context io{1};
    const std::string node;
    const bool isBehindProxy;
    const online::TlsContext tls;
    const Site site;
    tcp::acceptor acceptor{io};
    net::steady_timer ticks{io};
    net::signal_set signals{io};
    bool isEnding = false;
    int asked = 0;  // requests without their answer
    std::chrono::steady_clock::time_point lineAt = std::chrono::steady_clock::now();
    long long calls = 0;
    Service service;
};

namespace {

using Home = SocketServer::Home;

// The service's end of a play line.
class PlayLine : public Rooms::Line {
public:
    static void open(online::Stream stream, const online::HttpMessage& request, std::string_view rest, Rooms& rooms,
                     std::size_t longest, const std::string& uid) {
        auto line = std::make_shared<PlayLine>();
        auto text = std::make_shared<online::TextLine>(
            std::move(stream),
            online::TextLine::Listener{[line, &rooms, uid] { rooms.opened(line, uid); },
                                       [line, &rooms](std::string_view text) { rooms.received(*line, text); },
                                       [line, &rooms](bool isTooLong) {
                                           if (isTooLong) rooms.refuse(*line);
                                           rooms.closed(*line);
                                       },
                                       [line, &rooms] { rooms.heard(*line); }},
            online::TextLine::Limits{longest, kMostQueued});
        line->text_ = text;
        text->accept(request, rest);
    }
    void send(const std::string& text) override {
        if (const auto line = text_.lock()) line->send(text);
    }
    void close() override {
        if (const auto line = text_.lock()) line->close();
    }

private:
    std::weak_ptr<online::TextLine> text_;  // which holds this one
};

// A connection with one request after the other.
class Connection : public std::enable_shared_from_this<Connection> {
public:
    Connection(online::Stream stream, Home& home, std::string address)
        : home_(home), stream_(std::move(stream)), address_(std::move(address)) {}

    void begin() {
        stream_.expireAfter(kArrival);
        stream_.greet([self = shared_from_this()](bool isGood) {
            if (isGood) self->read();
        });
    }

private:
    // The next request; some of it may have come with the last one.
    void read() {
        std::string first = reader_ ? std::move(reader_->rest()) : "";
        reader_.emplace(online::HttpReader::ofRequests(
            {kHeadBytes, [this](const std::string& path) { return static_cast<std::size_t>(longestBody(path)); }}));
        if (first.empty()) return receive();
        net::post(home_.io, [self = shared_from_this(), first = std::move(first)] { self->take(first); });
    }
    int longestBody(const std::string& path) {
        path_ = path;
        if (!home_.node.empty() && path_.starts_with("/" + home_.node + "/")) path_.erase(0, home_.node.size() + 1);
        const Limits& limits = home_.service.limits();
        if (!path_.starts_with(kFiles)) return limits.body;
        stream_.expireAfter(kFileArrival);
        return limits.file;
    }
    void receive() {
        stream_.read([self = shared_from_this()](std::span<char> bytes) {
            if (!bytes.empty()) self->take({bytes.data(), bytes.size()});
        });
    }
    void take(std::string_view bytes) {
        if (!std::exchange(hasBegun_, true)) stream_.expireAfter(kArrival);
        using enum online::HttpReader::State;
        const auto state = reader_->take(bytes);
        if (state == WAITS) return receive();
        if (state == DONE) return answer(reader_->message());
        isLast_ = true;
        write(state == BODY_TOO_LONG   ? refuse(413, "too_large")
              : state == HEAD_TOO_LONG ? refuse(431, "too_large")
                                       : refuse(400, "broken"));
    }

    void answer(online::HttpMessage request) {
        isLast_ = request.isLast;
        if (home_.isBehindProxy) {
            // The last address is the one that our own proxy has seen.
            const std::string list = request.field("X-Forwarded-For");
            address_ = clientOf(std::string(engine::trim(list.substr(list.rfind(',') + 1))));
        }
        // Only web pages have an origin, and no page but ours has any business here.
        const std::string origin = request.field("Origin");
        if (!origin.empty() && origin.substr(origin.find("//") + 2) != request.field("Host"))
            return write(refuse(403, "foreign_page"));
        if (!path_.starts_with("/v1/") && request.method == "GET") return write(home_.site.answer(path_));
        online::Request asked;
        asked.key = keyOf(request);

        if (path_ == kPlay) return play(std::move(request), asked.key);
        if (request.method == "PUT")
            asked.method = online::Method::PUT;
        else if (request.method == "POST")
            asked.method = online::Method::POST;
        else if (request.method != "GET")
            return write(refuse(405, "no_such_request"));
        if (home_.isEnding && path_ == "/v1/health") return write(refuse(503, "ending"));
        asked.path = path_;
        asked.body = std::move(request.body);
        ++home_.asked;
        stream_.expireNever();  // the time is now ours
        home_.service.ask(std::move(asked), address_, [self = shared_from_this()](online::Answer answer) {
            --self->home_.asked;
            self->write(std::move(answer));
        });
    }

    void play(online::HttpMessage request, const std::string& key) {
        if (!online::TextLine::isAskedFor(request)) return write(refuse(426, "websocket_only"));
        if (home_.isEnding) return write(refuse(503, "ending"));
        stream_.expireNever();
        home_.service.greet(
            key, address_,
            [self = shared_from_this(), request = std::move(request)](int status, const std::string& uid) {
                if (status != 200) return self->write(refuse(status, "refused"));
                PlayLine::open(self->stream_, request, self->reader_->rest(), self->home_.service.rooms(),
                               static_cast<std::size_t>(self->home_.service.limits().message) * 2, uid);
            });
    }

    // A browser sets no headers on a WebSocket: there the key is the name of a protocol.
    static std::string keyOf(const online::HttpMessage& request) {
        const std::string authorization = request.field("Authorization");
        if (authorization.starts_with("Bearer ")) return authorization.substr(7);
        for (const std::string& protocol : engine::split(request.field("Sec-WebSocket-Protocol"), ','))
            if (engine::trim(protocol).starts_with("key.")) return std::string(engine::trim(protocol).substr(4));
        return {};
    }

    void write(online::Answer answer) {
        online::HttpMessage response;
        response.status = answer.status;
        response.fields = {{"Cache-Control", "no-store"}};
        if (!answer.body.empty())
            response.fields.emplace_back("Content-Type", answer.status == 200 && path_.starts_with(kFiles)
                                                             ? "application/octet-stream"
                                                             : "application/json");
        if (answer.retryAfter > 0) response.fields.emplace_back("Retry-After", std::to_string(answer.retryAfter));
        response.body = std::move(answer.body);
        write(std::move(response));
    }
    void write(online::HttpMessage response) {
        response.isLast = isLast_;
        // Who asks more without fetching the answers has enough.
        if (stream_.waiting() > kMostQueued) return stream_.close();
        stream_.expireAfter(kFileArrival);
        stream_.write(response.text());
        hasBegun_ = false;
        isLast_ ? stream_.finish() : read();
    }

    Home& home_;
    online::Stream stream_;
    std::string address_, path_;
    std::optional<online::HttpReader> reader_;
    bool hasBegun_ = true, isLast_ = false;
};

Service::Options withNode(Service::Options options, const std::string& node) {
    options.node = node;
    return options;
}

}  // namespace

SocketServer::Home::Home(Options& given)
    : node(given.service.node),
      isBehindProxy(given.isBehindProxy),
      tls(given.certificate.empty() ? nullptr : online::tlsOfService(given.certificate.string(), given.key.string())),
      site(given.site.empty() ? Site() : Site(given.site)),
      service(withNode(std::move(given.service), node),
              [this](std::function<void()> call) { net::post(io, std::move(call)); }) {
    const std::size_t colon = given.listen.rfind(':');
    const auto port = colon == std::string::npos ? std::nullopt : engine::parseInt(given.listen.substr(colon + 1));
    if (!port || *port < 0 || *port > 65535) throw std::runtime_error("no address to listen on: " + given.listen);
    std::string host = given.listen.substr(0, colon);
    if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
    error_code error;
    const auto address = net::ip::make_address(host, error);
    if (error) throw std::runtime_error("no address to listen on: " + given.listen);
    if (!tls && !isBehindProxy && !address.is_loopback())
        throw std::runtime_error("whoever can be reached from elsewhere needs a certificate, or stands behind a proxy");
    const tcp::endpoint endpoint(address, static_cast<unsigned short>(*port));
    acceptor.open(endpoint.protocol());
    acceptor.set_option(net::socket_base::reuse_address(true));
    acceptor.bind(endpoint, error);
    if (error) throw std::runtime_error("can't listen on " + given.listen + ": " + error.message());
    acceptor.listen();
    if (given.endsOnSignals) {
        signals.add(SIGTERM);
        signals.add(SIGINT);
    }
}

void SocketServer::Home::accept() {
    acceptor.async_accept(io, [this](error_code error, online::Socket socket) {
        if (error == net::error::operation_aborted) return;
        if (error) {
            // Too many connections: some will end.
            engine::log::error("accept: ", error.message());
            auto pause = std::make_shared<net::steady_timer>(io, std::chrono::milliseconds(100));
            return pause->async_wait([this, pause](error_code) { accept(); });
        }
        const auto from = socket.remote_endpoint(error);
        const std::string address = clientOf(from.address().to_string());
        std::make_shared<Connection>(online::Stream(std::move(socket), tls), *this, address)->begin();
        accept();
    });
}

void SocketServer::Home::tick() {
    service.tick();
    finish();
    const auto now = std::chrono::steady_clock::now();
    if (now - lineAt >= std::chrono::minutes(1)) {
        lineAt = now;
        const Rooms& rooms = service.rooms();
        engine::log::info("players ", rooms.players(), ", rooms ", rooms.rooms(), ", messages ",
                          rooms.calls() - std::exchange(calls, rooms.calls()), ", waiting requests ", service.waiting(),
                          ", refused players ", rooms.refusals());
    }
    ticks.expires_after(std::chrono::milliseconds(250));
    ticks.async_wait([this](error_code error) {
        if (!error) tick();
    });
}

void SocketServer::Home::end() {
    if (std::exchange(isEnding, true)) return io.stop();
    engine::log::info("Ending: ", service.rooms().rooms(), " rooms are left");
    service.rooms().drain();
    signals.async_wait([this](error_code error, int) {
        if (!error) end();
    });
}

void SocketServer::Home::finish() {
    if (isEnding && asked == 0 && service.rooms().rooms() == 0) io.stop();
}

SocketServer::SocketServer(Options options) : home_(std::make_unique<Home>(options)) {}
SocketServer::~SocketServer() = default;

int SocketServer::port() const { return home_->acceptor.local_endpoint().port(); }

void SocketServer::run() {
    home_->accept();
    home_->tick();
    home_->signals.async_wait([this](error_code error, int) {
        if (!error) home_->end();
    });
    while (!home_->io.stopped()) {
        try {
            home_->io.run_one();
            home_->io.poll();
            std::this_thread::sleep_for(kMoment);
        } catch (const std::exception& e) {
            engine::log::failure("service", e.what());  // one connection less
        }
    }
}

void SocketServer::end() {
    net::post(home_->io, [this] { home_->end(); });
}

}  // namespace server
