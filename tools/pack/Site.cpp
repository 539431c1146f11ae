/*
 * Turns a set of files that name each other into a folder of hashed names. writeSite takes the
 * files in order of dependence: a text is written once the files it mentions have their final
 * names, which are put into it before its own hash is taken. A change in one file therefore
 * changes the names of those that refer to it, up to the pages.
 */
#include "tools/pack/Site.h"

#include <zlib.h>

#include <algorithm>
#include <cstdio>
#include <set>
#include <stdexcept>

#include "bake/Job.h"
#include "engine/base/Text.h"

namespace {
using namespace engine;

bool isText(const std::string& name) {
    constexpr const char* kTexts[] = {".html", ".js", ".css", ".json", ".texts"};
    return std::ranges::any_of(kTexts, [&](const char* ending) { return name.ends_with(ending); });
}
bool packsWell(const std::string& name) { return isText(name) || name.ends_with(".wasm"); }

std::string gzipped(const std::string& content) {
    // zlib's window bits: 15 is the largest window, and 16 more asks for a gzip head in place of
    // zlib's own.
    constexpr int kWithGzipHead = 15 + 16;
    z_stream stream{};
    deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, kWithGzipHead, 9, Z_DEFAULT_STRATEGY);
    // deflateBound gives the most that the packed content can take, so one call with Z_FINISH is
    // enough and no loop is needed. The string is cut to the true length afterwards.
    std::string out(deflateBound(&stream, content.size()) + 32, '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(content.data()));
    stream.avail_in = static_cast<uInt>(content.size());
    stream.next_out = reinterpret_cast<Bytef*>(out.data());
    stream.avail_out = static_cast<uInt>(out.size());
    deflate(&stream, Z_FINISH);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    return out;
}

// Puts 16 hex digits before the last dot, so "icon.png" becomes "icon.<hash>.png" and keeps its
// ending. The name must have a dot.
std::string withHash(const std::string& name, const std::string& content) {
    char hash[17];
    std::snprintf(hash, sizeof hash, "%016llx", static_cast<unsigned long long>(hashOf(content)));
    const std::size_t dot = name.rfind('.');
    return join(name.substr(0, dot), ".", hash, name.substr(dot));
}

// Where a name stands as a whole, between quotes.
std::size_t mention(const std::string& text, const std::string& name, std::size_t from = 0) {
    for (std::size_t at = from; (at = text.find(name, at)) != text.npos; ++at) {
        // The ends of the text count as spaces, so a name there is no mention. In 'data.js' the
        // name "a.js" is passed over, as a letter stands before it.
        const char before = at ? text[at - 1] : ' ',
                   after = at + name.size() < text.size() ? text[at + name.size()] : ' ';
        if ((before == '"' || before == '\'') && after == before) return at;
    }
    return text.npos;
}
}  // namespace

void writeSite(const Site& site, const files::Path& folder) {
    Site rest = site;
    std::map<std::string, std::string> names;
    std::set<std::string> written;
    auto write = [&](const std::string& name, const std::string& content) {
        written.insert(name);
        if (files::read(folder / name) != content && !files::write(folder / name, content))
            throw std::runtime_error(join("cannot write ", (folder / name).string()));
    };
    files::makeFolder(folder);
    while (!rest.empty()) {
        // Next comes who speaks of nobody that has no name yet.
        auto next = std::ranges::find_if(rest, [&](const auto& file) {
            // Files that aren't texts are ready at once. A text waits while another file that it
            // mentions is still in rest; its own name doesn't hold it up.
            return !isText(file.first) || std::ranges::none_of(rest, [&](const auto& other) {
                return other.first != file.first && mention(file.second, other.first) != std::string::npos;
            });
        });
        // Each of those left waits for another, so no order exists in which their hashes could be
        // taken.
        if (next == rest.end()) throw std::runtime_error(join(rest.begin()->first, " and others speak of each other"));
        auto [name, content] = *next;
        rest.erase(next);
        if (isText(name))
            for (const auto& [plain, hashed] : names)
                for (std::size_t at = 0; (at = mention(content, plain, at)) != content.npos; at += hashed.size())
                    content.replace(at, plain.size(), hashed);
        // Pages keep the address that others know.
        const std::string hashed = name.ends_with(".html") ? name : withHash(name, content);
        names[name] = hashed;
        // The size is that of the final content before gzip: with 1500 bytes, "size of app.wasm"
        // in quotes becomes "1500", and the quotes stay.
        names["size of " + name] = std::to_string(content.size());
        write(hashed, content);
        if (packsWell(name)) write(hashed + ".gz", gzipped(content));
    }
    // Last, so that a failed write, which throws, leaves the files of the earlier site in place.
    for (const std::string& old : files::list(folder))
        if (!written.contains(old)) files::remove(folder / old);
}
