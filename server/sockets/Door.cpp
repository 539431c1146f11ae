/*
 * Decides by the Host and Origin fields whether a request may come in. refuses() first asks
 * isOwnName() whether the host is one of ours, then lets in requests without an origin, from the
 * service's own address, or from a listed page. schemeOf() supplies the scheme for this and for
 * addressIn().
 */
#include "server/sockets/Door.h"

#include <algorithm>
#include <boost/asio/ip/address.hpp>

#include "engine/base/Text.h"

namespace server {

namespace ip = boost::asio::ip;

bool Door::isOwnName(const std::string& host, const online::TlsContext& tls) const {
    boost::system::error_code error;
    // Only parsed, never looked up: no error means a numeric address, and any of those passes.
    ip::make_address(host, error);
    return !error || host == "localhost" || std::ranges::find(names_, host) != names_.end() ||
           online::isNamed(tls, host);
}

std::string Door::schemeOf(const online::HttpMessage& request, const online::TlsContext& tls) const {
    if (!isBehindProxy_) return tls ? "https" : "http";
    // Behind a proxy tls says nothing about the browser's side; a proxy that doesn't tell is taken
    // to speak https.
    const std::string told = request.field("X-Forwarded-Proto");
    return told.empty() ? "https" : told;
}

std::string Door::addressIn(const online::HttpMessage& request, const online::TlsContext& tls) const {
    const std::string scheme = schemeOf(request, tls), place = engine::lowerCase(request.field("Host"));
    const bool isUsable = (scheme == "https" || scheme == "http") && !place.empty() &&
                          place.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789-.:[]") == place.npos;
    return isUsable ? scheme + "://" + place : "";
}

const char* Door::refuses(const online::HttpMessage& request, const online::TlsContext& tls,
                          const std::string& pages) const {
    const std::string place = engine::lowerCase(request.field("Host"));  // "[::1]:7780"
    // "[::1]:7780" has its closing bracket at 4 and gives "::1"; "localhost:7780" gives
    // "localhost", and without a colon the whole text stays.
    const std::size_t end = place.starts_with('[') ? place.find(']') : place.find(':');
    const std::string host = place.starts_with('[') ? place.substr(1, end - 1) : place.substr(0, end);
    // A foreign page could point its own name to this machine, and would then pass for ours. Browsers always say
    // which name they mean; who looks after a service need not.
    if (!place.empty() && !isOwnName(host, tls)) return "unknown_name";

    const std::string origin = request.field("Origin");  // only web pages have one
    if (origin.empty()) return nullptr;
    const std::string scheme = schemeOf(request, tls);
    // Browsers leave the usual port out of an origin, so with https "play.example.org:443" is
    // compared as "play.example.org".
    const std::string_view usual = scheme == "https" ? ":443" : ":80";
    const std::string own = place.ends_with(usual) ? place.substr(0, place.size() - usual.size()) : place;
    if (!own.empty() && origin == scheme + "://" + own) return nullptr;
    const auto others = engine::split(pages, ';');
    return std::ranges::find(others, origin) != others.end() ? nullptr : "foreign_page";
}

}  // namespace server
