#include "server/sockets/Site.h"

#include <stdexcept>

namespace server {

namespace {
std::string typeOf(const std::string& path) {
    const std::pair<const char*, const char*> kTypes[] = {{".html", "text/html; charset=utf-8"},
                                                          {".js", "text/javascript; charset=utf-8"},
                                                          {".css", "text/css"},
                                                          {".wasm", "application/wasm"},
                                                          {".png", "image/png"},
                                                          {".svg", "image/svg+xml"}};
    for (const auto& [ending, type] : kTypes)
        if (path.ends_with(ending)) return type;
    return "application/octet-stream";
}
}  // namespace

Site::Site(const engine::files::Path& folder) {
    for (const std::string& name : engine::files::list(folder))
        if (auto content = engine::files::read(folder / name)) files_["/" + name] = std::move(*content);
    if (!files_.contains("/index.html")) throw std::runtime_error("there is no page in " + folder.string());
}

online::HttpMessage Site::answer(const std::string& path) const {
    const std::string name = path.substr(0, path.find('?'));
    const auto file = files_.find(name == "/" ? "/index.html" : name);
    online::HttpMessage answer;
    answer.status = file == files_.end() ? 404 : 200;
    if (file == files_.end()) return answer;
    answer.fields = {{"Content-Type", typeOf(file->first)}, {"Cache-Control", "no-cache"}};
    answer.body = file->second;
    return answer;
}

}  // namespace server
