#pragma once
// What one player, device or address may ask of the service.
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/base/Fields.h"

namespace server {

// The setting `limit_files` changes `files`, and so on; see Service.
struct Limits {
    int body = 16 * 1024;               // bytes of a request
    int file = 1024 * 1024, files = 8;  // bytes; files a player
    int player_requests = 120;          // a minute
    int address_requests = 3000;        // a minute: phones share addresses
    int guests = 600;                   // new ones an hour for an address
    int failures = 10;                  // wrong passwords a minute for an address
    int message = 64 * 1024;            // bytes of a battle message, as the devices pack it
    int messages = 120, burst = 1000;   // battle messages a second, and at once after a cut
    // Bytes of a battle a second, and at once. A crowd sends 22 KB in busy seconds and 32 at worst.
    int bytes = 80'000, byte_burst = 1024 * 1024;
    // Bytes kept for a player whose line is cut: more than the other can say until his seat is lost.
    int absent = 2 * 1024 * 1024;
    FIELDS(body, file, files, player_requests, address_requests, guests, failures, message, messages, burst, bytes,
           byte_burst, absent)

    bool set(std::string_view name, int value);  // false for a name that is none
};

double steadyTime();  // seconds since any start; not moved when somebody sets the clock

// Counts what comes in: `count` at once, and as many again in `seconds`. For any thread.
class Meter {
public:
    Meter(double seconds) : seconds_(seconds) {}
    // 0 when `who` may go on, otherwise the seconds until then. `cost` 0 only asks.
    int wait(const std::string& who, int count, int cost = 1);

private:
    struct Use {
        double used = 0, at = 0;
    };
    const double seconds_;
    std::mutex mutex_;
    std::unordered_map<std::string, Use> uses_;
    std::size_t cleanAt_ = 1000;
};

}  // namespace server
