#include "online/wire/Address.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Text.h"

namespace online {

Address Address::of(std::string_view text) {
    auto wrong = [&](const char* what) { return std::runtime_error(engine::join(what, ": ", text)); };
    Address address;
    address.isSecret = !text.starts_with("http://");
    if (address.isSecret && !text.starts_with("https://")) throw wrong("an address begins with https://");
    std::string_view rest = text.substr(address.isSecret ? 8 : 7);
    const std::size_t slash = std::min(rest.find_first_of("/?#"), rest.size());
    address.path = rest.substr(slash);
    if (!address.path.starts_with('/')) address.path.insert(0, "/");
    address.name = rest = rest.substr(0, slash);

    const bool isSix = rest.starts_with('[');  // "[::1]:7780"
    const std::size_t end = isSix ? rest.find(']') : rest.find(':');
    if (isSix && end == std::string_view::npos) throw wrong("no address");
    address.host = isSix ? rest.substr(1, end - 1) : rest.substr(0, end);
    rest = end == std::string_view::npos ? "" : rest.substr(end + (isSix ? 1 : 0));
    address.port = rest.empty() ? (address.isSecret ? "443" : "80") : std::string(rest.substr(1));
    for (char c : text)
        if (c <= ' ' || c == '@' || c > '~') throw wrong("no address");
    if (address.host.empty() || (!rest.empty() && rest[0] != ':') || !engine::parseInt(address.port))
        throw wrong("no address");
    if (!address.isSecret && address.host != "127.0.0.1" && address.host != "::1" && address.host != "localhost")
        throw wrong("only what is on this machine can be reached without https://");
    return address;
}

}  // namespace online
