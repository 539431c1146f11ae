// brakmoor-server: the online service for many players.
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <csignal>
#include <cstddef>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <vector>

#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/wire/Address.h"
#include "server/Invitation.h"
#include "server/core/FolderLock.h"
#include "server/core/SqliteDatabase.h"
#include "server/core/Upkeep.h"
#include "server/postgres/PostgresDatabase.h"
#include "server/sockets/OpenIdProvider.h"
#include "server/sockets/SocketServer.h"

namespace {

// The day in local time. "%F" takes ten characters for a year of four digits, so 16 have room for
// it and the final zero. std::localtime() may share its result between threads; here it is called
// from keepUp(), outside the jobs.
std::string dayOf(std::int64_t time) {
    const std::time_t seconds = time;
    char text[16];
    std::strftime(text, sizeof text, "%F", std::localtime(&seconds));
    return text;
}

// What the command line can say. The values given here stay where an option is missing.
struct Options {
    std::string data = "brakmoor-data", postgres, node, listen, certificate, key, page, region = "us";
    std::vector<std::string> settings, called, exchanged, removed, providers, names;
    bool isHome = false, isBehindProxy = false, isInviting = false;

    // Ties each option to its field, so reading the line fills this object, which therefore has to
    // outlive the result.
    engine::CommandLine line() {
        return {
            "brakmoor-server: the online service of Brakmoor",
            {{"--data", "DIR", "keeps everything in that folder (brakmoor-data)", data},
             {"--postgres", "CONNECTION",
              "keeps it in PostgreSQL instead: \"host=db1,db2 dbname=brakmoor target_session_attrs=read-write\"",
              postgres},
             {"--node", "NAME", "of this process, where several share a PostgreSQL; it also answers below /NAME/",
              node},
             {"--listen", "ADDRESS", "127.0.0.1:7780 without it; all of the network: [::]:443", listen},
             {"--home", "", "for everybody in the same private network, without TLS; listens on [::]:7780", isHome},
             {"--certificate", "FILE", "PEM file for TLS; SIGHUP reads it and its key again", certificate},
             {"--key", "FILE", "its key", key},
             {"--behind-proxy", "", "a proxy does TLS and names the client in X-Forwarded-For", isBehindProxy},
             {"--name", "HOST",
              "by which browsers reach it, when that is neither an address nor named by the certificate;\n"
              "may be given several times",
              names},
             {"--provider", "games=https://id.example.org,CLIENT_ID,SECRET_FILE",
              "who vouches for the players' identities of that kind, \"games\" or \"social\", by OpenID\n"
              "Connect; without one a key file of the device does",
              providers},
             {"--page", "DIR", "offers the game's page from there, to play in a browser", page},
             {"--invite", "", "prints where people can play, with a code for phones to scan", isInviting},
             {"--region", "CODE", "where this is (us)", region},
             {"--set", "NAME=VALUE",
              "changes a remote value for all devices, and ends; seen within 10 s, also by running\n"
              "services. limit_NAME changes a limit, such as limit_guests, and shut_out_ID=WHY shuts\nthat player out. "
              "Nothing after \"=\" removes the setting",
              settings},
             {"--who", "NAME", "prints the ids of the players of that name, and ends", called},
             {"--exchange", "ID", "brings back the kingdom that this player has put aside for another, and ends",
              exchanged},
             {"--remove", "ID", "deletes that player and all that is kept of him, and ends", removed}}};
    }
    // One of these four is enough to make the process do its upkeep and end instead of serving.
    bool isUpkeep() const { return !settings.empty() || !called.empty() || !exchanged.empty() || !removed.empty(); }
};

// Goes through settings, searches, exchanges and removals in this order, however they stood on the
// command line. The first failure throws and skips the rest, but what was done in earlier jobs
// stays.
void keepUp(const Options& options, server::Store& store) {
    // The Store logs the reason and returns only false, so the exception adds what was being done.
    auto run = [&](const std::string& what, const server::Store::Job& job) {
        if (!store.runNow(job)) throw std::runtime_error("not done: " + what);
    };
    namespace upkeep = server::upkeep;
    // All settings share one job: if the second of three is refused, the first is taken back too.
    run("--set", [&](server::Database& database) {
        for (const std::string& setting : options.settings) upkeep::set(database, setting);
    });
    for (const std::string& name : options.called) {
        std::vector<upkeep::Person> people;
        // Assigns the list rather than adding to it, as a job may run twice when the connection
        // breaks.
        run(name, [&](server::Database& database) { people = upkeep::called(database, name); });
        for (const upkeep::Person& person : people)
            std::printf("%s  here since %s, last seen %s\n", person.uid.c_str(), dayOf(person.made).c_str(),
                        dayOf(person.seen).c_str());
        if (people.empty()) std::printf("Nobody has the name %s\n", name.c_str());
    }
    for (const std::string& uid : options.exchanged) {
        bool isThere = false;
        run(uid, [&](server::Database& database) { isThere = upkeep::exchange(database, uid); });
        // To the Store this job went well, since it changed nothing and threw nothing. That there
        // was nothing to exchange is told apart only by isThere.
        if (!isThere) throw std::runtime_error("no whole kingdom is put aside for " + uid);
    }
    for (const std::string& uid : options.removed) {
        bool isThere = false;
        run(uid, [&](server::Database& database) { isThere = upkeep::remove(database, uid); });
        if (!isThere) throw std::runtime_error("there is no player " + uid);
    }
}

// "games=ISSUER,CLIENT_ID,SECRET_FILE"
void add(server::IdentityProviders& providers, const std::string& text) {
    // Without "=" substr() takes the whole text as the kind, and an empty text is split, so the
    // check for three parts refuses it.
    const std::size_t equals = text.find('=');
    const std::string kind = text.substr(0, equals);
    const auto parts = engine::split(equals == std::string::npos ? "" : text.substr(equals + 1), ',');
    if ((kind != "games" && kind != "social") || parts.size() != 3)
        throw std::runtime_error("--provider wants games= or social=ISSUER,CLIENT_ID,SECRET_FILE");
    online::Address::of(parts[0]);
    const auto secret = engine::files::read(parts[2]);
    if (!secret) throw std::runtime_error("can't read " + parts[2]);
    // Trims the secret, because a text file tends to end with a line break that is no part of it.
    // A second provider of the same kind replaces the first.
    providers[kind] = std::make_shared<server::OpenIdProvider>(parts[0], parts[1], std::string(engine::trim(*secret)));
}

// A shell allows 1,024 open files, and a single address may hold more connections.
void allowAllFiles() {
    rlimit files{};
    ::getrlimit(RLIMIT_NOFILE, &files);
    // A process may raise its soft limit up to the hard one without special rights. If that is
    // refused, the start goes on with the old limit.
    files.rlim_cur = files.rlim_max;
    ::setrlimit(RLIMIT_NOFILE, &files);
}

// systemd, if it has started this, waits for it: only now is `systemctl restart` done.
void tellThatItListens() {
    const char* const given = std::getenv("NOTIFY_SOCKET");
    if (!given) return;
    // Copied first, since the pointer from getenv() need not survive unsetenv(). The variable is
    // taken away so that no child process inherits it.
    const std::string name = given;
    ::unsetenv("NOTIFY_SOCKET");
    sockaddr_un place{.sun_family = AF_UNIX, .sun_path = {}};
    name.copy(place.sun_path, sizeof place.sun_path);
    if (name.starts_with('@')) place.sun_path[0] = 0;  // has no file
    // An abstract address may contain zeros, so its length alone says where it ends. For "@note"
    // that is the offset of sun_path plus 5, with the "@" turned into the leading zero.
    const auto size = static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + name.size());
    const int line = ::socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    constexpr std::string_view kReady = "READY=1";
    // A failure is only logged, as the service can work without this message.
    if (::sendto(line, kReady.data(), kReady.size(), 0, reinterpret_cast<const sockaddr*>(&place), size) < 0)
        engine::log::error("systemd can't be told that the service listens: ", name);
    ::close(line);
}

// Chooses the database, then either does the upkeep and returns, or claims the folder, fills the
// options and serves until server.run() returns.
void run(const Options& options) {
    const engine::files::Path data = options.data;
    const std::string& postgres = options.postgres;
    server::SocketServer::Options made;
    if (postgres.empty()) {
        // The path is copied into the function, which threads of the Store may call again later to
        // open a connection.
        made.service.open = [data] { return std::make_unique<server::SqliteDatabase>(data / "service.db"); };
    } else {
        made.service.open = [postgres] { return std::make_unique<server::PostgresDatabase>(postgres); };
        // PostgreSQL lets several connections write at once, while a SQLite file has one writer at
        // a time.
        made.service.databaseThreads = 4;
    }
    if (options.isUpkeep()) {
        // SQLite creates a file that is missing, so a mistyped folder could otherwise end in a
        // new, empty database instead of a message.
        if (postgres.empty() && !engine::files::exists(data / "service.db"))
            throw std::runtime_error("no service keeps its data in " + data.string());
        // Upkeep takes no FolderLock and so can work beside a running service; SQLite's own locks
        // make the two take turns.
        server::Store store(made.service.open, 1);
        keepUp(options, store);
        return;
    }
    // Declared before the server, so that the folder is let go only after the server is gone. With
    // PostgreSQL it stays null.
    std::unique_ptr<server::FolderLock> lock;
    if (postgres.empty()) {
        lock = std::make_unique<server::FolderLock>(data);
        if (!lock->isHeld())
            throw std::runtime_error("the folder " + data.string() + " can't be used, or another service uses it");
    }
    made.service.node = options.node;
    for (const std::string& provider : options.providers) add(made.service.providers, provider);
    made.service.region = options.region;
    made.isHome = options.isHome;
    made.listen = options.listen;
    if (made.listen.empty()) made.listen = made.isHome ? "[::]:7780" : "127.0.0.1:7780";
    made.certificate = options.certificate;
    made.key = options.key;
    made.site = options.page;
    // With PostgreSQL the folder may be missing, and then no disk is named.
    if (engine::files::exists(data)) made.disk = data;
    made.isBehindProxy = options.isBehindProxy;
    made.names = options.names;
    made.hearsSignals = true;
    // Copied now, because `made` is moved into the server and the invitation still needs the
    // address.
    const std::string listen = made.listen;
    server::SocketServer server(std::move(made));
    engine::log::info("The service listens on port ", server.port());
    // Comes after the server is made, so an exception before this point ends the process without
    // having reported it as ready.
    tellThatItListens();
    // Behind a proxy people come to its port 443 with TLS, so the invitation says so, although
    // this process listens on another port and has no certificate.
    if (options.isInviting)
        server::Invitation{.listen = listen,
                           .port = options.isBehindProxy ? 443 : server.port(),
                           .isSecret = !options.certificate.empty() || options.isBehindProxy,
                           .isHome = options.isHome,
                           .hasPage = !options.page.empty(),
                           .names = options.names}
            .print();
    server.run();
}

}  // namespace

int main(int argc, char** argv) {
    Options options;
    engine::CommandLine line = options.line();
    // When read() returns false nothing is started, and status() becomes the exit code.
    if (!line.read(argc, argv)) return line.status();
    // Writing to a pipe that nobody reads then gives an error instead of ending the process.
    std::signal(SIGPIPE, SIG_IGN);  // whoever reads the log may go first
    allowAllFiles();
    try {
        run(options);
        return 0;
    } catch (const std::exception& e) {
        // By now run() has been unwound, so the server and the folder's lock are gone. The exit
        // code 1 tells a shell or systemd that it failed.
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
}
