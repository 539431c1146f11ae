#include "online/wire/SendAtOnce.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

namespace online {

namespace {
constexpr int kShortestWait = 45;  // TCP_RTO_MIN_US, which the headers don't name yet and older systems don't know
}  // namespace

void sendAtOnce(int socket) {
    const int on = 1, wait = 40'000;  // microseconds beyond a packet's way and back, in place of 200,000
    ::setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    ::setsockopt(socket, IPPROTO_TCP, TCP_THIN_LINEAR_TIMEOUTS, &on, sizeof on);
    ::setsockopt(socket, IPPROTO_TCP, kShortestWait, &wait, sizeof wait);
}

}  // namespace online
