#pragma once
// Asks one web service, over a connection that is kept for a while. Every request can be repeated.
#include <chrono>
#include <optional>

#include "online/sockets/Http.h"
#include "online/sockets/Stream.h"

namespace online {

class HttpClient {
public:
    HttpClient(net::io_context& io, Address address, const std::string& authority = "");
    HttpClient(const HttpClient&) = delete;

    // The answer has status 0 when none came in time.
    void ask(HttpMessage request, std::chrono::seconds longest, std::function<void(HttpMessage)> done);
    Stream makeStream() { return Stream(io_, tls_); }
    const Address& address() const { return address_; }

private:
    class Call;

    net::io_context& io_;
    const Address address_;
    const TlsContext tls_;
    std::optional<Stream> kept_;
    std::chrono::steady_clock::time_point keptAt_;
};

}  // namespace online
