#pragma once
// The page that browsers play on: the files of one folder, held in memory. Beside its own it offers those of the last
// version, which lie in the folder `last`: some players still have that page open. Those of the next one may lie there
// already, and another process offer its page: they are read when somebody asks for them.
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
    // `regions`: the setting that names other services, with whom the page may play too. `address`: by which this one
    // is known, "https://play.example.org", for messengers, who take a picture by its whole address alone.
    Answer answer(const std::string& path, const online::HttpMessage& request, const std::string& regions,
                  const std::string& address);

private:
    struct File {
        std::shared_ptr<const std::string> content, packed;  // packed: with gzip, or null
        // When it was written, for a page that wants to know whether there is a newer one; empty for what never changes
        // under its name.
        std::string date;
    };
    void addAll(const engine::files::Path& folder, const std::string& path);
    void add(const engine::files::Path& folder, const std::string& path, const std::string& name);
    bool findNew(const std::string& path);

    engine::files::Path folder_;
    std::map<std::string, File> files_;  // by "/name"
};

}  // namespace server
