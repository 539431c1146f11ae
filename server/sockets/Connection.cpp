/*
 * Serves HTTP requests one after the other on a stream, and hands the stream to a play line when a
 * WebSocket is asked for. read() starts a fresh reader, receive() and take() feed it, and goOn()
 * follows its state: meet() checks the head and sets the limit for the body, answer() has the
 * whole request. From there a page goes straight to write(), other requests mostly through ask()
 * to the service, and write() leads back to read(). The callbacks hold a shared pointer, which
 * keeps the connection alive between steps, and the stream's deadline moves with the phases.
 */
#include "server/sockets/Connection.h"

#include <boost/asio/post.hpp>
#include <climits>
#include <utility>

#include "engine/base/Text.h"
#include "online/sockets/TextLine.h"
#include "server/sockets/Cookie.h"

namespace net = boost::asio;

namespace server {

namespace {

constexpr int kHeadBytes = 8 * 1024;
constexpr std::chrono::seconds kArrival{10}, kFileArrival{30}, kQuiet{30};
constexpr std::size_t kSlowestDevice = 16 * 1024;  // bytes a second that it fetches
// Bytes on a play line that a device doesn't fetch, beside two of the longest calls. Rooms send 256 KB ahead; more goes
// only to one who asks on and on and never reads, and a thousand of those would fill the memory.
constexpr std::size_t kUnread = 256 * 1024;
constexpr std::string_view kFiles = "/v1/me/files/", kPlay = "/v1/play";

// The service's end of a play line.
class PlayLine : public Rooms::Line {
public:
    static void open(online::Stream stream, const online::HttpMessage& request, std::string_view rest, Rooms& rooms,
                     const Limits& limits, const std::string& uid, const std::string& address, Gate::Pass pass) {
        // The text line holds the callbacks and these hold the play line, so the way back is a
        // weak pointer; a strong one would keep both alive for good. It is set before accept(), so
        // that a callback can send at once.
        auto line = std::make_shared<PlayLine>();
        line->pass_ = std::move(pass);
        auto text = std::make_shared<online::TextLine>(
            std::move(stream),
            online::TextLine::Listener{[line, &rooms, uid, address] { rooms.opened(line, uid, address); },
                                       [line, &rooms](std::string_view text) { rooms.received(*line, text); },
                                       [line, &rooms](bool isTooLong) {
                                           if (isTooLong) rooms.refuse(*line);
                                           rooms.closed(*line);
                                       },
                                       [line, &rooms] { rooms.heard(*line); }},
            online::TextLine::Limits{static_cast<std::size_t>(limits.message) * 2,
                                     static_cast<std::size_t>(limits.message) * 2 + kUnread});
        line->text_ = text;
        text->accept(request, rest);
    }
    void send(const std::string& text) override {
        // Once the text line is gone, sending does nothing and waiting() says 0, so rooms may keep
        // this object longer.
        if (const auto line = text_.lock()) line->send(text);
    }
    std::size_t waiting() const override {
        const auto line = text_.lock();
        return line ? line->waiting() : 0;
    }
    void close() override {
        if (const auto line = text_.lock()) line->close();
    }

private:
    std::weak_ptr<online::TextLine> text_;  // which holds this one
    Gate::Pass pass_;
};

// A browser sets no headers on a WebSocket: there the key is the name of a protocol.
std::string keyOf(const online::HttpMessage& request) {
    const std::string authorization = request.field("Authorization");
    if (authorization.starts_with("Bearer ")) return authorization.substr(7);
    const std::string protocols = request.field("Sec-WebSocket-Protocol");
    return std::string(online::listed(protocols, ',', "key.").value_or(""));
}

}  // namespace

std::string Connection::clientOf(const std::string& address) {
    boost::system::error_code error;
    const auto parsed = net::ip::make_address(address, error);
    if (error || parsed.is_v4()) return address;
    if (parsed.to_v6().is_v4_mapped()) return net::ip::make_address_v4(net::ip::v4_mapped, parsed.to_v6()).to_string();
    auto bytes = parsed.to_v6().to_bytes();
    // Six of the 16 bytes stay, which are the 48 bits of the prefix.
    std::fill(bytes.begin() + 6, bytes.end(), 0);
    return net::ip::address_v6(bytes).to_string();
}

void Connection::begin() {
    // hasBegun_ starts as true, so take() doesn't renew this: the greeting and the first request
    // share the ten seconds.
    stream_.expireAfter(kArrival);
    stream_.greet([self = shared_from_this()](bool isGood) { isGood ? self->read() : self->stream_.close(); });
}

// The next request; some of it may have come with the last one.
void Connection::read() {
    // Taken out before emplace() destroys the reader that holds it.
    std::string first = reader_ ? std::move(reader_->rest()) : "";
    reader_.emplace(online::HttpReader::ofRequests(kHeadBytes));
    if (first.empty()) return receive();
    // The callback owns the text while take() only looks at it, and starting from the queue keeps
    // requests that came together from nesting their calls.
    net::post(house_.io, [self = shared_from_this(), first = std::move(first)] { self->take(first); });
}

void Connection::receive() {
    stream_.read([self = shared_from_this()](std::span<char> bytes) {
        bytes.empty() ? self->stream_.close() : self->take({bytes.data(), bytes.size()});
    });
}

void Connection::take(std::string_view bytes) {
    // Only the first bytes after an answer set the deadline. Later pieces leave it alone, so a
    // request can't stretch its time by coming in drops.
    if (!std::exchange(hasBegun_, true)) stream_.expireAfter(kArrival);
    goOn(reader_->take(bytes));
}

void Connection::goOn(online::HttpReader::State state) {
    switch (state) {
        case online::HttpReader::State::WAITS: return receive();
        case online::HttpReader::State::HEAD: return meet(reader_->message());
        case online::HttpReader::State::DONE: return answer(reader_->message());
        case online::HttpReader::State::BODY_TOO_LONG: return refuse(413, "too_large");
        case online::HttpReader::State::HEAD_TOO_LONG: return refuse(431, "too_large");
        case online::HttpReader::State::BROKEN: return refuse(400, "broken");
    }
}

// Who asks, and for what: only then may more come.
void Connection::meet(const online::HttpMessage& head) {
    isLast_ = head.isLast;
    wantsHead_ = head.method == "HEAD";
    path_ = head.path;
    origin_ = head.field("Origin");
    // With the node "eu", "/eu/v1/play" loses its first three characters and goes on as
    // "/v1/play".
    if (!house_.node.empty() && path_.starts_with("/" + house_.node + "/")) path_.erase(0, house_.node.size() + 1);
    if (house_.isBehindProxy) {
        // The last address is the one that our own proxy has seen.
        const std::string list = head.field("X-Forwarded-For");
        // From "a, b" this takes "b"; without a comma rfind() gives npos, which plus one is 0, and
        // the whole field counts.
        address_ = clientOf(std::string(engine::trim(list.substr(list.rfind(',') + 1))));
    }
    // Pages of neighbours are let in for the play line alone.
    const std::string others = path_ == kPlay ? house_.service.neighbours().pages : "";
    if (const char* reason = house_.door.refuses(head, tls_, others)) {
        if (path_.starts_with("/v1/")) return refuse(403, reason);
        // The body is still unread, so the connection can't go on. The count follows by hand,
        // since this write() keeps none.
        isLast_ = true;
        ++house_.refused;
        return write({.status = 403, .fields = {{"Content-Type", "text/plain"}}},
                     "Please open the game by its number, such as 192.168.1.20. A name has to be made known to its "
                     "service, with --name.\n",
                     {});
    }

    const Limits& limits = house_.service.limits();
    const std::string length = head.field("Content-Length");
    const bool isAwaited = engine::lowerCase(head.field("Expect")) == "100-continue";
    // A body of unknown length counts as long, and so does a length that can't be read: it becomes
    // INT_MAX. With a limit of 1000, 1001 is long and 1000 isn't.
    const bool isLong = !head.field("Transfer-Encoding").empty() ||
                        (!length.empty() && engine::parseInt(length).value_or(INT_MAX) > limits.body);
    if (!isLong || !path_.starts_with(kFiles)) return expectBody(static_cast<std::size_t>(limits.body), isAwaited);
    // So much is taken from players alone.
    stream_.expireAfter(kFileArrival);
    // Key first, then a place at the gate, then the larger limit: nothing more is read until both
    // have said yes. The pass stays in transfer_ until the answer is out.
    house_.service.greet(
        keyOf(head), address_, [self = shared_from_this(), isAwaited](int status, const std::string& uid) {
            if (status != 200) return self->refuse(status, status == 401 ? "unknown_key" : "refused");
            const Limits& known = self->house_.service.limits();
            self->house_.gate.carry(self->address_, uid, known, [self, isAwaited](Gate::Pass pass) {
                self->transfer_ = std::move(pass);
                self->stream_.expireAfter(kFileArrival);
                self->expectBody(static_cast<std::size_t>(self->house_.service.limits().file), isAwaited);
            });
        });
}

void Connection::expectBody(std::size_t longest, bool isAwaited) {
    // The reader may know already that the body is too long or complete; then there is nothing to
    // invite, and goOn() acts on it.
    const auto state = reader_->expectBody(longest);
    if (!isAwaited || state != online::HttpReader::State::WAITS) return goOn(state);
    stream_.send("HTTP/1.1 100 Continue\r\n\r\n", {}, [self = shared_from_this()](bool isGood) {
        if (isGood) self->receive();
    });
}

void Connection::answer(online::HttpMessage request) {
    const bool isGet = request.method == "GET" || wantsHead_;
    if (isGet && !path_.starts_with("/v1/")) {
        Site::Answer page = house_.site.answer(path_, request, house_.service.neighbours().regions,
                                               house_.door.addressIn(request, tls_));
        return write(std::move(page.head), "", std::move(page.file));
    }
    online::Request asked;
    asked.key = keyOf(request);
    if (path_ == kPlay) return play(std::move(request), asked.key);
    if (request.method == "PUT")
        asked.method = online::Method::PUT;
    else if (request.method == "POST")
        asked.method = online::Method::POST;
    else if (!isGet)
        return write(server::refuse(405, "no_such_request"));
    // A proxy sends new players elsewhere when this one says no. A full disk is no reason: it is full for all.
    const bool isForProxy = path_ == "/v1/ready";
    // While the service ends, both say no. Otherwise /v1/ready is settled here, and /v1/health
    // goes on to the service like other requests.
    if (house_.isEnding && (isForProxy || path_ == "/v1/health")) return write(server::refuse(503, "ending"));
    if (isForProxy) return write(online::Answer{204, "", 0});
    asked.path = path_;
    asked.cookie = cookie::in(request);
    asked.ifMatch = request.field("If-Match");
    asked.body = std::move(request.body);
    if (asked.method != online::Method::GET || !path_.starts_with(kFiles)) return ask(std::move(asked));
    stream_.expireAfter(kFileArrival);
    // Copied out, since asked moves into the callback below and the order in which arguments are
    // evaluated isn't fixed.
    const std::string key = asked.key;
    house_.gate.carry(address_, key, house_.service.limits(),
                      [self = shared_from_this(), asked = std::move(asked)](Gate::Pass pass) {
                          self->transfer_ = std::move(pass);
                          self->ask(asked);
                      });
}

void Connection::ask(online::Request asked) {
    // Counts what the service is working on: up here, down before the answer is written.
    ++house_.asked;
    stream_.expireNever();  // the time is now ours
    house_.service.ask(std::move(asked), address_, [self = shared_from_this()](online::Answer answer) {
        --self->house_.asked;
        self->write(std::move(answer));
    });
}

void Connection::play(online::HttpMessage request, const std::string& key) {
    if (!online::TextLine::isAskedFor(request)) return write(server::refuse(426, "websocket_only"));
    // Behind a proxy nobody has counted it yet.
    Gate::Pass pass = house_.isBehindProxy ? house_.gate.enter(address_, house_.service.limits()) : nullptr;
    // No pass is normal without a proxy, so a null one refuses only behind it.
    if (house_.isBehindProxy && !pass) return write(server::refuse(429, "too_many_connections", 10));
    stream_.expireNever();
    house_.service.greet(key, address_,
                         [self = shared_from_this(), request = std::move(request), pass = std::move(pass)](
                             int status, const std::string& uid) {
                             if (status != 200) return self->write(server::refuse(status, "refused"));
                             // While ending, only a player with a battle gets back in.
                             if (self->house_.isEnding && !self->house_.service.rooms().hasBattle(uid))
                                 return self->write(server::refuse(503, "ending"));
                             PlayLine::open(self->stream_, request, self->reader_->rest(), self->house_.service.rooms(),
                                            self->house_.service.limits(), uid, self->address_, pass);
                         });
}

// Before all of the request has come: nobody could tell where the next one begins.
void Connection::refuse(int status, const char* reason) {
    isLast_ = true;
    write(server::refuse(status, reason));
}

void Connection::write(online::Answer answer) {
    // Goes by the status alone: a 503 while ending counts as failed, a 429 as refused, a 404 as
    // neither.
    if (answer.status >= 500)
        ++house_.failed;
    else if (answer.status >= 400 && answer.status != 404)
        ++house_.refused;
    online::HttpMessage head;
    head.status = answer.status;
    head.fields = {{"Cache-Control", "no-store"}, {"X-Content-Type-Options", "nosniff"}};
    if (!answer.body.empty())
        head.fields.emplace_back("Content-Type", answer.status == 200 && path_.starts_with(kFiles)
                                                     ? "application/octet-stream"
                                                     : "application/json");
    if (answer.retryAfter > 0) head.fields.emplace_back("Retry-After", std::to_string(answer.retryAfter));
    if (!answer.cookie.empty()) head.fields.emplace_back("Set-Cookie", cookie::field(origin_, answer.cookie));
    write(std::move(head), std::move(answer.body), {});
}

void Connection::write(online::HttpMessage head, std::string body, online::Stream::File file) {
    head.isLast = isLast_;
    // Taken before HEAD drops the file, since its answer has to name the size that a GET would
    // have.
    const std::size_t size = body.size() + file.size();
    std::string text = head.head(size);
    if (wantsHead_)
        file = {};
    else
        text += body;
    // A megabyte gets 30 + 1048576 / 16384 = 94 seconds; below 16 KB the division gives 0 and the
    // 30 remain.
    stream_.expireAfter(kFileArrival + std::chrono::seconds(size / kSlowestDevice));
    stream_.send(std::move(text), std::move(file), [self = shared_from_this()](bool isGood) {
        // Given back even if sending failed, so that another transfer can have the place.
        self->transfer_ = nullptr;
        if (!isGood) return self->stream_.close();
        // The next bytes then start a new ten seconds in take(); until they come, the quiet time
        // runs.
        self->hasBegun_ = false;
        self->stream_.expireAfter(kQuiet);
        self->isLast_ ? self->stream_.finish() : self->read();
    });
}

}  // namespace server
