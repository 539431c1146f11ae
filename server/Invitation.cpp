#include "server/Invitation.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <qrencode.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <memory>
#include <numeric>
#include <string_view>

#include "engine/base/Text.h"
#include "online/wire/Address.h"

namespace server {

namespace {

std::string textOf(const in_addr& address) {
    char text[INET_ADDRSTRLEN] = "";
    ::inet_ntop(AF_INET, &address, text, sizeof text);
    return text;
}

// Of the way that leads to everywhere else; nothing is sent there. Empty: there is no such way.
std::string mainAddress() {
    const int probe = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(9);
    ::inet_pton(AF_INET, "192.0.2.1", &place.sin_addr);
    socklen_t size = sizeof place;
    auto* address = reinterpret_cast<sockaddr*>(&place);
    const bool isKnown = ::connect(probe, address, size) == 0 && ::getsockname(probe, address, &size) == 0;
    ::close(probe);
    return isKnown ? textOf(place.sin_addr) : "";
}

// By which others reach this machine, the likeliest first.
std::vector<std::string> ownAddresses(bool isHome) {
    std::vector<std::string> found;
    ifaddrs* first = nullptr;
    if (::getifaddrs(&first) != 0) return found;
    for (const ifaddrs* i = first; i; i = i->ifa_next) {
        if (!i->ifa_addr || i->ifa_addr->sa_family != AF_INET || !(i->ifa_flags & IFF_RUNNING)) continue;
        const std::string text = textOf(reinterpret_cast<const sockaddr_in*>(i->ifa_addr)->sin_addr);
        if (!text.starts_with("127.") && (!isHome || online::isPrivate(text))) found.push_back(text);
    }
    ::freeifaddrs(first);
    std::ranges::stable_partition(found, [main = mainAddress()](const std::string& text) { return text == main; });
    return found;
}

// What all who are invited here have in common, easily said and typed. A machine keeps its own, since phones keep
// links.
std::string_view ownWord() {
    constexpr std::string_view kWords[] = {
        "acorn",  "badger",  "beaver", "candle",  "cherry",  "clover", "dragon", "falcon", "ginger", "hazel", "honey",
        "kettle", "lantern", "maple",  "marble",  "otter",   "pepper", "pirate", "puffin", "rabbit", "raven", "river",
        "saddle", "salmon",  "silver", "sparrow", "thunder", "tiger",  "walnut", "willow", "winter", "wizard"};
    char name[256] = "";
    ::gethostname(name, sizeof name - 1);
    return kWords[std::accumulate(
                      name, name + std::strlen(name), 0u,
                      [](unsigned sum, char letter) { return sum * 31 + static_cast<unsigned char>(letter); }) %
                  std::size(kWords)];
}

// Black on white whatever the terminal's colours are, two rows of the code in a line.
void printCode(const std::string& text) {
    constexpr int kMargin = 4;  // what the scanner wants to see around it
    const std::unique_ptr<QRcode, decltype(&::QRcode_free)> code(
        ::QRcode_encodeString(text.c_str(), 0, QR_ECLEVEL_L, QR_MODE_8, 1), &::QRcode_free);
    if (!code) return;
    auto isDark = [&](int x, int y) {
        const bool isInside = x >= 0 && y >= 0 && x < code->width && y < code->width;
        return isInside && (code->data[y * code->width + x] & 1);
    };
    for (int y = -kMargin; y < code->width + kMargin; y += 2) {
        std::string line = "  \033[38;5;16;48;5;231m";
        for (int x = -kMargin; x < code->width + kMargin; ++x)
            line += isDark(x, y) ? (isDark(x, y + 1) ? "█" : "▀") : (isDark(x, y + 1) ? "▄" : " ");
        std::printf("%s\033[0m\n", line.c_str());
    }
}

}  // namespace

void Invitation::print() const {
    const std::string host = listen.substr(0, listen.rfind(':'));
    const bool isEverywhere = host == "0.0.0.0" || host == "[::]",
               isOnlyHere = host.starts_with("127.") || host == "[::1]";
    auto linkTo = [&](const std::string& place) {
        const bool isUsual = port == (isSecret ? 443 : 80);
        return engine::join(isSecret ? "https://" : "http://", place, isUsual ? "" : engine::join(':', port));
    };
    // A certificate is for a name.
    const std::string here = linkTo(isSecret && !names.empty() ? names[0] : isEverywhere ? "127.0.0.1" : host);
    std::vector<std::string> others = isSecret ? names : std::vector<std::string>();
    if (others.empty() && isEverywhere) others = ownAddresses(isHome);
    if (others.empty() && !isEverywhere && !isOnlyHere) others = {host};
    if (!isSecret) others.insert(others.end(), names.begin(), names.end());
    std::ranges::transform(others, others.begin(), linkTo);

    const std::string word(ownWord()), with = "/?with=" + word;
    if (hasPage) std::printf("\nPlay on this machine:  %s%s\n", here.c_str(), with.c_str());
    if (hasPage && !others.empty()) {
        std::printf("Play on a phone:       %s%s  or scan this:\n\n", others[0].c_str(), with.c_str());
        printCode(others[0] + with);
        std::printf("\n");
        for (std::size_t i = 1; i < others.size(); ++i)
            std::printf("If that doesn't open:  %s%s\n", others[i].c_str(), with.c_str());
    }
    if (hasPage)
        std::printf("Two who both open %s/?meet=%s fight each other at once.\n",
                    (others.empty() ? here : others[0]).c_str(), word.c_str());
    std::printf("The desktop game joins them with ./play --service %s --data build/player1 --meet %s\n\n", here.c_str(),
                word.c_str());
    std::fflush(stdout);
}

}  // namespace server
