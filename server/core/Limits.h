#pragma once
// What one player, device or address may ask of the service.
#include <functional>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/Fields.h"

namespace server {

double steadyTime();  // seconds since any start; not moved when somebody sets the clock

// The setting `limit_files` changes `files`, and so on; see Service. A school has a single address, so what stands for
// an address is enough for 300 players who come within minutes.
struct Limits {
    int body = 16 * 1024;               // bytes of a request
    int file = 1024 * 1024, files = 8;  // bytes; files a player
    int player_requests = 120;          // a minute
    int address_requests = 6000;        // a minute
    int guests = 600;                   // new players, devices and e-mail accounts an hour for an address
    int failures = 10;                  // wrong passwords a minute for an address
    int account_failures = 30;          // an hour for an account, wherever they come from

    int connections = 2000;                     // of an address at once
    int greetings = 3000;                       // new connections a minute for an address
    int all_greetings = 60'000;                 // and for everybody, since each costs a handshake
    int transfers = 4, address_transfers = 32;  // files on their way at once; others wait
    // KB that a player, and all of an address, may add within a day to what is kept.
    int growth = 24 * 1024, address_growth = 512 * 1024;

    int message = 64 * 1024;           // bytes of a battle message, as the devices pack it
    int messages = 120, burst = 1000;  // battle messages a second, and at once after a cut
    // Bytes of a battle a second, and at once. A crowd sends 22 KB in busy seconds and 32 at worst.
    int bytes = 80'000, byte_burst = 1024 * 1024;
    // Bytes kept for a player whose line is cut: more than the other can say until his seat is lost.
    int absent = 2 * 1024 * 1024;
    int all_absent = 128 * 1024 * 1024;  // for all of them; then the one with the most loses his seat
    // Seconds that the last battles have when the service ends. Of 600 battles half took 150 s, and the longest 402.
    int last_battles = 480;

    FIELDS(body, file, files, player_requests, address_requests, guests, failures, account_failures, connections,
           greetings, all_greetings, transfers, address_transfers, growth, address_growth, message, messages, burst,
           bytes, byte_burst, absent, all_absent, last_battles)

    // False for a name that is none. What no service could work with becomes the nearest that it can.
    bool set(std::string_view name, int value);
};

// Counts what comes in: `count` at once, and as many again in `seconds`. For any thread.
class Meter {
public:
    explicit Meter(double seconds, std::function<double()> clock = steadyTime)
        : seconds_(seconds), clock_(std::move(clock)) {}
    // 0 when `who` may go on, otherwise the seconds until then. `cost` 0 only asks.
    int wait(const std::string& who, int count, int cost = 1);

private:
    struct Use {
        double used = 0, at = 0;
    };
    const double seconds_;
    const std::function<double()> clock_;
    std::mutex mutex_;
    std::unordered_map<std::string, Use> uses_;
    std::size_t cleanAt_ = 1000;
};

}  // namespace server
