#include "tools/swarm/ThinLine.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <linux/if_tun.h>
#include <net/if.h>
#include <poll.h>
#include <sched.h>
#include <sys/ioctl.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <map>
#include <random>
#include <string>
#include <system_error>

#include "engine/base/Random.h"
#include "engine/base/Text.h"

namespace {

constexpr double kMostWaiting = 1;  // seconds; what comes then is dropped
// Where addresses and ports stand in a packet (IPv4 without options).
constexpr std::size_t kSource = 12, kTarget = 16, kHead = 20, kTargetPort = kHead + 2;
constexpr const char* kHere = "10.7.0.1";
constexpr int kPort = 7780;

double seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

void check(int result, const char* what) {
    if (result < 0) throw std::system_error(errno, std::generic_category(), what);
}

ifreq named(const char* name) {
    ifreq request{};
    std::strcpy(request.ifr_name, name);
    return request;
}

void raise(int socket, const char* name) {
    ifreq request = named(name);
    request.ifr_flags = IFF_UP | IFF_RUNNING;
    check(::ioctl(socket, SIOCSIFFLAGS, &request), name);
}

void setAddress(int socket, unsigned long what, const char* address) {
    ifreq request = named("thin");
    auto& place = reinterpret_cast<sockaddr_in&>(request.ifr_addr);
    place.sin_family = AF_INET;
    ::inet_pton(AF_INET, address, &place.sin_addr);
    check(::ioctl(socket, what, &request), address);
}

}  // namespace

ThinLine::ThinLine(Quality quality) : quality_(quality) {
    if (::unshare(CLONE_NEWNET) != 0) check(::unshare(CLONE_NEWUSER | CLONE_NEWNET), "no network of its own");
    tunnel_ = ::open("/dev/net/tun", O_RDWR | O_NONBLOCK | O_CLOEXEC);
    check(tunnel_, "/dev/net/tun");
    ifreq tunnel = named("thin");
    tunnel.ifr_flags = IFF_TUN | IFF_NO_PI;
    check(::ioctl(tunnel_, TUNSETIFF, &tunnel), "no tunnel");
    const int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    setAddress(socket, SIOCSIFADDR, kHere);
    setAddress(socket, SIOCSIFNETMASK, "255.255.0.0");
    for (const char* name : {"thin", "lo"}) raise(socket, name);
    ::close(socket);
    thread_ = std::thread([this] { carry(); });
}

ThinLine::~ThinLine() {
    isOver_ = true;
    thread_.join();
    ::close(tunnel_);
}

std::string ThinLine::placeFor(int device) { return engine::join("10.7.", 1 + device / 250, '.', 1 + device % 250); }

// What goes to another address comes back as if it were from there: both ends are this machine, and all checksums
// still hold.
void ThinLine::carry() {
    engine::Random chance(std::random_device{}());  // other packets each time
    std::multimap<double, std::string> onTheWay;
    std::map<std::pair<std::string, bool>, double> free;  // when each way of a device has sent all that waits
    char packet[65536];
    while (!isOver_) {
        const double wait = onTheWay.empty() ? 0.01 : std::clamp(onTheWay.begin()->first - seconds(), 0.0, 0.01);
        const timespec longest{0, static_cast<long>(wait * 1e9)};
        pollfd look{tunnel_, POLLIN, 0};
        ::ppoll(&look, 1, &longest, nullptr);
        const double now = seconds();
        for (ssize_t size; (size = ::read(tunnel_, packet, sizeof packet)) > 0;) {
            if (packet[0] != 0x45 || size < static_cast<ssize_t>(kHead + 4)) continue;
            const bool isUp = ntohs(*reinterpret_cast<const std::uint16_t*>(&packet[kTargetPort])) == kPort;
            double& next = free[{std::string(&packet[kTarget], 4), isUp}];
            std::swap_ranges(&packet[kSource], &packet[kTarget], &packet[kTarget]);
            next = std::max(next, now);
            if (next - now > kMostWaiting || chance.real(0, 1) < static_cast<float>(quality_.loss)) continue;
            if (quality_.rate > 0) next += static_cast<double>(size) / quality_.rate;
            onTheWay.emplace(next + quality_.delay, std::string(packet, static_cast<std::size_t>(size)));
        }
        for (; !onTheWay.empty() && onTheWay.begin()->first <= now; onTheWay.erase(onTheWay.begin()))
            if (::write(tunnel_, onTheWay.begin()->second.data(), onTheWay.begin()->second.size()) < 0) break;
    }
}
