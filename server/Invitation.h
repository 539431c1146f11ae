#pragma once
// Tells people where they can play.
#include <string>
#include <vector>

namespace server {

struct Invitation {
    std::string listen;  // the address that the service has been given
    int port = 0;
    bool isSecret = false, isHome = false, hasPage = false;
    std::vector<std::string> names;

    void print() const;  // with a code for phones to scan
};

}  // namespace server
