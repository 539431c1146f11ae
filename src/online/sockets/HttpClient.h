#pragma once
// Asks one web service, over a connection that is kept for a while. Every request can be repeated.
#include <map>
#include <optional>
#include <string>

#include "online/sockets/Stream.h"

namespace online {

struct HttpRequest {
    std::string method, path, body;
    std::map<std::string, std::string> fields;
    std::chrono::seconds longest{10};  // then there is no answer
};

struct HttpResponse {
    int status = 0;  // 0: no answer
    std::string body;
    int retryAfter = 0;  // seconds
};

class HttpClient {
public:
    HttpClient(net::io_context& io, Address address, const std::string& authority = "");
    ~HttpClient();
    HttpClient(const HttpClient&) = delete;

    void ask(HttpRequest request, std::function<void(HttpResponse)> done);
    Stream makeStream();
    const Address& address() const { return address_; }

private:
    class Call;

    net::io_context& io_;
    const Address address_;
    net::ssl::context tls_{net::ssl::context::tls_client};
    std::optional<Stream> kept_;
    std::chrono::steady_clock::time_point keptAt_;
};

}  // namespace online
