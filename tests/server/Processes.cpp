#include "server/Processes.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <deque>

namespace {

sockaddr_in placeOf(int port) {
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    place.sin_port = htons(static_cast<std::uint16_t>(port));
    return place;
}

}  // namespace

ServerProcess::ServerProcess(std::vector<std::string> arguments) {
    arguments.insert(arguments.begin(), {BRAKMOOR_SERVER, "--listen", "127.0.0.1:0"});
    std::vector<char*> argv;
    for (std::string& argument : arguments) argv.push_back(argument.data());
    argv.push_back(nullptr);
    int log[2];
    if (::pipe2(log, O_CLOEXEC) != 0) return;
    process_ = ::fork();
    if (process_ == 0) {
        ::prctl(PR_SET_PDEATHSIG, SIGKILL);
        ::dup2(log[1], STDERR_FILENO);
        ::execv(argv[0], argv.data());
        ::_exit(127);
    }
    ::close(log[1]);
    std::string text;
    char part[256];
    const std::string said = "listens on port ";
    for (ssize_t size; (size = ::read(log[0], part, sizeof part)) > 0;) {
        text.append(part, static_cast<std::size_t>(size));
        const std::size_t at = text.find(said);
        if (at == std::string::npos || text.find('\n', at) == std::string::npos) continue;
        port_ = std::atoi(text.c_str() + at + said.size());
        break;
    }
    if (port_ == 0) std::fputs(text.c_str(), stderr);
    ::close(log[0]);
}

void ServerProcess::kill() {
    if (process_ <= 0) return;
    ::kill(process_, SIGKILL);
    ::waitpid(process_, nullptr, 0);
    process_ = 0;
}

Proxy::Proxy(std::vector<Server> servers, int delay) : servers_(std::move(servers)), delay_(delay) {
    listener_ = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in place = placeOf(0);
    socklen_t size = sizeof place;
    ::bind(listener_, reinterpret_cast<sockaddr*>(&place), size);
    ::listen(listener_, 16);
    ::getsockname(listener_, reinterpret_cast<sockaddr*>(&place), &size);
    port_ = ntohs(place.sin_port);
    threads_.emplace_back([this] { accept(); });
}

Proxy::~Proxy() {
    isOver_ = true;
    threads_.front().join();  // no further one begins
    threads_.pop_front();
    for (std::thread& thread : threads_) thread.join();
    ::close(listener_);
}

void Proxy::cut() { ++cuts_; }

void Proxy::accept() {
    while (!isOver_) {
        pollfd look{listener_, POLLIN, 0};
        if (::poll(&look, 1, 10) <= 0) continue;
        const int client = ::accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
        if (client >= 0) threads_.emplace_back([this, client] { carry(client); });
    }
}

int Proxy::connectTo(const std::string& firstLine) {
    const std::size_t turn = turn_++;
    for (std::size_t i = 0; i < servers_.size(); ++i) {
        const Server& server = servers_[(turn + i) % servers_.size()];
        const bool isNamed = std::ranges::any_of(
            servers_, [&](const Server& s) { return firstLine.find(" /" + s.name + "/") != std::string::npos; });
        if (isNamed && firstLine.find(" /" + server.name + "/") == std::string::npos) continue;
        const int connection = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        const sockaddr_in place = placeOf(server.port);
        if (::connect(connection, reinterpret_cast<const sockaddr*>(&place), sizeof place) == 0) return connection;
        ::close(connection);
    }
    return -1;
}

void Proxy::carry(int client) {
    using Clock = std::chrono::steady_clock;
    struct Part {
        Clock::time_point due;
        int to;
        std::string bytes;
    };
    std::deque<Part> onTheWay;
    const int cuts = cuts_;
    int server = -1;
    char part[65536];
    for (bool isOpen = true; isOpen && !isOver_ && cuts == cuts_;) {
        pollfd looks[] = {{client, POLLIN, 0}, {server, POLLIN, 0}};
        ::poll(looks, server < 0 ? 1 : 2, onTheWay.empty() ? 10 : 1);
        for (const pollfd& look : looks) {
            if (!(look.revents & (POLLIN | POLLHUP | POLLERR))) continue;
            const ssize_t size = ::recv(look.fd, part, sizeof part, 0);
            if (size <= 0) isOpen = false;
            if (size <= 0) break;
            const std::string bytes(part, static_cast<std::size_t>(size));
            if (server < 0) {
                server = connectTo(bytes.substr(0, bytes.find('\r')));
                const int on = 1;
                ::setsockopt(server, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
                ::setsockopt(client, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
                isOpen = server >= 0;
            }
            onTheWay.push_back(
                {Clock::now() + std::chrono::milliseconds(delay_), look.fd == client ? server : client, bytes});
        }
        for (; !isStalled && !onTheWay.empty() && onTheWay.front().due <= Clock::now(); onTheWay.pop_front())
            if (::send(onTheWay.front().to, onTheWay.front().bytes.data(), onTheWay.front().bytes.size(),
                       MSG_NOSIGNAL) < 0)
                isOpen = false;
    }
    ::close(client);
    if (server >= 0) ::close(server);
}
