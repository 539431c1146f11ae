#pragma once
// HAProxy as server/setup/haproxy.cfg has it, on a free port and before these services.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <string>
#include <vector>

#include "engine/base/Files.h"
#include "server/Certificate.h"

class Haproxy {
public:
    Haproxy(const std::vector<int>& services, const Certificate& certificate) {
        const int listener = ::socket(AF_INET, SOCK_STREAM, 0);  // it inherits this one
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof place;
        ::bind(listener, reinterpret_cast<sockaddr*>(&place), size);
        ::listen(listener, 64);  // who comes before it is ready waits
        ::getsockname(listener, reinterpret_cast<sockaddr*>(&place), &size);
        port_ = ntohs(place.sin_port);

        namespace files = engine::files;
        text_ = files::read("server/setup/haproxy.cfg").value_or("");
        put("    chroot /var/lib/haproxy\n    user haproxy\n    group haproxy\n", "");
        put(":::80 v4v6", "unix@" + (folder_.path() / "http").string());
        put(":::443 v4v6", "fd@" + std::to_string(listener));
        put("/etc/haproxy/certificates", (folder_.path() / "both.pem").string());
        for (std::size_t i = 0; i < services.size(); ++i)
            put("127.0.0.1:778" + std::to_string(i + 1), "127.0.0.1:" + std::to_string(services[i]));
        files::write(folder_.path() / "both.pem",
                     files::read(certificate.certificate).value() + files::read(certificate.key).value());
        const std::string config = (folder_.path() / "haproxy.cfg").string();
        files::write(config, text_);

        process_ = ::fork();
        if (process_ == 0) {
            ::prctl(PR_SET_PDEATHSIG, SIGKILL);
            ::dup2(::open("/dev/null", O_WRONLY), STDERR_FILENO);  // says at length which services are missing
            ::execl("/usr/sbin/haproxy", "haproxy", "-q", "-db", "-f", config.c_str(), nullptr);
            ::_exit(127);
        }
        ::close(listener);
    }
    ~Haproxy() {
        ::kill(process_, SIGKILL);
        ::waitpid(process_, nullptr, 0);
    }
    Haproxy(const Haproxy&) = delete;
    int port() const { return port_; }

private:
    void put(const std::string& from, const std::string& to) {
        const std::size_t at = text_.find(from);
        ASSERT_NE(at, text_.npos) << from;
        text_.replace(at, from.size(), to);
    }
    engine::files::TemporaryFolder folder_;
    std::string text_;
    int port_ = 0;
    pid_t process_ = 0;
};
