#include "engine/base/DateTime.h"

#include <algorithm>
#include <chrono>
#include <ctime>

namespace engine {

namespace {
using std::chrono::sys_days;
constexpr std::int64_t kDaysToUnixEpoch = 719162;  // from the year 1 to 1970
constexpr std::int64_t kUnixEpoch = kDaysToUnixEpoch * 86400 * kTicksPerSecond;

std::chrono::year_month_day calendar(const DateTime& t) {
    auto days = t.Ticks / (86400 * kTicksPerSecond) - kDaysToUnixEpoch;
    return sys_days(std::chrono::days(days));
}
}  // namespace

DateTime DateTime::of(int year, int month, int day, int hour, int minute, int second, DateTimeKind kind) {
    using namespace std::chrono;
    auto date = sys_days(year_month_day(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                                        std::chrono::day(static_cast<unsigned>(day))));
    std::int64_t seconds = date.time_since_epoch().count() * 86400LL + hour * 3600LL + minute * 60LL + second;
    return {kUnixEpoch + seconds * kTicksPerSecond, kind};
}

int DateTime::year() const { return static_cast<int>(calendar(*this).year()); }
int DateTime::month() const { return static_cast<int>(static_cast<unsigned>(calendar(*this).month())); }
int DateTime::day() const { return static_cast<int>(static_cast<unsigned>(calendar(*this).day())); }

DateTime Clock::utcNow() const {
    if (stopped_) return utc_;
    auto since = std::chrono::system_clock::now().time_since_epoch();
    return {kUnixEpoch + std::chrono::duration_cast<std::chrono::nanoseconds>(since).count() / 100, DateTimeKind::UTC};
}

TimeSpan Clock::utcOffset() const {
    if (stopped_) return offset_;
    std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return {local.tm_gmtoff * kTicksPerSecond};
}

DateTime Clock::localNow() const { return {(utcNow() + utcOffset()).Ticks, DateTimeKind::LOCAL}; }

namespace {
double secondsOf(const timespec& time) {
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// For browsers, which have no such clock. Their steady one stands still while a phone sleeps, and the time of day can
// be set back: the one that went on farther since the last question is right.
double uptimeByOthers() {
    static double steady = 0, day = 0, sum = 0;
    timespec steadyNow{}, dayNow{};
    clock_gettime(CLOCK_MONOTONIC, &steadyNow);
    clock_gettime(CLOCK_REALTIME, &dayNow);
    const double steadyWay = secondsOf(steadyNow) - steady, dayWay = secondsOf(dayNow) - day;
    if (day > 0) sum += std::max(steadyWay, dayWay);
    steady += steadyWay;
    day += dayWay;
    return sum;
}
}  // namespace

double Clock::uptime() const {
    if (stopped_) return uptime_;
    timespec now{};
    if (clock_gettime(CLOCK_BOOTTIME, &now) != 0) return uptimeByOthers();
    return secondsOf(now);
}

void Clock::set(DateTime utc, TimeSpan offset) {
    stopped_ = true;
    utc_ = {utc.Ticks, DateTimeKind::UTC};
    offset_ = offset;
}

void Clock::advance(TimeSpan by) {
    utc_ = utc_ + by;
    uptime_ += by.totalSeconds();
}

}  // namespace engine
