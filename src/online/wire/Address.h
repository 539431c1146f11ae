#pragma once
#include <string>
#include <string_view>

namespace online {

// Whether it is an address of this machine, or of a network at home; nobody else can have one.
bool isPrivate(const std::string& host);

// "https://play.example.org:8443/path". Plain "http://" goes no further than the own network.
struct Address {
    bool isSecret = true;  // https
    std::string host, port, path;
    std::string name;  // host and port as a request names them

    static Address of(std::string_view text);  // throws a std::runtime_error that says what is wrong
};

}  // namespace online
