/*
 * Sends lines to stderr or, while a Capture lives, into the innermost one of the calling thread.
 * Failures are counted by their full text, and only some of them go on as errors. All state is
 * thread-local, so the switch, the counts and the captures of one thread don't touch another's.
 */
#include "engine/base/Log.h"

#include <cstdio>
#include <map>
#include <utility>

namespace engine::log {

namespace {
thread_local Capture* capture = nullptr;
thread_local bool infoEnabled = true;
thread_local int failures = 0;

// How often each failure came since the log or the capture began.
using Times = std::map<std::string, int, std::less<>>;
thread_local Times failureTimes;
constexpr std::size_t kMostKinds = 1000;  // then it begins anew: a text may hold what another device sent

// Needs a number above 0, since 0 would divide forever. 100 shrinks to 1 and passes; 20 stops at 2
// and doesn't.
bool isPowerOfTen(int number) {
    while (number % 10 == 0) number /= 10;
    return number == 1;
}
}  // namespace

void writeLine(bool isError, std::string_view text) {
    if (capture) {
        capture->lines_.push_back({isError, std::string(text)});
        return;
    }
    // The precision bounds the print, as a string_view need not end in a zero byte.
    std::fprintf(stderr, "%.*s\n", static_cast<int>(text.size()), text.data());
}

void writeInfo(std::string_view text) {
    if (infoEnabled) writeLine(false, text);
}

void writeError(std::string_view text) { writeLine(true, text); }

void setInfoEnabled(bool enabled) { infoEnabled = enabled; }
bool isInfoEnabled() { return infoEnabled; }

void failure(std::string_view place, std::string_view what) {
    ++failures;
    std::string line = join("failed: ", place, ": ", what);
    // Clearing comes before the insertion, so the map never exceeds its limit; known failures then
    // count from 1 and are written again.
    if (failureTimes.size() >= kMostKinds) failureTimes.clear();
    const int times = ++failureTimes[line];
    if (!isPowerOfTen(times)) return;
    if (times > 1) line += join(" (", times, " times)");
    error(line);
}

int failureCount() { return failures; }

// Captures nest: each remembers the one before and its switch, so they must end in reverse order.
// failureCount() runs on.
Capture::Capture() : outer_(std::exchange(capture, this)), infoBefore_(std::exchange(infoEnabled, true)) {
    failureTimes.clear();
}

Capture::~Capture() {
    capture = outer_;
    infoEnabled = infoBefore_;
}

int Capture::count(std::string_view part) const {
    int n = 0;
    for (const Line& line : lines_) n += line.text.find(part) != std::string::npos;
    return n;
}

}  // namespace engine::log
