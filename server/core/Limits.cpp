#include "server/core/Limits.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace server {

bool Limits::set(std::string_view name, int value) {
    bool found = false;
    auto visit = [&](std::string_view field, int& limit) {
        if (field != name) return;
        limit = value;
        found = true;
    };
    visitFields(*this, visit);
    return found;
}

double steadyTime() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

int Meter::wait(const std::string& who, int count, int cost) {
    const double now = steadyTime();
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
