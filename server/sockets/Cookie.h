#pragma once
// The one cookie of the service, which a browser keeps longer than anything that the page has stored. No script sees
// it, and no other page can have it sent.
#include <optional>
#include <string>

#include "online/sockets/Http.h"

namespace server::cookie {

// Of a request that the own page has made: what its browser has, or nothing. No other request has one.
std::optional<std::string> in(const online::HttpMessage& request);
// The field that sets it. `origin`: the page's address.
std::string field(const std::string& origin, const std::string& value);

}  // namespace server::cookie
