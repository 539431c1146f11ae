/*
 * Asks one service over HTTP and keeps one quiet connection for the next request. Each request is
 * a Call, which stays alive through the handlers that hold it and goes from begin() over connect()
 * or straight to send(), then receive() and finish(). A failure or a timeout gives a message with
 * status 0. The HttpClient has to outlive its Calls, as they refer to it.
 */
#include "online/sockets/HttpClient.h"

#include <boost/asio/steady_timer.hpp>

namespace online {

namespace {
constexpr std::chrono::seconds kKept{8};  // a quiet connection; our service ends it after 30
constexpr std::size_t kLongestHead = 64 * 1024, kLongestBody = 4 * 1024 * 1024;
}  // namespace

class HttpClient::Call : public std::enable_shared_from_this<Call> {
public:
    Call(HttpClient& client, const HttpMessage& request, std::function<void(HttpMessage)> done)
        : client_(client), time_(client.io_), request_(request.text()), done_(std::move(done)) {}
    void begin(std::chrono::seconds longest) {
        time_.expires_after(longest);
        time_.async_wait([self = shared_from_this()](boost::system::error_code error) {
            if (!error) self->finish({});
        });
        // Taken out of the client, so that a second Call at the same time can't use the same
        // connection. One that was put away 7 seconds ago is used again, one of 9 seconds is
        // replaced in connect().
        stream_ = std::exchange(client_.kept_, std::nullopt);
        isKept_ = stream_ && std::chrono::steady_clock::now() - client_.keptAt_ < kKept;
        isKept_ ? send() : connect();
    }

private:
    void connect() {
        // A failure after this is final, so a request is tried on a new connection at most once.
        // The time given to begin() covers both attempts.
        isKept_ = false;
        stream_ = client_.makeStream();
        stream_->connect(client_.address_, [self = shared_from_this()](bool isGood) {
            if (!self->done_) return;
            isGood ? self->send() : self->finish({});
        });
    }
    void send() {
        // A fresh reader for each attempt, without leftovers from the connection that failed.
        reader_.emplace(HttpReader::ofAnswers(kLongestHead, kLongestBody));
        stream_->write(request_);
        receive();
    }
    void receive() {
        stream_->read([self = shared_from_this()](std::span<char> bytes) {
            if (!self->done_) return;
            const HttpReader::State state = self->reader_->take({bytes.data(), bytes.size()});
            if (state == HttpReader::State::WAITS) return self->receive();
            if (state == HttpReader::State::DONE) return self->finish(self->reader_->message());
            // The service may have ended a quiet connection just now.
            self->isKept_ ? self->connect() : self->finish({});
        });
    }
    void finish(HttpMessage answer) {
        // The first outcome counts. Handlers of the timer or the stream may still come after it
        // and find done_ empty.
        if (!done_) return;
        time_.cancel();
        if (answer.status != 0 && !answer.isLast) {
            // Put away before done_ is called, so that a request made from within it can already
            // use this connection.
            client_.kept_ = std::move(stream_);
            client_.keptAt_ = std::chrono::steady_clock::now();
        } else if (stream_) {
            stream_->close();
        }
        std::exchange(done_, nullptr)(std::move(answer));
    }

    HttpClient& client_;
    net::steady_timer time_;
    const std::string request_;
    std::function<void(HttpMessage)> done_;
    std::optional<Stream> stream_;
    std::optional<HttpReader> reader_;
    bool isKept_ = false;
};

// tls_ is made from address_, which therefore has to be declared before it in the class. A plain
// address needs no authority.
HttpClient::HttpClient(net::io_context& io, Address address, const std::string& authority)
    : io_(io), address_(std::move(address)), tls_(address_.isSecret ? tlsOfDevice(authority) : nullptr) {}

void HttpClient::ask(HttpMessage request, std::chrono::seconds longest, std::function<void(HttpMessage)> done) {
    // HTTP/1.1 demands a Host, so callers leave it out of their fields.
    request.fields.emplace_back("Host", address_.name);
    std::make_shared<Call>(*this, request, std::move(done))->begin(longest);
}

}  // namespace online
