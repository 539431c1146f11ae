#pragma once
// The page that browsers play on: the files of one folder, held in memory.
#include <map>
#include <string>

#include "engine/base/Files.h"
#include "online/sockets/Http.h"

namespace server {

class Site {
public:
    Site() = default;
    explicit Site(const engine::files::Path& folder);  // throws a std::runtime_error when there is no page in it
    // The answer to a GET; 404 where there is no such file.
    online::HttpMessage answer(const std::string& path) const;

private:
    std::map<std::string, std::string> files_;  // by "/name"
};

}  // namespace server
