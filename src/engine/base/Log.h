#pragma once
// The one log channel. Lines are written exactly as given.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Text.h"

namespace engine::log {

struct Line {
    bool isError;
    std::string text;
};

void writeInfo(std::string_view text);
void writeError(std::string_view text);

// Everything given is joined to one line; numbers and flags read as text(…) writes them.
template <class... Parts>
void info(const Parts&... parts) {
    writeInfo(join(parts...));
}
template <class... Parts>
void error(const Parts&... parts) {
    writeError(join(parts...));
}

// One switch silences information; errors are never silent.
void setInfoEnabled(bool enabled);
bool isInfoEnabled();

// A failure that was caught where it happened: counted, and logged as an error with its place. What fails again and
// again, as in every frame, is written the first, 10th, 100th... time.
void failure(std::string_view place, std::string_view what);
int failureCount();

// Collects this thread's lines while it lives, instead of printing them, and starts with information switched on.
// Tests read them.
class Capture {
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;
    Capture& operator=(const Capture&) = delete;

    const std::vector<Line>& lines() const { return lines_; }
    int count(std::string_view part) const;  // lines that contain the part
    bool contains(std::string_view part) const { return count(part) > 0; }
    void clear() { lines_.clear(); }

private:
    friend void writeLine(bool, std::string_view);
    std::vector<Line> lines_;
    Capture* outer_;
    bool infoBefore_;
};

}  // namespace engine::log
