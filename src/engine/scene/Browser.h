#pragma once
#include <functional>
#include <string>

namespace engine {

// The player's web browser; one part of each world. Without a platform that has one, nothing opens.
class Browser {
public:
    std::function<void(const std::string&)> opener;  // from the platform

    // False with one line for anything but an https address; an empty one is no fault and does nothing.
    bool open(const std::string& address) const;
};

}  // namespace engine
