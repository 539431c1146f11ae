#pragma once
#include <string>
#include <string_view>

namespace online {

// "https://play.example.org:8443/path". Plain "http://" goes no further than this machine.
struct Address {
    bool isSecret = true;  // https
    std::string host, port, path;
    std::string name;  // host and port as a request names them

    static Address of(std::string_view text);  // throws a std::runtime_error that says what is wrong
};

}  // namespace online
