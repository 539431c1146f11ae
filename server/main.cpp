// brakmoor-server: the online service for many players.
#include <csignal>
#include <cstdio>
#include <map>
#include <vector>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/wire/Address.h"
#include "server/Invitation.h"
#include "server/core/FolderLock.h"
#include "server/core/SqliteDatabase.h"
#include "server/postgres/PostgresDatabase.h"
#include "server/sockets/OpenIdProvider.h"
#include "server/sockets/SocketServer.h"

namespace {

constexpr const char* kHelp = R"(brakmoor-server: the online service of Brakmoor

  --data DIR             keeps everything in that folder (default: brakmoor-data)
  --postgres CONNECTION  keeps it in PostgreSQL instead: "host=db1,db2 dbname=brakmoor target_session_attrs=read-write"
  --node NAME            of this process, where several share a PostgreSQL; it also answers below /NAME/
  --listen ADDRESS       default 127.0.0.1:7780; all of the network: [::]:443
  --home                 for everybody in the same private network, without TLS; listens on [::]:7780
  --certificate FILE --key FILE
                         PEM files for TLS; SIGHUP reads them again
  --behind-proxy         a proxy does TLS and names the client in X-Forwarded-For
  --name HOST            by which browsers reach it, when that is neither an address nor named by the certificate;
                         may be given several times
  --provider games=https://id.example.org,CLIENT_ID,SECRET_FILE
                         who vouches for the players' identities of that kind, "games" or "social", by OpenID Connect;
                         without one a key file of the device does
  --page DIR             offers the game's page from there, to play in a browser
  --invite               prints where people can play, with a code for phones to scan
  --region CODE          where this is (default: us)
  --set NAME=VALUE       changes a remote value for all devices, and ends; seen within 10 s, also by running services.
                         limit_NAME changes a limit, such as limit_guests; nothing after "=" removes the setting
)";

struct Options {
    std::map<std::string, std::string> texts = {
        {"--data", "brakmoor-data"}, {"--postgres", ""}, {"--node", ""}, {"--listen", ""},
        {"--certificate", ""},       {"--key", ""},      {"--page", ""}, {"--region", "us"}};
    std::map<std::string, std::vector<std::string>> lists = {{"--set", {}}, {"--provider", {}}, {"--name", {}}};
    std::map<std::string, bool> switches = {
        {"--help", false}, {"--behind-proxy", false}, {"--home", false}, {"--invite", false}};

    bool read(int argc, char** argv) {
        for (int i = 1; i < argc; ++i) {
            const std::string name = argv[i];
            if (switches.contains(name)) {
                switches[name] = true;
            } else if (i + 1 < argc && lists.contains(name)) {
                lists[name].push_back(argv[++i]);
            } else if (i + 1 < argc && texts.contains(name)) {
                texts[name] = argv[++i];
            } else {
                return false;
            }
        }
        return true;
    }
};

void change(server::Database& database, const std::string& setting) {
    const std::size_t equals = setting.find('=');
    if (equals == std::string::npos || equals == 0) throw std::runtime_error("--set wants NAME=VALUE");
    const std::string name = setting.substr(0, equals), value = setting.substr(equals + 1);
    if (value.empty())
        database.run("DELETE FROM setting WHERE name = $1", {name});
    else
        database.run(
            "INSERT INTO setting (name, value) VALUES ($1, $2) "
            "ON CONFLICT (name) DO UPDATE SET value = excluded.value",
            {name, value});
}

// "games=ISSUER,CLIENT_ID,SECRET_FILE"
void add(server::IdentityProviders& providers, const std::string& text) {
    const std::size_t equals = text.find('=');
    const std::string kind = text.substr(0, equals);
    const auto parts = engine::split(equals == std::string::npos ? "" : text.substr(equals + 1), ',');
    if ((kind != "games" && kind != "social") || parts.size() != 3)
        throw std::runtime_error("--provider wants games= or social=ISSUER,CLIENT_ID,SECRET_FILE");
    online::Address::of(parts[0]);
    const auto secret = engine::files::read(parts[2]);
    if (!secret) throw std::runtime_error("can't read " + parts[2]);
    providers[kind] = std::make_shared<server::OpenIdProvider>(parts[0], parts[1], std::string(engine::trim(*secret)));
}

void run(Options& options) {
    const engine::files::Path data = options.texts["--data"];
    const std::string postgres = options.texts["--postgres"];
    server::SocketServer::Options made;
    if (postgres.empty()) {
        made.service.open = [data] { return std::make_unique<server::SqliteDatabase>(data / "service.db"); };
    } else {
        made.service.open = [postgres] { return std::make_unique<server::PostgresDatabase>(postgres); };
        made.service.databaseThreads = 4;
    }
    if (!options.lists["--set"].empty()) {
        if (postgres.empty() && !engine::files::exists(data / "service.db"))
            throw std::runtime_error("no service keeps its data in " + data.string());
        server::Store store(made.service.open, 1);
        for (const std::string& setting : options.lists["--set"])
            if (!store.runNow([&](server::Database& database) { change(database, setting); }))
                throw std::runtime_error("not changed: " + setting);
        return;
    }
    std::unique_ptr<server::FolderLock> lock;
    if (postgres.empty()) {
        lock = std::make_unique<server::FolderLock>(data);
        if (!lock->isHeld())
            throw std::runtime_error("the folder " + data.string() + " can't be used, or another service uses it");
    }
    made.service.node = options.texts["--node"];
    for (const std::string& provider : options.lists["--provider"]) add(made.service.providers, provider);
    made.service.region = options.texts["--region"];
    made.isHome = options.switches["--home"];
    made.listen = options.texts["--listen"];
    if (made.listen.empty()) made.listen = made.isHome ? "[::]:7780" : "127.0.0.1:7780";
    made.certificate = options.texts["--certificate"];
    made.key = options.texts["--key"];
    made.site = options.texts["--page"];
    made.isBehindProxy = options.switches["--behind-proxy"];
    made.names = options.lists["--name"];
    made.hearsSignals = true;
    server::Invitation invitation{.listen = made.listen,
                                  .isSecret = !made.certificate.empty() || made.isBehindProxy,
                                  .isHome = made.isHome,
                                  .hasPage = !made.site.empty(),
                                  .names = made.names};
    server::SocketServer server(std::move(made));
    invitation.port = server.port();
    engine::log::info("The service listens on port ", server.port());
    if (invitation.isHome && !invitation.isSecret)
        engine::log::info(
            "Everybody in this network can join, and others in it could listen. For anything else there is "
            "--certificate.");
    if (options.switches["--invite"]) invitation.print();
    server.run();
}

}  // namespace

int main(int argc, char** argv) {
    Options options;
    if (!options.read(argc, argv) || options.switches["--help"]) {
        std::fputs(kHelp, options.switches["--help"] ? stdout : stderr);
        return options.switches["--help"] ? 0 : 2;
    }
    std::signal(SIGPIPE, SIG_IGN);  // whoever reads the log may go first
    try {
        run(options);
        return 0;
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
}
