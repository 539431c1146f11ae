#include "platform/Sharpness.h"

#include <algorithm>

namespace platform {

namespace {
constexpr int kPictures = 120;       // that are looked at before anything changes
constexpr double kSlow = 0.0215;     // seconds between pictures; 0.02 is as fast as the game moves
constexpr double kLongWork = 0.008;  // a picture that the game itself kept waiting says nothing
constexpr double kLongest = 0.25;    // and one after a break neither
constexpr double kHelped = 0.9;      // of the time before
constexpr float kFewer = 0.8f;
}  // namespace

void Sharpness::count(double between, double work, float least) {
    if (isSettled_ || work > kLongWork || between > kLongest) return;
    sum_ += between;
    if (++pictures_ < kPictures) return;
    const double mean = sum_ / pictures_;
    sum_ = pictures_ = 0;
    if (mean <= kSlow) {
        before_ = 0;
    } else if (before_ > 0 && mean > before_ * kHelped) {
        part_ = 1;
        isSettled_ = true;
    } else if (part_ > least) {
        before_ = mean;
        part_ = std::max(part_ * kFewer, least);
    }
}

}  // namespace platform
