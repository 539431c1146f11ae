#include "server/sockets/Door.h"

#include <algorithm>

#include "engine/base/Text.h"

namespace server {

namespace ip = boost::asio::ip;

bool isPrivate(const ip::address& address) {
    if (address.is_loopback()) return true;
    if (address.is_v6() && !address.to_v6().is_v4_mapped()) {
        const auto bytes = address.to_v6().to_bytes();
        return (bytes[0] & 0xFE) == 0xFC || (bytes[0] == 0xFE && (bytes[1] & 0xC0) == 0x80);  // fc00::/7, fe80::/10
    }
    const auto four = address.is_v4() ? address.to_v4() : ip::make_address_v4(ip::v4_mapped, address.to_v6());
    const auto bytes = four.to_bytes();
    return four.is_loopback() || bytes[0] == 10 || (bytes[0] == 172 && (bytes[1] & 0xF0) == 16) ||
           (bytes[0] == 192 && bytes[1] == 168);
}

bool Door::isOwnName(const std::string& host, const online::TlsContext& tls) const {
    boost::system::error_code error;
    ip::make_address(host, error);
    return !error || host == "localhost" || std::ranges::find(names_, host) != names_.end() ||
           online::isNamed(tls, host);
}

const char* Door::refuses(const online::HttpMessage& request, const online::TlsContext& tls) const {
    const std::string place = engine::lowerCase(request.field("Host"));  // "[::1]:7780"
    const std::size_t end = place.starts_with('[') ? place.find(']') : place.find(':');
    const std::string host = place.starts_with('[') ? place.substr(1, end - 1) : place.substr(0, end);
    // A foreign page could point its own name to this machine, and would then pass for ours. Browsers always say
    // which name they mean; who looks after a service need not.
    if (!place.empty() && !isOwnName(host, tls)) return "unknown_name";

    const std::string origin = request.field("Origin");  // only web pages have one
    if (origin.empty()) return nullptr;
    std::string scheme = tls ? "https" : "http";
    if (isBehindProxy_)
        scheme = request.field("X-Forwarded-Proto").empty() ? "https" : request.field("X-Forwarded-Proto");
    const std::string_view usual = scheme == "https" ? ":443" : ":80";
    const std::string own = place.ends_with(usual) ? place.substr(0, place.size() - usual.size()) : place;
    return !own.empty() && origin == scheme + "://" + own ? nullptr : "foreign_page";
}

}  // namespace server
