#include "online/sockets/HttpClient.h"

#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/http/write.hpp>

#include "engine/base/Text.h"

namespace online {

namespace http = boost::beast::http;

namespace {
constexpr std::chrono::seconds kKept{8};  // a quiet connection; our service ends it after 10
constexpr std::size_t kLongestAnswer = 4 * 1024 * 1024;
}  // namespace

class HttpClient::Call : public std::enable_shared_from_this<Call> {
public:
    Call(HttpClient& client, HttpRequest request, std::function<void(HttpResponse)> done)
        : client_(client), time_(client.io_), done_(std::move(done)) {
        request_.method_string(request.method);
        request_.target(request.path);
        request_.set(http::field::host, client.address_.name);
        for (const auto& [name, value] : request.fields) request_.set(name, value);
        request_.body() = std::move(request.body);
        request_.prepare_payload();
        time_.expires_after(request.longest);
    }
    void begin() {
        time_.async_wait([self = shared_from_this()](error_code error) {
            if (!error) self->finish({});
        });
        stream_ = std::exchange(client_.kept_, std::nullopt);
        isKept_ = stream_ && std::chrono::steady_clock::now() - client_.keptAt_ < kKept;
        isKept_ ? send() : connect();
    }

private:
    void connect() {
        isKept_ = false;
        stream_ = client_.makeStream();
        stream_->connect(client_.address_, [self = shared_from_this()](error_code error) {
            error || !self->done_ ? self->finish({}) : self->send();
        });
    }
    void send() {
        http::async_write(*stream_, request_, [self = shared_from_this()](error_code error, std::size_t) {
            error ? self->failed() : self->receive();
        });
    }
    void receive() {
        parser_.emplace();
        parser_->body_limit(kLongestAnswer);
        http::async_read(*stream_, buffer_, *parser_, [self = shared_from_this()](error_code error, std::size_t) {
            if (error) return self->failed();
            auto response = self->parser_->release();
            const int retryAfter = engine::parseInt(std::string(response[http::field::retry_after])).value_or(0);
            self->finish({static_cast<int>(response.result_int()), std::move(response.body()), retryAfter},
                         response.keep_alive());
        });
    }
    // The service may have ended a quiet connection just now.
    void failed() {
        if (!done_) return;
        isKept_ ? connect() : finish({});
    }
    void finish(HttpResponse answer, bool keep = false) {
        if (!done_) return;
        time_.cancel();
        if (keep) {
            client_.kept_ = std::move(stream_);
            client_.keptAt_ = std::chrono::steady_clock::now();
        } else if (stream_) {
            stream_->close();
        }
        std::exchange(done_, nullptr)(std::move(answer));
    }

    HttpClient& client_;
    net::steady_timer time_;
    std::function<void(HttpResponse)> done_;
    std::optional<Stream> stream_;
    bool isKept_ = false;
    http::request<http::string_body> request_;
    boost::beast::flat_buffer buffer_;
    std::optional<http::response_parser<http::string_body>> parser_;
};

HttpClient::HttpClient(net::io_context& io, Address address, const std::string& authority)
    : io_(io), address_(std::move(address)) {
    tls_.set_options(net::ssl::context::no_tlsv1 | net::ssl::context::no_tlsv1_1);
    tls_.set_verify_mode(net::ssl::verify_peer);
    authority.empty() ? tls_.set_default_verify_paths() : tls_.load_verify_file(authority);
}
HttpClient::~HttpClient() = default;

void HttpClient::ask(HttpRequest request, std::function<void(HttpResponse)> done) {
    std::make_shared<Call>(*this, std::move(request), std::move(done))->begin();
}

Stream HttpClient::makeStream() { return Stream(io_, address_.isSecret ? &tls_ : nullptr); }

}  // namespace online
