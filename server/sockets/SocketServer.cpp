/*
 * Runs the service on one thread around a single io_context. The constructor of House reads the
 * certificate and opens the port; run() then starts the accepting, the ticks and the waits for
 * signals, each of which sets itself up again from its own handler. Whatever comes from elsewhere
 * is posted to the io_context, so the state of House needs no locks. Ending takes two steps: end()
 * drains the rooms, and finish(), asked at every tick, stops the loop once nothing is left or the
 * time is over.
 */
#include "server/sockets/SocketServer.h"

#include <malloc.h>
#include <unistd.h>

#include <boost/asio/ip/v6_only.hpp>
#include <boost/asio/post.hpp>
#include <filesystem>
#include <fstream>
#include <thread>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "server/sockets/Connection.h"

namespace net = boost::asio;
using tcp = net::ip::tcp;
using boost::system::error_code;

namespace server {

namespace {

// Waking up costs more than a message does: those of a moment are handed on together.
constexpr std::chrono::microseconds kMoment{250};

long memory() {  // MB of this process
    // The kernel counts in pages here, and the second number is what is really in RAM. If the file
    // can't be read, both stay 0.
    std::ifstream file("/proc/self/statm");
    long all = 0, resident = 0;
    file >> all >> resident;
    return resident * ::sysconf(_SC_PAGESIZE) / 1'000'000;
}
std::string freeSpace(const engine::files::Path& disk) {
    std::error_code error;
    const auto space = std::filesystem::space(disk, error);
    // Without a disk the path is empty, space() fails, and the line simply leaves this out.
    return error ? "" : engine::join(", free disk ", space.available / 1'000'000'000, " GB");
}

Service::Options withNode(Service::Options options, const std::string& node) {
    options.node = node;
    return options;
}

}  // namespace

// Members are made in the order of their declaration: io first, because gate and service post to
// it, and service last, because it moves given.service away, from which node is copied before.
// They go in reverse, so io outlives both.
SocketServer::House::House(Options& given)
    : node(given.service.node),
      isHome(given.isHome),
      isBehindProxy(given.isBehindProxy),
      certificate(given.certificate),
      key(given.key),
      disk(given.disk),
      door(given.names, isBehindProxy),
      site(given.site.empty() ? Site() : Site(given.site)),
      gate([this](std::function<void()> call) { net::post(io, std::move(call)); }),
      service(withNode(std::move(given.service), node),
              [this](std::function<void()> call) { net::post(io, std::move(call)); }) {
    // Every connection would come from the proxy's address, and accept() would test that one for
    // being private.
    if (isHome && isBehindProxy)
        throw std::runtime_error("a proxy hides who is at home: --home can't stand behind one");
    // This has to come before listen(), which looks at tls to decide whether an address may be
    // reached from elsewhere.
    if (!certificate.empty()) readCertificate();
    listen(given.listen);
    if (!given.hearsSignals) return;
    ends.add(SIGTERM);
    ends.add(SIGINT);
    // Where SIGHUP isn't added, it keeps its usual effect and ends the process.
    if (tls || isBehindProxy) renewals.add(SIGHUP);  // at home the terminal has been closed
}

void SocketServer::House::listen(const std::string& place) {
    // The last colon counts, since an IPv6 address has its own: "[::1]:7780" gives the port 7780
    // and the host "::1".
    const std::size_t colon = place.rfind(':');
    const auto port = colon == std::string::npos ? std::nullopt : engine::parseInt(place.substr(colon + 1));
    if (!port || *port < 0 || *port > 65535) throw std::runtime_error("no address to listen on: " + place);
    std::string host = place.substr(0, colon);
    if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
    error_code error;
    auto address = net::ip::make_address(host, error);
    if (error) throw std::runtime_error("no address to listen on: " + place);
    if (!tls && !isBehindProxy && !isHome && !address.is_loopback())
        throw std::runtime_error(
            "whoever can be reached from elsewhere needs a certificate, or stands behind a proxy, or is at --home");

    const auto number = static_cast<unsigned short>(*port);
    acceptor.open(tcp::endpoint(address, number).protocol(), error);
    // Only for "::", which means every address, so that IPv4's "every address" can stand in. A
    // particular IPv6 address fails with its error.
    if (error && address.is_v6() && address.is_unspecified()) {
        address = net::ip::address_v4::any();  // a machine without IPv6
        acceptor.open(tcp::v4(), error);
    }
    // Lets a restarted service bind while old connections on the port are still fading out. The
    // steps with `error` go on only while it is clear, so the first failure is the one reported.
    if (!error) acceptor.set_option(net::socket_base::reuse_address(true));
    // One socket then takes IPv4 clients as well.
    if (!error && address.is_v6()) acceptor.set_option(net::ip::v6_only(false));
    if (!error) acceptor.bind({address, number}, error);
    if (error) throw std::runtime_error("can't listen on " + place + ": " + error.message());
    acceptor.listen();
    if (isHome && !tls && !address.is_loopback())
        engine::log::info(
            "Everybody in this network can join, and others in it could listen. For anything else there is "
            "--certificate.");
}

void SocketServer::House::accept() {
    acceptor.async_accept(io, [this](error_code error, online::Socket socket) {
        if (error == net::error::operation_aborted) return;
        if (error) {
            // Too many connections: some will end.
            engine::log::error("accept: ", error.message());
            // Accepting again at once would most likely fail again and keep the thread busy. The
            // handler holds the timer, which would otherwise be gone, and its wait cancelled, at
            // the end of this block.
            auto pause = std::make_shared<net::steady_timer>(io, std::chrono::milliseconds(100));
            return pause->async_wait([this, pause](error_code) { accept(); });
        }
        // With `error` given, a client that has already left yields an empty endpoint and not an
        // exception, which would leave the handler before accept() is called again.
        const auto from = socket.remote_endpoint(error).address();
        const std::string client = Connection::clientOf(from.to_string());
        // A proxy brings everybody's from a single address.
        Gate::Pass pass = isBehindProxy ? nullptr : gate.enter(client, service.limits());
        if ((isHome && !online::isPrivate(from.to_string())) || (!pass && !isBehindProxy))
            ++refused;  // and the socket closes
        else
            std::make_shared<Connection>(online::Stream(std::move(socket), tls, std::move(pass)), *this, client)
                ->begin();
        accept();
    });
}

void SocketServer::House::tick() {
    service.tick();
    finish();
    if (std::chrono::steady_clock::now() - lineAt >= std::chrono::minutes(1)) {
        writeLine();
        ::malloc_trim(0);  // what a busy moment took
    }
    ticks.expires_after(std::chrono::milliseconds(250));
    ticks.async_wait([this](error_code error) {
        if (error) return;
        // A message that comes now waits as long.
        longestWait = std::max(longestWait, std::chrono::steady_clock::now() - ticks.expiry());
        tick();
    });
}

void SocketServer::House::writeLine() {
    lineAt = std::chrono::steady_clock::now();
    const Rooms& rooms = service.rooms();
    // calls and refusedPlayers hold the totals as of the last line: with 1000 then and 1450 now,
    // it writes 450 and keeps 1450. The others start again from nothing. ceil() shows even a short
    // wait as 1 ms.
    engine::log::info("players ", rooms.players(), ", rooms ", rooms.rooms(), ", messages ",
                      rooms.calls() - std::exchange(calls, rooms.calls()), " waiting up to ",
                      std::chrono::ceil<std::chrono::milliseconds>(std::exchange(longestWait, {})).count(),
                      " ms, waiting requests ", service.waiting(), ", refused requests ", std::exchange(refused, 0),
                      ", failed requests ", std::exchange(failed, 0), ", refused players ",
                      rooms.refusals() - std::exchange(refusedPlayers, rooms.refusals()), ", memory ", memory(), " MB",
                      freeSpace(disk));
}

// tls changes only after the new one has been made; if that throws, the old one is still in place,
// on which renewCertificate() relies.
void SocketServer::House::readCertificate() { tls = online::tlsOfService(certificate.string(), key.string()); }

// Connections go on with the one that they began with.
void SocketServer::House::renewCertificate() {
    renewals.async_wait([this](error_code error, int) {
        if (error) return;
        try {
            if (certificate.empty()) return renewCertificate();  // that is the proxy's
            readCertificate();
            engine::log::info("The certificate has been read again");
        } catch (const std::exception& e) {
            engine::log::error(e.what(), "; the old one stays");
        }
        renewCertificate();
    });
}

void SocketServer::House::end() {
    // The second call, by signal or by SocketServer::end(), stops at once. A wait serves one
    // signal only, so the first call sets up another below.
    if (std::exchange(isEnding, true)) return io.stop();
    endingSince = steadyTime();
    engine::log::info("Ending: ", service.rooms().rooms(), " rooms are left");
    service.rooms().drain();
    ends.async_wait([this](error_code error, int) {
        if (!error) end();
    });
}

void SocketServer::House::finish() {
    if (!isEnding) return;
    // An unanswered request holds up the end as a room does, so its answer can still go out.
    const bool isEmpty = asked == 0 && service.rooms().rooms() == 0;
    // Two who only talk would hold up everybody. Who is in a battle then hears from the next process that the other one
    // has left, so nobody loses it.
    if (isEmpty || steadyTime() - endingSince > service.limits().last_battles) io.stop();
}

SocketServer::SocketServer(Options options) : house_(std::make_unique<House>(options)) {
    ::mallopt(M_MMAP_THRESHOLD, 64 * 1024);  // files and long queues go back to the system as soon as they are gone
}
SocketServer::~SocketServer() = default;

// Asked of the socket and not of the options, because with port 0 the system has chosen one.
int SocketServer::port() const { return house_->acceptor.local_endpoint().port(); }

void SocketServer::run() {
    house_->accept();
    house_->tick();
    house_->renewCertificate();
    house_->ends.async_wait([this](error_code error, int) {
        if (!error) house_->end();
    });
    while (!house_->io.stopped()) {
        // The try stands inside the loop: an exception from a handler ends that handler alone, and
        // the io_context can go on with the next.
        try {
            // run_one() sleeps until something happens, and poll() takes what else is ready
            // without waiting. The pause after it lets further messages gather for the next round.
            house_->io.run_one();
            house_->io.poll();
            std::this_thread::sleep_for(kMoment);
        } catch (const std::exception& e) {
            engine::log::failure("service", e.what());  // one connection less
        }
    }
}

void SocketServer::end() {
    // Posted, so that House is touched by the thread in run() alone.
    net::post(house_->io, [this] { house_->end(); });
}

}  // namespace server
