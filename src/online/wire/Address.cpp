#include "online/wire/Address.h"

#include <arpa/inet.h>

#include <algorithm>
#include <array>
#include <stdexcept>

#include "engine/base/Text.h"

namespace online {

bool isPrivate(const std::string& host) {
    std::array<unsigned char, 16> six{};
    const std::string address = host.substr(0, host.find('%'));  // fe80::1%eth0
    if (::inet_pton(AF_INET6, address.c_str(), six.data()) != 1) {
        six[10] = six[11] = 0xFF;  // as IPv6 writes those of IPv4
        if (::inet_pton(AF_INET, address.c_str(), &six[12]) != 1) return false;
    }
    constexpr std::array<unsigned char, 12> kFour = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xFF, 0xFF};
    if (std::equal(kFour.begin(), kFour.end(), six.begin()))
        return six[12] == 127 || six[12] == 10 || (six[12] == 172 && (six[13] & 0xF0) == 16) ||
               (six[12] == 192 && six[13] == 168);
    const bool isOwn = std::all_of(six.begin(), six.end() - 1, [](int byte) { return byte == 0; }) && six[15] == 1;
    return isOwn || (six[0] & 0xFE) == 0xFC || (six[0] == 0xFE && (six[1] & 0xC0) == 0x80);  // fc00::/7, fe80::/10
}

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
    if (!address.isSecret && address.host != "localhost" && !isPrivate(address.host))
        throw wrong("only what is in the own network can be reached without https://, by its number");
    return address;
}

}  // namespace online
