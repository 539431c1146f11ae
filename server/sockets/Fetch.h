#pragma once
#include <optional>
#include <string>

namespace server {

// Asks a web service and waits for its answer, 10 s at most; nothing unless that is a success. Reads https addresses,
// with certificate and host name checked, and http ones of this machine. With a form it is a POST.
std::optional<std::string> fetch(const std::string& address, const std::string& form = "",
                                 const std::string& authorization = "");

}  // namespace server
