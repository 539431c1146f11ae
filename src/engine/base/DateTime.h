#pragma once
// Points in time as ticks of 100 ns since the first of January of the year 1, and spans between them.
#include <cstdint>

#include "engine/base/Fields.h"
#include "engine/base/NamedEnum.h"

namespace engine {

inline constexpr std::int64_t kTicksPerSecond = 10'000'000;

struct TimeSpan {
    std::int64_t Ticks = 0;

    static constexpr TimeSpan seconds(double s) { return {static_cast<std::int64_t>(s * kTicksPerSecond)}; }
    static constexpr TimeSpan hours(double h) { return seconds(h * 3600); }
    constexpr double totalSeconds() const { return static_cast<double>(Ticks) / kTicksPerSecond; }
    constexpr std::int64_t wholeSeconds() const { return Ticks / kTicksPerSecond; }
    // The parts as a clock shows them: 1 day, 2 hours, 3 minutes, 4 seconds.
    constexpr int days() const { return static_cast<int>(wholeSeconds() / 86400); }
    constexpr int hoursPart() const { return static_cast<int>(wholeSeconds() / 3600 % 24); }
    constexpr int minutesPart() const { return static_cast<int>(wholeSeconds() / 60 % 60); }
    constexpr int secondsPart() const { return static_cast<int>(wholeSeconds() % 60); }
    constexpr auto operator<=>(const TimeSpan&) const = default;
    FIELDS(Ticks)
};

NAMED_ENUM(DateTimeKind, UNSPECIFIED, UTC, LOCAL)

struct DateTime {
    std::int64_t Ticks = 0;
    DateTimeKind Kind = DateTimeKind::UNSPECIFIED;

    static DateTime of(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
                       DateTimeKind kind = DateTimeKind::UNSPECIFIED);
    constexpr DateTime operator+(TimeSpan s) const { return {Ticks + s.Ticks, Kind}; }
    constexpr DateTime operator-(TimeSpan s) const { return {Ticks - s.Ticks, Kind}; }
    constexpr TimeSpan operator-(DateTime o) const { return {Ticks - o.Ticks}; }
    constexpr bool operator==(DateTime o) const { return Ticks == o.Ticks; }
    constexpr auto operator<=>(DateTime o) const { return Ticks <=> o.Ticks; }

    int year() const;
    int month() const;
    int day() const;
    constexpr int hour() const { return static_cast<int>(secondsOfDay() / 3600); }
    constexpr int minute() const { return static_cast<int>(secondsOfDay() / 60 % 60); }
    constexpr int second() const { return static_cast<int>(secondsOfDay() % 60); }
    constexpr int weekday() const {
        return static_cast<int>((Ticks / (86400 * kTicksPerSecond) + 1) % 7);
    }  // 0 = Sunday
    constexpr std::int64_t secondsOfDay() const { return Ticks / kTicksPerSecond % 86400; }
    constexpr DateTime endOfDay() const {
        return {(Ticks / (86400 * kTicksPerSecond) * 86400 + 86399) * kTicksPerSecond, Kind};
    }
    FIELDS(Ticks, Kind)
};

// Wall time. A test stops it, sets it and moves it on.
class Clock {
public:
    DateTime utcNow() const;
    DateTime localNow() const;
    TimeSpan utcOffset() const;
    double uptime() const;  // seconds since some start, also counted while the device sleeps

    void set(DateTime utc, TimeSpan offset = {});  // stops the clock there
    void advance(TimeSpan by);                     // of a stopped clock

private:
    bool stopped_ = false;
    DateTime utc_;
    TimeSpan offset_;
    double uptime_ = 0;
};

}  // namespace engine
