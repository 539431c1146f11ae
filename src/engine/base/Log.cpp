#include "engine/base/Log.h"

#include <cstdio>
#include <utility>

namespace engine::log {

namespace {
thread_local Capture* capture = nullptr;
thread_local bool infoEnabled = true;
thread_local int failures = 0;
}  // namespace

void writeLine(bool isError, std::string_view text) {
    if (capture) {
        capture->lines_.push_back({isError, std::string(text)});
        return;
    }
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
    error("failed: ", place, ": ", what);
}

int failureCount() { return failures; }

Capture::Capture() : outer_(std::exchange(capture, this)), infoBefore_(std::exchange(infoEnabled, true)) {}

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
