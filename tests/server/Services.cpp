#include "server/Services.h"

#include <fcntl.h>
#include <grp.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <pwd.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "server/core/SqliteDatabase.h"
#include "server/postgres/PostgresDatabase.h"

using online::Answer;
using online::Request;

namespace {

// Each Debian brings a version of its own.
std::string postgresPrograms() {
    int newest = 0;
    for (const auto& entry : std::filesystem::directory_iterator("/usr/lib/postgresql"))
        newest = std::max(newest, engine::parseInt(entry.path().filename().string()).value_or(0));
    return engine::join("/usr/lib/postgresql/", newest, "/bin/");
}

}  // namespace

RunningServer::RunningServer(server::SocketServer::Options options)
    : isSecret_(!options.certificate.empty()),
      server_([&] {
          options.listen = "127.0.0.1:0";
          return std::move(options);
      }()),
      thread_([this] {
          engine::log::setInfoEnabled(false);
          server_.run();
          hasEnded = true;
      }) {}

RunningServer::~RunningServer() {
    server_.end();
    server_.end();
    thread_.join();
}

std::string rawAnswer(int port, const std::string& text) {
    const int connection = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    place.sin_port = htons(static_cast<std::uint16_t>(port));
    std::string answer;
    char part[4096];
    if (::connect(connection, reinterpret_cast<sockaddr*>(&place), sizeof place) == 0 &&
        ::send(connection, text.data(), text.size(), MSG_NOSIGNAL) >= 0)
        for (ssize_t size; (size = ::recv(connection, part, sizeof part, 0)) > 0;)
            answer.append(part, static_cast<std::size_t>(size));
    ::close(connection);
    return answer;
}

// ---- PostgreSQL ----

PostgresCluster& PostgresCluster::one() {
    static PostgresCluster cluster;
    return cluster;
}

PostgresCluster::PostgresCluster() {
    ::chmod(folder_.path().c_str(), 0777);  // for its user, when that is another one
    int status = 1;
    ::waitpid(run("initdb", {"--no-sync", "--auth=trust", "--username=postgres", "--encoding=UTF8", "--locale=C"}),
              &status, 0);
    EXPECT_EQ(status, 0) << "initdb";
    start();
}

PostgresCluster::~PostgresCluster() { stopAtOnce(); }

void PostgresCluster::start() {
    server_ = run("postgres", {"-k", folder_.path().string(), "-c", "listen_addresses=", "-c", "fsync=off"});
    for (int attempt = 0; attempt < 500; ++attempt) {
        try {
            server::PostgresDatabase(engine::join("host=", folder_.path().string(), " user=postgres dbname=postgres"));
            return;
        } catch (const server::DatabaseError&) {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
    }
    ADD_FAILURE() << "PostgreSQL does not start";
}

void PostgresCluster::stopAtOnce() {
    ::kill(server_, SIGQUIT);
    ::waitpid(server_, nullptr, 0);
}

// It ends with this program, and refuses to run as root.
pid_t PostgresCluster::run(const std::string& program, std::vector<std::string> arguments) const {
    arguments.insert(arguments.begin(), {postgresPrograms() + program, "-D", (folder_.path() / "data").string()});
    std::vector<char*> argv;
    for (std::string& argument : arguments) argv.push_back(argument.data());
    argv.push_back(nullptr);
    const passwd* user = ::geteuid() == 0 ? ::getpwnam("postgres") : nullptr;
    const pid_t child = ::fork();
    if (child != 0) return child;
    const bool isUser =
        !user || (::setgroups(0, nullptr) == 0 && ::setgid(user->pw_gid) == 0 && ::setuid(user->pw_uid) == 0);
    ::prctl(PR_SET_PDEATHSIG, SIGQUIT);
    const int nowhere = ::open("/dev/null", O_WRONLY);
    ::dup2(nowhere, STDOUT_FILENO);
    ::dup2(nowhere, STDERR_FILENO);
    if (isUser) ::execv(argv[0], argv.data());
    ::_exit(127);
}

std::string PostgresCluster::newDatabase() {
    const std::string socket = "host=" + one().folder_.path().string() + " user=postgres dbname=";
    const std::string name = "test" + std::to_string(++one().databases_);
    server::PostgresDatabase(socket + "postgres").run("CREATE DATABASE " + name, {});
    return socket + name;
}

// ---- services ----

server::Store::Open sqliteIn(const engine::files::Path& file) {
    return [file] { return std::make_unique<server::SqliteDatabase>(file); };
}
server::Store::Open postgresAt(const std::string& connection) {
    return [connection] { return std::make_unique<server::PostgresDatabase>(connection); };
}

std::string nameOf(Kind kind) {
    return kind == Kind::EMBEDDED ? "Embedded" : kind == Kind::SQLITE ? "HttpAndSqlite" : "HttpAndPostgres";
}

AnyService::AnyService(Kind kind) {
    if (kind == Kind::EMBEDDED) {
        embedded_ = std::make_shared<server::EmbeddedService>();
        return;
    }
    server::SocketServer::Options options;
    options.service.open = kind == Kind::SQLITE ? sqliteIn({}) : postgresAt(PostgresCluster::newDatabase());
    options.service.databaseThreads = kind == Kind::SQLITE ? 1 : 4;
    options.service.firstSettings = {{"wait_time_us", "5"}};  // as the embedded one has it
    server_ = std::make_unique<RunningServer>(std::move(options));
}

std::unique_ptr<online::Wire> AnyService::wire(engine::World& world) {
    if (embedded_) return std::make_unique<server::EmbeddedWire>(world, embedded_);
    return std::make_unique<online::NetworkWire>(world, server_->address());
}

// ---- devices ----

std::string Listener::notice(const std::string& operation) const {
    const auto found = std::find_if(texts.rbegin(), texts.rend(), [&](const std::string& text) {
        return text.starts_with("{\"op\":\"" + operation + "\"");
    });
    return found == texts.rend() ? "" : *found;
}

bool waitUntil(engine::World& world, const std::function<bool()>& isSo) {
    for (const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30); !isSo();) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        world.step();
    }
    return true;
}

Answer Device::ask(online::Method method, const std::string& path, const std::string& body) {
    return ask(Request{method, path, key, body});
}

Answer Device::ask(Request request) {
    int answers = 0;
    Answer answer;
    wire->ask(std::move(request), [&](Answer given) {
        ++answers;
        answer = std::move(given);
    });
    EXPECT_EQ(answers, 0) << "answered inside the call";
    waitUntil(world, [&] { return answers > 0; });
    EXPECT_EQ(answers, 1);
    return answer;
}
