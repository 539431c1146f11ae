#pragma once
#include <fcntl.h>
#include <unistd.h>

namespace platform {

// While it lives, nothing appears on the error output: system libraries that look for a display or a sound device
// complain there at length, and we say the same in one line.
class Quiet {
public:
    Quiet() : before_(dup(STDERR_FILENO)) {
        int nowhere = open("/dev/null", O_WRONLY);
        dup2(nowhere, STDERR_FILENO);
        close(nowhere);
    }
    ~Quiet() {
        dup2(before_, STDERR_FILENO);
        close(before_);
    }
    Quiet(const Quiet&) = delete;
    Quiet& operator=(const Quiet&) = delete;

private:
    int before_;
};

}  // namespace platform
