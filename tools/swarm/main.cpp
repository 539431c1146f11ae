// Plays many battles at once through a server of its own, each with the messages of a real one, and prints what that
// costs and how long they travel.
//
//   swarm --battles 1000 --seconds 30 --cuts 1 --tls
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <fstream>
#include <sstream>

#include "battle/session/OnlineBattle.h"
#include "battle/session/PlayerOrders.h"
#include "engine/base/Text.h"
#include "online/client/NetworkWire.h"
#include "online/client/PlaySession.h"
#include "online/wire/Key.h"
#include "server/Certificate.h"
#include "server/Processes.h"

using online::Method;

namespace {

struct Options {
    int battles = 100, seconds = 20, cuts = 0;  // cuts: of each line, while the battle lasts
    bool hasTls = false;
};

double seconds() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// What two devices tell each other in a battle, over one minute.
struct Saying {
    double time;
    int player;  // 0 or 1
    std::string text;
};
constexpr double kRecorded = 60;

std::vector<Saying> recordBattle() {
    std::vector<Saying> sayings;
    OnlineBattle online;
    online.until([&] { return online.isFighting(); });
    double time = 0;
    online.network.onCall = [&](int player, const std::string&, const std::vector<std::string>& arguments) {
        if (!arguments.empty()) sayings.push_back({time, player == 1 ? 0 : 1, arguments.back()});
    };
    for (int frame = 0; time < kRecorded; ++frame, time += engine::kStep) {
        for (TestDevice* device : {&online.a, &online.b}) {
            if (frame % 300 != (device == &online.a ? 0 : 150)) continue;
            engine::World::Use use(device->world);
            deployArmy(*device->battle, SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN, {-2, 0.5f});
        }
        online.a.world.step();
        online.b.world.step();
    }
    return sayings;
}

// Processor time in seconds, and memory in KB.
struct Cost {
    double time = 0;
    long memory = 0;
    static Cost of(int process) {
        Cost cost;
        const std::string folder = engine::join("/proc/", process, '/');
        std::ifstream stat(folder + "stat"), status(folder + "status");
        std::string text((std::istreambuf_iterator<char>(stat)), {}), word;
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

// A wire whose lines can be cut: what is on its way is lost, and the device hears of it a moment later.
class CutWire : public online::Wire {
public:
    explicit CutWire(online::Wire& inner) : inner_(inner) {}
    void ask(online::Request request, std::function<void(online::Answer)> done) override {
        inner_.ask(std::move(request), std::move(done));
    }
    std::unique_ptr<online::PlayLine> openPlay(online::PlayListener& listener, const std::string& node,
                                               const std::string& key) override {
        auto line = std::make_unique<Line>(*this, listener);
        line->inner = inner_.openPlay(*line, node, key);
        newest_ = line.get();
        return line;
    }
    void cut() {
        if (newest_) newest_->isDead = true;
    }
    void mend() {
        if (newest_ && newest_->isDead) newest_->onClosed();
    }

private:
    struct Line : online::PlayLine, online::PlayListener {
        Line(CutWire& wire, online::PlayListener& device) : wire(wire), device(&device) {}
        ~Line() override {
            if (wire.newest_ == this) wire.newest_ = nullptr;
        }
        void send(std::string text) override {
            if (!isDead) inner->send(std::move(text));
        }
        void close() override {
            device = nullptr;
            inner->close();
        }
        void onOpen() override {
            if (device) device->onOpen();
        }
        void onText(std::string_view text) override {
            if (device && !isDead) device->onText(text);
        }
        void onClosed() override {
            if (auto* told = std::exchange(device, nullptr)) told->onClosed();
        }
        CutWire& wire;
        online::PlayListener* device;
        std::unique_ptr<online::PlayLine> inner;
        bool isDead = false;
    };
    online::Wire& inner_;
    Line* newest_ = nullptr;
};

struct Count {
    std::vector<float> times;  // ms on the way
    long long bytes = 0, wrong = 0, lost = 0;
};

struct Player : online::PlayEvents {
    Player(online::Wire& road, const std::string& key, int battle, int number, Count& count)
        : wire(road), battle(battle), number(number), count(count), session(wire, *this, "1", key, seconds()) {}
    void onLobby() override {
        if (number == 0) session.open(battle);
    }
    void onNoRoom() override { session.find(battle, battle); }
    void onRoom() override {}
    void onJoined() override {}
    void onLeft(int) override { ++count.lost; }
    void onCut() override {}
    // "m NUMBER TIME TEXT"
    void onCall(std::string_view call) override {
        const auto fields = engine::split(call.substr(0, 60), ' ');
        if (engine::parseInt(fields[1]) != ++heard) ++count.wrong;
        count.times.push_back(static_cast<float>((seconds() - std::strtod(fields[2].c_str(), nullptr)) * 1000));
        count.bytes += static_cast<long long>(call.size());
    }
    void say(const std::string& text) {
        char time[40];
        std::snprintf(time, sizeof time, "%.6f", seconds());
        session.call(engine::join("m ", ++said, ' ', time, ' ', text));
    }
    CutWire wire;
    const int battle, number;
    Count& count;
    int said = 0, heard = 0;
    online::PlaySession session;
};

class Swarm {
public:
    explicit Swarm(const Options& options) : options_(options) {
        const std::string data = folder_.path().string();
        { ServerProcess first({"--data", data}); }
        const std::string set = std::string(BRAKMOOR_SERVER) + " --data " + data +
                                " --set limit_guests=10000000 --set limit_address_requests=10000000";
        if (std::system(set.c_str()) != 0) std::exit(1);
        std::vector<std::string> arguments = {"--data", data};
        if (options.hasTls)
            arguments.insert(arguments.end(), {"--certificate", certificate_.certificate, "--key", certificate_.key});
        server_.emplace(arguments);
        const std::string address = engine::join(options.hasTls ? "https" : "http", "://127.0.0.1:", server_->port());
        for (auto& wire : wires_)
            wire.emplace(world_, address, options.hasTls ? certificate_.certificate : engine::files::Path());
    }

    void makeGuests() {
        const int wanted = options_.battles * 2;
        int asked = 0, made = 0, failed = 0;
        const Cost before = Cost::of(server_->process());
        const double start = seconds();
        while (made + failed < wanted) {
            for (; asked < wanted && asked - made - failed < 64; ++asked) {
                keys_.push_back(online::newKey());
                wireOf(asked).ask({Method::POST, "/v1/session", keys_.back(), "{}"},
                                  [&](const online::Answer& answer) { ++(answer.isGood() ? made : failed); });
            }
            breathe();
        }
        const double used = Cost::of(server_->process()).time - before.time;
        std::printf("%d guests in %.2f s, %d failed; %.0f a second of processor time\n", made, seconds() - start,
                    failed, made / std::max(used, 0.01));
    }

    void play() {
        const std::vector<Saying> sayings = recordBattle();
        const Cost before = Cost::of(server_->process());
        auto all = [&](auto isSo) { return std::ranges::all_of(players_, isSo); };
        const double start = seconds();
        for (int i = 0; i < options_.battles * 2; ++i) {
            players_.push_back(
                std::make_unique<Player>(wireOf(i), keys_[static_cast<std::size_t>(i)], i / 2, i % 2, count_));
            // A crowd that comes at once would only measure this program.
            while (i % 20 == 19 && !all([](const auto& player) { return player->session.isConnected(); })) step();
        }
        while (!all([](const auto& player) { return player->session.isConnected(); })) step();
        while (!all([](const auto& player) { return player->number == 1 || player->session.isInRoom(); })) step();
        for (const auto& player : players_)
            if (player->number == 1) player->session.find(player->battle, player->battle);
        while (!all([](const auto& player) { return player->session.players() == 2; })) step();
        const Cost met = Cost::of(server_->process());
        std::printf("%d players met in %.2f s; %.0f KB for a connection\n", options_.battles * 2, seconds() - start,
                    static_cast<double>(met.memory - before.memory) / (options_.battles * 2));

        count_ = {};
        engine::Random chance(7);
        std::vector<std::size_t> next(static_cast<std::size_t>(options_.battles));
        std::vector<double> begun;
        for (int i = 0; i < options_.battles; ++i) begun.push_back(seconds() + chance.real(0, 1));
        struct Cut {
            double at;
            Player* player;
        };
        std::vector<Cut> cuts, mends;
        for (const auto& player : players_)
            for (int i = 0; i < options_.cuts; ++i)
                cuts.push_back({seconds() + chance.real(1, static_cast<float>(options_.seconds) - 1), player.get()});
        for (const double end = seconds() + options_.seconds; seconds() < end; step()) {
            const double now = seconds();
            for (std::size_t i = 0; i < next.size(); ++i)
                while (next[i] < sayings.size() && begun[i] + sayings[next[i]].time <= now) {
                    const Saying& saying = sayings[next[i]++];
                    players_[i * 2 + static_cast<std::size_t>(saying.player)]->say(saying.text);
                }
            std::erase_if(cuts, [&](const Cut& cut) {
                if (cut.at > now) return false;
                cut.player->wire.cut();
                mends.push_back({now + chance.real(0, 1), cut.player});
                return true;
            });
            std::erase_if(mends, [&](const Cut& cut) {
                if (cut.at <= now) cut.player->wire.mend();
                return cut.at <= now;
            });
        }
        const double used = Cost::of(server_->process()).time - met.time;
        for (const double end = seconds() + 3; seconds() < end;) step();
        report(used);
    }

private:
    online::Wire& wireOf(int player) { return *wires_[static_cast<std::size_t>(player) % wires_.size()]; }
    void breathe() {
        world_.step();
        ::usleep(100);
    }
    void step() {
        breathe();
        const double now = seconds();
        if (now - stepped_ < engine::kStep) return;
        stepped_ = now;
        for (const auto& player : players_) player->session.step(now);
    }
    void report(double used) {
        std::ranges::sort(count_.times);
        auto part = [&](double share) {
            return count_.times[static_cast<std::size_t>(share * static_cast<double>(count_.times.size() - 1))];
        };
        long long said = 0;
        for (const auto& player : players_) said += player->said;
        const auto heard = static_cast<double>(count_.times.size());
        std::printf("%lld messages said, %.0f heard, %lld out of turn, %lld players thrown out\n", said, heard,
                    count_.wrong, count_.lost);
        std::printf("a battle: %.0f messages and %.1f KB a second\n", heard / options_.battles / options_.seconds,
                    static_cast<double>(count_.bytes) / options_.battles / options_.seconds / 1000);
        std::printf("on the way: half under %.2f ms, 99 %% under %.2f ms, the longest %.0f ms\n", part(0.5), part(0.99),
                    part(1));
        std::printf("the server: %.0f us for a message, %.0f %% of one core\n", used / heard * 1e6,
                    used / options_.seconds * 100);
    }

    const Options options_;
    engine::files::TemporaryFolder folder_;
    Certificate certificate_{"IP:127.0.0.1"};
    std::optional<ServerProcess> server_;
    engine::World world_;
    std::array<std::optional<online::NetworkWire>, 4> wires_;  // each a thread
    std::vector<std::string> keys_;
    Count count_;
    std::vector<std::unique_ptr<Player>> players_;
    double stepped_ = 0;
};

}  // namespace

int main(int argc, char** argv) {
    Options options;
    const std::pair<std::string_view, int*> kNumbers[] = {
        {"--battles", &options.battles}, {"--seconds", &options.seconds}, {"--cuts", &options.cuts}};
    for (int i = 1; i < argc; ++i) {
        const auto number = std::ranges::find(kNumbers, argv[i], &std::pair<std::string_view, int*>::first);
        const int value = i + 1 < argc ? engine::parseInt(argv[i + 1]).value_or(-1) : -1;
        if (std::string_view(argv[i]) == "--tls") {
            options.hasTls = true;
        } else if (number != std::end(kNumbers) && value >= 0) {
            *number->second = value;
            ++i;
        } else {
            std::fputs("swarm [--battles N] [--seconds N] [--cuts N] [--tls]\n", stderr);
            return 2;
        }
    }
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    rlimit files{};
    ::getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    ::setrlimit(RLIMIT_NOFILE, &files);
    Swarm swarm(options);
    swarm.makeGuests();
    swarm.play();
    return 0;
}
