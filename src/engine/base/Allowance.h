#pragma once
#include <algorithm>

namespace engine {

// What may come at once, and comes back with time.
class Allowance {
public:
    bool take(double amount, double most, double aSecond, double now) {
        used_ = std::max(0.0, used_ - (now - at_) * aSecond) + amount;
        at_ = now;
        return used_ <= most;
    }

private:
    double used_ = 0, at_ = 0;
};

}  // namespace engine
