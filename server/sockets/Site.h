#pragma once
// The page that browsers play on: the files of one folder, held in memory.
#include <map>
#include <memory>
#include <string>

#include "engine/base/Files.h"
#include "online/sockets/Http.h"
#include "online/sockets/Stream.h"

namespace server {

class Site {
public:
    struct Answer {
        online::HttpMessage head;  // its body stays empty
        online::Stream::File file;
    };

    Site() = default;
    explicit Site(const engine::files::Path& folder);  // throws a std::runtime_error when there is no page in it
    Answer answer(const std::string& path, const online::HttpMessage& request) const;

private:
    struct File {
        std::shared_ptr<const std::string> content, packed;  // packed: with gzip, or null
        bool isForEver = false;                              // what stands under this name never changes
    };
    void add(const engine::files::Path& folder, const std::string& path);

    std::map<std::string, File> files_;  // by "/name"
};

}  // namespace server
