#include "server/sockets/Cookie.h"

#include "engine/base/Text.h"

namespace server::cookie {

namespace {

// Browsers don't tell the ports of a machine apart, and another service may stand beside this one.
std::string nameFor(const std::string& origin) {
    const std::size_t colon = origin.rfind(':');
    const std::string port = origin.substr(colon + 1);
    return "player" + (engine::parseInt(port) ? port : "");
}

}  // namespace

std::optional<std::string> in(const online::HttpMessage& request) {
    const std::string origin = request.field("Origin");  // browsers say it with all but GET
    if (origin.empty()) return std::nullopt;
    const std::string cookies = request.field("Cookie");
    return std::string(online::listed(cookies, ';', nameFor(origin) + "=").value_or(""));
}

std::string field(const std::string& origin, const std::string& value) {
    constexpr const char* kLongest = "34560000";  // seconds that browsers keep it: 400 days
    return engine::join(nameFor(origin), "=", value, "; Path=/v1/session; Max-Age=", kLongest,
                        "; HttpOnly; SameSite=Strict", origin.starts_with("https:") ? "; Secure" : "");
}

}  // namespace server::cookie
