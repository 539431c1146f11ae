#include "server/core/Limits.h"

#include <algorithm>
#include <chrono>
#include <climits>
#include <cmath>

namespace server {

namespace {

// Where less would shut everybody out, or more could fill the memory.
struct Range {
    std::string_view name;
    int least, most = INT_MAX;
};
constexpr int kKb = 1024, kMb = 1024 * kKb;
constexpr Range kRanges[] = {
    {"body", kKb, kMb},
    {"file", kKb, 64 * kMb},
    {"player_requests", 1},
    {"address_requests", 1},
    {"failures", 1},
    {"account_failures", 1},
    {"connections", 10},
    {"greetings", 10},
    {"all_greetings", 10},
    {"transfers", 1},
    {"address_transfers", 1},
    {"message", kKb, 4 * kMb},
    {"messages", 10},
    {"burst", 100},
    {"bytes", 10 * kKb},
    {"byte_burst", 64 * kKb},
    {"absent", 64 * kKb, 64 * kMb},
    {"all_absent", kMb},
};

}  // namespace

bool Limits::set(std::string_view name, int value) {
    const auto range = std::ranges::find(kRanges, name, &Range::name);
    const int least = range == std::end(kRanges) ? 0 : range->least;
    const int most = range == std::end(kRanges) ? INT_MAX : range->most;
    bool found = false;
    auto visit = [&](std::string_view field, int& limit) {
        if (field != name) return;
        limit = std::clamp(value, least, most);
        found = true;
    };
    visitFields(*this, visit);
    return found;
}

double steadyTime() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

int Meter::wait(const std::string& who, int count, int cost) {
    if (count <= 0) return static_cast<int>(seconds_);
    const double now = clock_();
    std::lock_guard lock(mutex_);
    const double refill = count / seconds_;
    if (uses_.size() >= cleanAt_) {
        std::erase_if(uses_, [&](const auto& entry) { return now - entry.second.at > seconds_; });
        cleanAt_ = std::max<std::size_t>(1000, uses_.size() * 2);
    }
    Use& use = uses_[who];
    use.used = std::max(0.0, use.used - (now - use.at) * refill);
    use.at = now;
    if (use.used + 1 > count) return std::max(1, static_cast<int>(std::ceil((use.used + 1 - count) / refill)));
    use.used += cost;
    return 0;
}

}  // namespace server
