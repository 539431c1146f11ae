/*
 * Answers requests for the files of the browser page from memory. The constructor reads the folder
 * into files_, and answer() looks a name up there, goes to the disk only for an unknown name with
 * a hash in it, and then picks the headers, the packed or plain bytes and the range. An empty
 * File::date marks a file whose name changes with its content, and it decides how long browsers
 * may keep it. Contents are shared pointers, so an answer on its way holds its bytes by itself.
 */
#include "server/sockets/Site.h"

#include <algorithm>
#include <cstdio>
#include <optional>
#include <stdexcept>

#include "engine/base/Text.h"
#include "online/wire/Address.h"

namespace files = engine::files;

namespace server {

namespace {

// The answer also says nosniff, so a browser won't guess a better type: an ending that is missing
// here arrives as plain bytes, and a script or style of that kind wouldn't run.
std::string typeOf(const std::string& path) {
    const std::pair<const char*, const char*> kTypes[] = {{".html", "text/html; charset=utf-8"},
                                                          {".js", "text/javascript; charset=utf-8"},
                                                          {".css", "text/css; charset=utf-8"},
                                                          {".json", "application/json"},
                                                          {".wasm", "application/wasm"},
                                                          {".webmanifest", "application/manifest+json"},
                                                          {".png", "image/png"},
                                                          {".webp", "image/webp"},
                                                          {".jpg", "image/jpeg"},
                                                          {".svg", "image/svg+xml"},
                                                          {".ico", "image/x-icon"}};
    for (const auto& [ending, type] : kTypes)
        if (path.ends_with(ending)) return type;
    return "application/octet-stream";
}

// "brakmoor.1a2b3c4d.wasm" is named after what it holds.
bool hasHash(const std::string& name) {
    // The part before the ending must have at least 8 characters, all lower-case hex digits.
    // "index.html" has too few parts, and in "app.min.js" the "min" is too short.
    const auto parts = engine::split(name, '.');
    return parts.size() > 2 && parts[parts.size() - 2].size() >= 8 &&
           parts[parts.size() - 2].find_first_not_of("0123456789abcdef") == std::string::npos;
}

std::string httpDate(engine::DateTime time) {
    constexpr const char* kDays[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    constexpr const char* kMonths[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                       "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    char text[40];
    std::snprintf(text, sizeof text, "%s, %02d %s %04d %02d:%02d:%02d GMT", kDays[time.weekday()], time.day(),
                  kMonths[time.month() - 1], time.year(), time.hour(), time.minute(), time.second());
    return text;
}

bool takesGzip(const online::HttpMessage& request) {
    const std::string forms = engine::lowerCase(request.field("Accept-Encoding"));
    const auto gzip = online::listed(forms, ',', "gzip");
    // "gzip;q=0" means that the client refuses it, while "gzip;q=0.5" has another end and counts
    // as a yes.
    return gzip && !gzip->ends_with("q=0");
}

struct Part {
    std::size_t from = 0, to = 0;  // as in the file, the end excluded
};

// "bytes=1000-1999", "bytes=1000-", or "bytes=-1000" for the end of the file. Nothing where the answer is the whole
// file, as it always may be.
std::optional<Part> partOf(const online::HttpMessage& request, std::size_t size, const std::string& date) {
    const std::string range = request.field("Range"), unchanged = request.field("If-Range");
    // If-Range names the date of the copy of which the client already holds a piece. If it differs
    // from ours, the whole file goes out, because pieces of two versions don't fit together. A
    // file without a date matches no If-Range.
    if (!range.starts_with("bytes=") || range.size() > 50 || (!unchanged.empty() && unchanged != date)) return {};
    const auto ends = engine::split(range.substr(6), '-');
    // Several ranges in one request, as in "bytes=0-9,20-29", fail here because of the comma and
    // get the whole file.
    if (ends.size() != 2 || range.find_first_not_of("0123456789-", 6) != range.npos) return {};
    const auto first = engine::parseInt(ends[0]), last = engine::parseInt(ends[1]);
    // A lone "-" gives no number at all, and an end that has digits but no value couldn't be
    // parsed; both get the whole file.
    if ((!first && !last) || (!first && !ends[0].empty()) || (!last && !ends[1].empty())) return {};
    // Counted from the end: of 5000 bytes "-1000" gives 4000 to 5000, and a count beyond the size
    // gives everything.
    if (!first) return Part{size - std::min(size, static_cast<std::size_t>(*last)), size};
    if (last && *last < *first) return {};
    // The request includes its last byte and Part doesn't: "1000-1999" becomes 1000 to 2000. An
    // end behind the file is cut to its size; a start behind it stays, and answer() turns it into
    // a 416.
    return Part{static_cast<std::size_t>(*first), last ? std::min(size, static_cast<std::size_t>(*last) + 1) : size};
}

// " wss://eu.example.org" for "eu=https://eu.example.org": the page has nothing but its play line there.
std::string linesTo(const std::string& regions) {
    std::string lines;
    for (const std::string& region : engine::split(regions, ';')) try {
            // Without a "=" find() gives npos, and npos + 1 is 0, so the whole entry is taken as
            // the address.
            const auto address = online::Address::of(region.substr(region.find('=') + 1));
            // In this header a comma would begin another policy, and quotes belong to keywords
            // such as 'self'.
            if (address.name.find_first_of("'\",") == std::string::npos)
                lines += (address.isSecret ? " wss://" : " ws://") + address.name;
        } catch (const std::exception&) {
            // No page can go there, and the devices say so.
        }
    return lines;
}

// The page lives by its own files alone, and in no other page.
std::string policy(const std::string& regions) {
    // What isn't listed falls under default-src 'none'. 'wasm-unsafe-eval' lets WebAssembly be
    // compiled without allowing eval() for scripts. The regions come right behind connect-src
    // 'self', each with its own blank in front.
    return engine::join(
        "default-src 'none'; script-src 'self' 'wasm-unsafe-eval'; style-src 'self'; img-src 'self'; "
        "connect-src 'self'",
        linesTo(regions),
        "; media-src 'self'; worker-src 'self'; font-src 'self'; manifest-src 'self'; base-uri 'none'; "
        "form-action 'none'; frame-ancestors 'none'");
}

constexpr const char *kLast = "last", *kPage = "/index.html";

void insertBehind(std::string& text, std::string_view place, const std::string& added) {
    if (const std::size_t at = text.find(place); at != text.npos) text.insert(at + place.size(), added);
}

// "?meet" and "?meet=anna", as page.js has it.
bool isInvitation(const std::string& path) {
    // The added blank makes text[at + 4] exist even when "meet" is the end, and the search starts
    // at 1 so that text[at - 1] exists. "?meeting" is no invitation, because a letter follows.
    const std::string text = engine::lowerCase(path) + ' ';
    for (std::size_t at = text.find("meet", 1); at != text.npos; at = text.find("meet", at + 1))
        if (std::string_view("?&;").find(text[at - 1]) != std::string_view::npos &&
            !(text[at + 4] >= 'a' && text[at + 4] <= 'z'))
            return true;
    return false;
}

// The page as a messenger reads it, which shows title and picture in place of the link.
std::string introduced(std::string page, const std::string& address, const std::string& path) {
    // The address goes in front of the picture's name, so the page must give that name without a
    // leading slash. A page without this very tag stays as it is.
    if (!address.empty()) insertBehind(page, R"(<meta property="og:image" content=")", address + '/');
    if (isInvitation(path)) insertBehind(page, R"(<meta property="og:title" content="Brakmoor)", ": fight me!");
    return page;
}

}  // namespace

Site::Site(const engine::files::Path& folder) : folder_(folder) {
    addAll(folder, "/");
    if (!files_.contains(kPage)) throw std::runtime_error("there is no page in " + folder.string());
}

// The files of a folder come before its subfolders, and a name that is already there is not
// replaced. So the page at the top is the current one and not that of `last`, whose files get the
// same paths as those at the top.
void Site::addAll(const files::Path& folder, const std::string& path) {
    for (const std::string& name : files::list(folder))
        if (!name.ends_with(".gz") && !files_.contains(path + name)) add(folder, path, name);
    for (const std::string& name : files::folders(folder))
        addAll(folder / name, path == "/" && name == kLast ? path : path + name + "/");
}

void Site::add(const files::Path& folder, const std::string& path, const std::string& name) {
    auto content = files::read(folder / name);
    if (!content) return;
    // The entry is made only after the read has succeeded, because findNew() takes its presence as
    // success.
    File& file = files_[path + name];
    file.content = std::make_shared<std::string>(std::move(*content));
    if (!hasHash(name)) file.date = httpDate(files::lastWrite(folder / name));
    // One that was made before the file holds something else.
    const files::Path packed = folder / (name + ".gz");
    if (!files::exists(packed) || files::lastWrite(packed) < files::lastWrite(folder / name)) return;
    if (auto bytes = files::read(packed)) file.packed = std::make_shared<std::string>(std::move(*bytes));
}

bool Site::findNew(const std::string& path) {
    const std::string name = path.substr(std::min<std::size_t>(path.size(), 1));
    // Without a slash the name can't lead out of the folder, and with a hash it can't be a file
    // that changes under its name, such as the page itself.
    if (folder_.empty() || name.find('/') != name.npos || !hasHash(name)) return false;
    add(folder_, "/", name);
    return files_.contains(path);
}

Site::Answer Site::answer(const std::string& path, const online::HttpMessage& request, const std::string& regions,
                          const std::string& address) {
    const std::string asked = path.substr(0, path.find('?')), name = asked == "/" ? kPage : asked;
    auto found = files_.find(name);
    if (found == files_.end() && findNew(name)) found = files_.find(name);
    Answer answer;
    answer.head.fields = {{"X-Content-Type-Options", "nosniff"}};
    if (found == files_.end()) {
        answer.head.status = name == "/favicon.ico" ? 204 : 404;  // every browser asks for that one
        return answer;
    }
    // This is a copy, so the page can be changed for one request while files_ keeps the original.
    // Its packed form is dropped, since that lacks the inserted texts.
    File file = found->second;
    if (name == kPage) file = {std::make_shared<std::string>(introduced(*file.content, address, path)), {}, file.date};
    const bool isPacked = file.packed && takesGzip(request);
    answer.head.status = 200;
    answer.head.fields.insert(
        answer.head.fields.end(),
        {{"Content-Type", typeOf(found->first)},
         {"Content-Security-Policy", policy(regions)},
         {"Cache-Control", file.date.empty() ? "public, max-age=31536000, immutable" : "no-cache"}});
    if (!file.date.empty()) answer.head.fields.emplace_back("Last-Modified", file.date);
    // Said with the plain form too, or a cache on the way could give one client's form to another
    // who can't read it.
    if (file.packed) answer.head.fields.emplace_back("Vary", "Accept-Encoding");
    if (isPacked) answer.head.fields.emplace_back("Content-Encoding", "gzip");
    answer.file.content = isPacked ? file.packed : file.content;
    // Ranges count the bytes of the plain file, so a packed answer offers none.
    if (isPacked) return answer;
    answer.head.fields.emplace_back("Accept-Ranges", "bytes");
    const std::size_t size = answer.file.size();
    const auto part = partOf(request, size, file.date);
    if (!part) return answer;
    const bool isThere = part->from < size;
    answer.head.status = isThere ? 206 : 416;
    answer.head.fields.emplace_back(
        "Content-Range",
        isThere ? engine::join("bytes ", part->from, '-', part->to - 1, '/', size) : engine::join("bytes */", size));
    answer.file = isThere ? online::Stream::File{file.content, part->from, part->to} : online::Stream::File{};
    return answer;
}

}  // namespace server
