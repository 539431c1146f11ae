#pragma once
// Who may speak to the service: strangers, and web pages of strangers, often know its address.
#include <string>
#include <vector>

#include "online/sockets/Http.h"
#include "online/sockets/Tls.h"

namespace server {

class Door {
public:
    // `names`: by which the service is known, beside those of its certificate.
    Door(std::vector<std::string> names, bool isBehindProxy)
        : names_(std::move(names)), isBehindProxy_(isBehindProxy) {}
    // One word for who is refused, null for who may come in. `pages`: the setting that names other services whose pages
    // may play here too, "https://play.example.org;https://eu.example.org".
    const char* refuses(const online::HttpMessage& request, const online::TlsContext& tls,
                        const std::string& pages = {}) const;
    // By which the request has found the service, "https://play.example.org"; empty where it says nothing usable.
    std::string addressIn(const online::HttpMessage& request, const online::TlsContext& tls) const;

private:
    std::string schemeOf(const online::HttpMessage& request, const online::TlsContext& tls) const;
    bool isOwnName(const std::string& host, const online::TlsContext& tls) const;

    const std::vector<std::string> names_;
    const bool isBehindProxy_;
};

}  // namespace server
