// Plays many battles at once through a server of its own, each with the messages of a real one, and prints what that
// costs and how long they travel. The server has one core for itself; the players share the others.
//
//   swarm --battles 1000 --seconds 30 --cuts 1 --tls
//   swarm --battles 8 --seconds 350 --rate 400 --delay 100 --loss 3
//
// Or through a service that runs already, whose limits have been raised as Swarm::serve() does:
//
//   swarm --service https://play.example.org $(pgrep 'haproxy|brakmoor|postgres' | sed 's/^/--process /')
#include <sched.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <deque>
#include <fstream>
#include <sstream>
#include <thread>

#include "engine/base/CommandLine.h"
#include "engine/base/Text.h"
#include "engine/scene/World.h"
#include "online/client/PlaySession.h"
#include "online/sockets/HttpClient.h"
#include "online/sockets/TextLine.h"
#include "online/wire/Key.h"
#include "server/Certificate.h"
#include "server/Processes.h"
#include "server/RecordedBattle.h"
#include "tools/swarm/ThinLine.h"

namespace {

struct Options {
    int battles = 100, seconds = 20, cuts = 0;
    bool hasTls = false;
    int rate = 0, delay = 0, loss = 0;
    bool isThin() const { return rate || delay || loss; }
    std::string service, authority;
    std::vector<std::string> processes;
};

double seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

constexpr double kBeginning = 3;
constexpr int kRecordings = 8;  // from calm ones to crowds

// Processor time in seconds, and memory in KB.
struct Cost {
    double time = 0;
    long memory = 0;
    static Cost of(const std::string& process) {
        Cost cost;
        const std::string folder = engine::join("/proc/", process, '/');
        std::ifstream stat(folder + "stat"), status(folder + "status");
        std::string text((std::istreambuf_iterator<char>(stat)), {}), word;
        if (text.empty()) return cost;  // it has ended
        std::istringstream fields(text.substr(text.rfind(')') + 2));
        for (int i = 0; i < 11; ++i) fields >> word;
        long user = 0, system = 0;
        fields >> user >> system;
        cost.time = static_cast<double>(user + system) / static_cast<double>(::sysconf(_SC_CLK_TCK));
        while (status >> word && word != "VmRSS:") {
        }
        status >> cost.memory;
        return cost;
    }
};

struct Count {
    double from = 0;           // what is said before counts for no time
    std::vector<float> times;  // ms on the way
    long long said = 0, heard = 0, bytes = 0, wrong = 0, lost = 0;
};

// The way to the service without a game at its end, whose frames and threads would count as time on the way. Its lines
// can be cut: what is on its way is lost, and the device hears of it a moment later.
class CutWire : public online::Wire {
public:
    CutWire(online::HttpClient& client, Count& count) : client_(client), count_(count) {}
    void ask(online::Request request, std::function<void(online::Answer)> done) override {
        online::HttpMessage asked;
        asked.method = request.method == online::Method::GET ? "GET" : "POST";
        asked.path = std::move(request.path);
        asked.fields = {{"Authorization", "Bearer " + request.key}};
        asked.body = std::move(request.body);
        client_.ask(std::move(asked), std::chrono::seconds(10),
                    [done = std::move(done)](const online::HttpMessage& answer) {
                        done({answer.status, answer.body});
                    });
    }
    std::unique_ptr<online::PlayLine> openPlay(online::PlayListener& listener, const std::string& node,
                                               const std::string& key) override {
        const auto opened = std::make_shared<End>(End{&listener});
        ends_.push_back(opened);
        auto text = std::make_shared<online::TextLine>(
            client_.makeStream(),
            online::TextLine::Listener{[end = opened] {
                                           if (end->device) end->device->onOpen();
                                       },
                                       [end = opened, &count = count_](std::string_view text) {
                                           if (online::isCall(text)) count.bytes += static_cast<long long>(text.size());
                                           if (end->device && !end->isCut) end->device->onText(text);
                                       },
                                       [end = opened](bool) { end->tellClosed(); }, nullptr},
            online::TextLine::Limits{});
        text->greet(client_.address(), (node.empty() ? "" : "/" + node) + "/v1/play", "Bearer " + key);
        return std::make_unique<Line>(opened, std::move(text));
    }
    void cut() {
        for (const auto& end : ends_) end->isCut = true;
    }
    void mend() {
        for (const auto& end : ends_)
            if (end->isCut) end->tellClosed();
    }

private:
    struct End {
        online::PlayListener* device;
        bool isCut = false;
        void tellClosed() {
            if (auto* told = std::exchange(device, nullptr)) told->onClosed();
        }
    };
    struct Line : online::PlayLine {
        Line(std::shared_ptr<End> end, std::shared_ptr<online::TextLine> text)
            : end(std::move(end)), text(std::move(text)) {}
        ~Line() override { close(); }
        void send(std::string said) override {
            if (!end->isCut) text->send(said);
        }
        void close() override {
            end->device = nullptr;
            text->close();
        }
        std::shared_ptr<End> end;
        std::shared_ptr<online::TextLine> text;
    };
    online::HttpClient& client_;
    Count& count_;
    std::vector<std::shared_ptr<End>> ends_;
};

// They come from one address, and have to agree on a word to meet so often.
constexpr const char* kWord = "swarm";

struct Player : online::PlayEvents {
    Player(online::HttpClient& client, const std::string& key, int battle, int number, Count& count)
        : wire(client, count),
          battle(battle),
          number(number),
          count(count),
          session(wire, *this, "1", key, seconds()) {}
    void onLobby() override {
        if (number == 0) session.open(battle, kWord);
    }
    void onNoRoom() override { session.find(battle, battle, kWord); }
    void onRoom() override {}
    void onJoined() override {}
    void onLeft(int) override { ++count.lost; }
    void onCut() override {}
    // "m NUMBER TIME TEXT"
    void onCall(std::string_view call) override {
        if (online::isPlain(call)) return;
        const auto fields = engine::split(call.substr(0, 60), ' ');
        if (engine::parseInt(fields[1]) != ++heard) ++count.wrong;
        ++count.heard;
        if (const double said = std::strtod(fields[2].c_str(), nullptr); said >= count.from)
            count.times.push_back(static_cast<float>((seconds() - said) * 1000));
    }
    void say(const std::string& text) {
        char time[40];
        std::snprintf(time, sizeof time, "%.6f", seconds());
        session.call(engine::join("m ", ++said, ' ', time, ' ', text));
        ++count.said;
    }
    CutWire wire;
    const int battle, number;
    Count& count;
    int said = 0, heard = 0;
    online::PlaySession session;
};

// Some of the players. Each crowd has a thread for itself, since a busy one would add to the time on the way.
class Crowd {
public:
    // `addresses`: the service's, as each of the players reaches it, or a single one.
    Crowd(const std::vector<std::string>& addresses, const std::string& authority, int firstBattle, int battles)
        : firstBattle_(firstBattle), battles_(battles) {
        for (const std::string& address : addresses)
            clients_.emplace_back(io_, online::Address::of(address), authority);
    }

    void makeGuests() {
        CutWire wire(clients_[0], count_);
        int made = 0, open = 0;
        while (made < battles_ * 2) {
            for (; open < 16 && static_cast<int>(keys_.size()) < battles_ * 2; ++open) {
                keys_.push_back(online::newKey());
                wire.ask({online::Method::POST, "/v1/session", keys_.back(), "{}"}, [&](const online::Answer& answer) {
                    if (!answer.isGood()) std::exit(1);
                    ++made;
                    --open;
                });
            }
            breathe();
        }
    }

    void meet() {
        const auto all = [&](auto isSo) {
            while (!std::ranges::all_of(players_, isSo)) step();
        };
        for (int i = 0; i < battles_ * 2; ++i) {
            const auto number = static_cast<std::size_t>(i);
            players_.push_back(std::make_unique<Player>(clients_[number % clients_.size()], keys_[number],
                                                        firstBattle_ + i / 2, i % 2, count_));
            // Those who come at once wait for each other, and give up after a while.
            if (i % 20 == 19) all([](const auto& player) { return player->session.isConnected(); });
        }
        all([](const auto& player) { return player->number == 1 || player->session.isInRoom(); });
        for (const auto& player : players_)
            if (player->number == 1) player->session.find(player->battle, player->battle, kWord);
        all([](const auto& player) { return player->session.players() == 2; });
    }

    // Each battle begins somewhere in a recorded one.
    void play(const std::vector<Recording>& recordings, double from, int length, int cuts) {
        engine::Random chance(firstBattle_ + 7);
        const double start = seconds(), end = from + length;
        count_.from = from;
        struct Battle {
            const Recording& sayings;
            double begun;
            std::size_t next;
        };
        std::vector<Battle> battles;
        for (int i = 0; i < battles_; ++i) {
            const Recording& sayings = recordings[static_cast<std::size_t>(firstBattle_ + i) % recordings.size()];
            const double moment = chance.real(0, static_cast<float>(sayings.back().time));
            const auto next = std::ranges::lower_bound(sayings, moment, {}, &Saying::time);
            battles.push_back({sayings, start - moment, static_cast<std::size_t>(next - sayings.begin())});
        }
        struct Cut {
            double at;
            Player* player;
        };
        std::vector<Cut> due, mends;
        for (const auto& player : players_)
            for (int i = 0; i < cuts; ++i)
                due.push_back({from + chance.real(0, static_cast<float>(length) - 1), player.get()});
        for (double now = start; now < end; now = seconds()) {
            for (std::size_t i = 0; i < battles.size(); ++i)
                for (Battle& battle = battles[i]; battle.begun + battle.sayings[battle.next].time <= now;) {
                    const Saying& saying = battle.sayings[battle.next];
                    players_[i * 2 + static_cast<std::size_t>(saying.player)]->say(saying.text);
                    if (++battle.next < battle.sayings.size()) continue;
                    battle.begun += saying.time;
                    battle.next = 0;
                }
            std::erase_if(due, [&](const Cut& cut) {
                if (cut.at > now) return false;
                cut.player->wire.cut();
                mends.push_back({now + chance.real(0, 1), cut.player});
                return true;
            });
            std::erase_if(mends, [&](const Cut& cut) {
                if (cut.at <= now) cut.player->wire.mend();
                return cut.at <= now;
            });
            step();
        }
    }
    // Until all has arrived.
    void listen() {
        for (const double end = seconds() + 3; seconds() < end;) step();
    }
    const Count& count() const { return count_; }

private:
    // Never waits for a socket: the server would have to wake whoever does, as it never has to for players elsewhere.
    void breathe() {
        io_.restart();
        io_.poll();
        ::usleep(50);
    }
    void step() {
        breathe();
        const double now = seconds();
        if (now - stepped_ < engine::kStep) return;
        stepped_ = now;
        for (const auto& player : players_) player->session.step(now);
    }

    online::net::io_context io_{1};
    std::deque<online::HttpClient> clients_;
    const int firstBattle_, battles_;
    std::vector<std::string> keys_;
    Count count_;
    std::vector<std::unique_ptr<Player>> players_;
    double stepped_ = 0;
};

class Swarm {
public:
    explicit Swarm(const Options& options) : options_(options), processes_(options.processes) {
        const bool isOwn = options.service.empty();
        if (isOwn) serve(options);
        const std::string authority = isOwn && options.hasTls ? certificate_.certificate.string() : options.authority;
        cpu_set_t cores;
        ::sched_getaffinity(0, sizeof cores, &cores);
        const int crowds = std::min(CPU_COUNT(&cores), options.battles);
        for (int i = 0; i < crowds; ++i) {
            const int first = options.battles * i / crowds, next = options.battles * (i + 1) / crowds;
            std::vector<std::string> addresses;
            for (int player = first * 2; player < (options.isThin() ? next * 2 : first * 2 + 1); ++player)
                addresses.push_back(isOwn ? addressFor(player) : options.service);
            crowds_.push_back(std::make_unique<Crowd>(addresses, authority, first, next - first));
        }
    }

    // One of its own, with a core for itself.
    void serve(const Options& options) {
        const std::string data = folder_.path().string();
        { ServerProcess first({"--data", data}); }
        const std::string set = std::string(BRAKMOOR_SERVER) + " --data " + data +
                                " --set limit_guests=10000000 --set limit_address_requests=10000000"
                                " --set limit_connections=1000000 --set limit_greetings=10000000"
                                " --set limit_all_greetings=10000000";
        if (std::system(set.c_str()) != 0) std::exit(1);
        std::vector<std::string> arguments = {"--data", data};
        if (options.isThin()) {
            line_.emplace(ThinLine::Quality{options.rate * 125.0, options.delay / 2000.0, options.loss / 100.0});
            arguments.insert(arguments.end(), {"--listen", ThinLine::kService});
        }
        if (options.hasTls)
            arguments.insert(arguments.end(), {"--certificate", certificate_.certificate, "--key", certificate_.key});

        cpu_set_t cores, one;
        ::sched_getaffinity(0, sizeof cores, &cores);
        int last = CPU_SETSIZE - 1;
        while (!CPU_ISSET(last, &cores)) --last;
        CPU_ZERO(&one);
        CPU_SET(last, &one);
        ::sched_setaffinity(0, sizeof one, &one);  // the server inherits it
        server_.emplace(arguments);
        if (CPU_COUNT(&cores) > 1) CPU_CLR(last, &cores);
        ::sched_setaffinity(0, sizeof cores, &cores);

        processes_ = {std::to_string(server_->process())};
    }
    static std::string placeFor(const Options& options, int player) {
        return options.isThin() ? ThinLine::placeFor(player) : "127.0.0.1";
    }
    std::string addressFor(int player) const {
        return engine::join(options_.hasTls ? "https://" : "http://", placeFor(options_, player), ':', server_->port());
    }
    static std::string namesFor(const Options& options) {
        std::string names = "IP:" + placeFor(options, 0);
        for (int player = 1; options.isThin() && player < options.battles * 2; ++player)
            names += ",IP:" + placeFor(options, player);
        return names;
    }

    void run() {
        std::vector<Recording> recordings = {recordBattle(kFullestBattle)};  // alone it plays that one
        for (int seed = 2; seed <= kRecordings; ++seed) recordings.push_back(recordBattle(seed * 10));
        const int players = options_.battles * 2;
        Cost before = cost();
        double start = seconds();
        all(&Crowd::makeGuests);
        Cost after = cost();
        std::printf("%d guests in %.2f s; %.0f a second of processor time\n", players, seconds() - start,
                    players / std::max(after.time - before.time, 0.01));

        before = after;
        start = seconds();
        all(&Crowd::meet);
        after = cost();
        std::printf("%d players met in %.2f s; %.0f KB for a connection\n", players, seconds() - start,
                    static_cast<double>(after.memory - before.memory) / players);

        // That all battles begin at once would happen to no service.
        const double from = seconds() + kBeginning;
        {
            const auto playing = all(&Crowd::play, recordings, from, options_.seconds, options_.cuts);
            ::usleep(static_cast<unsigned>(kBeginning * 1e6));
            before = cost();
        }
        after = cost();
        all(&Crowd::listen);
        report(after.time - before.time);
    }

private:
    // Until the threads go.
    template <class Does, class... With>
    std::vector<std::jthread> all(Does does, const With&... with) {
        std::vector<std::jthread> threads;
        for (const auto& crowd : crowds_) threads.emplace_back([=, &crowd, &with...] { (*crowd.*does)(with...); });
        return threads;
    }
    Cost cost() const {
        Cost all;
        for (const std::string& process : processes_) {
            const Cost one = Cost::of(process);
            all.time += one.time;
            all.memory += one.memory;
        }
        return all;
    }
    void report(double used) {
        Count all;
        for (const auto& crowd : crowds_) {
            const Count& count = crowd->count();
            all.times.insert(all.times.end(), count.times.begin(), count.times.end());
            all.said += count.said;
            all.heard += count.heard;
            all.bytes += count.bytes;
            all.wrong += count.wrong;
            all.lost += count.lost;
        }
        std::ranges::sort(all.times);
        auto part = [&](double share) {
            return all.times[static_cast<std::size_t>(share * static_cast<double>(all.times.size() - 1))];
        };
        const auto timed = static_cast<double>(all.times.size());
        std::printf("%lld messages said, %lld heard, %lld out of turn, %lld players thrown out\n", all.said, all.heard,
                    all.wrong, all.lost);
        std::printf("a battle: %.0f messages and %.1f KB a second\n", timed / options_.battles / options_.seconds,
                    static_cast<double>(all.bytes) / static_cast<double>(all.heard) * timed / options_.battles /
                        options_.seconds / 1000);
        std::printf("on the way: half under %.2f ms, 99 %% under %.2f ms, 99.9 %% under %.0f ms, the longest %.0f ms\n",
                    part(0.5), part(0.99), part(0.999), part(1));
        std::printf("the server: %.1f us for a message, %.0f %% of one core\n", used / timed * 1e6,
                    used / options_.seconds * 100);
    }

    const Options options_;
    std::vector<std::string> processes_;  // whose cost counts
    engine::files::TemporaryFolder folder_;
    std::optional<ThinLine> line_;
    Certificate certificate_{namesFor(options_).c_str()};
    std::optional<ServerProcess> server_;
    std::vector<std::unique_ptr<Crowd>> crowds_;
};

}  // namespace

int main(int argc, char** argv) {
    Options options;
    engine::CommandLine line(
        "swarm: plays many battles at once through a server of its own, and tells what that costs",
        {{"--battles", "N", "at once (100)", options.battles},
         {"--seconds", "N", "of each (20)", options.seconds},
         {"--cuts", "N", "of each line, while the battle lasts", options.cuts},
         {"--tls", "", "encrypted", options.hasTls},
         {"--rate", "KBIT", "a second, each way of every line (any number)", options.rate},
         {"--delay", "MS", "from player to player", options.delay},
         {"--loss", "PERCENT", "of all packets", options.loss},
         {"--service", "ADDRESS", "through one that runs already, with its limits raised", options.service},
         {"--authority", "FILE", "the certificate that vouches for it", options.authority},
         {"--process", "ID", "whose cost counts then; may be given several times", options.processes}});
    if (!line.read(argc, argv)) return line.status();
    options.hasTls |= options.isThin();
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    rlimit files{};
    ::getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    ::setrlimit(RLIMIT_NOFILE, &files);
    Swarm(options).run();
    return 0;
}
