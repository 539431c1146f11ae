#include "engine/base/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <cstring>

#include "engine/base/FileChanges.h"
#include "engine/base/Text.h"

namespace engine::files {

namespace fs = std::filesystem;

bool exists(const Path& path) {
    std::error_code ignored;
    return fs::exists(path, ignored);
}

bool makeFolder(const Path& path) {
    std::error_code error;
    fs::create_directories(path, error);
    return !error && fs::is_directory(path, error);
}

namespace {
std::vector<std::string> names(const Path& path, bool wantFolders) {
    std::vector<std::string> found;
    std::error_code error;
    for (fs::directory_iterator i(path, error), end; !error && i != end; i.increment(error)) {
        std::error_code ignored;
        if (i->is_directory(ignored) == wantFolders) found.push_back(i->path().filename().string());
    }
    std::sort(found.begin(), found.end());
    return found;
}

// The file itself where the path is a symbolic link, also while there is none yet.
Path behindLinks(const Path& path) {
    Path file = path;
    std::error_code error;
    for (int links = 0; links < 40 && fs::is_symlink(file, error); ++links)
        file = file.parent_path() / fs::read_symlink(file, error);
    return file;
}

void tellChange(const Path& path) {
    if (onChange) onChange(path);
}

struct Descriptor {
    int fd;
    ~Descriptor() {
        if (fd >= 0) ::close(fd);
    }
};
}  // namespace

std::vector<std::string> folders(const Path& path) { return names(path, true); }
std::vector<std::string> list(const Path& path) { return names(path, false); }

std::optional<std::string> read(const Path& path) {
    Descriptor file{::open(path.c_str(), O_RDONLY | O_CLOEXEC)};
    struct stat info {};
    if (file.fd < 0 || ::fstat(file.fd, &info) != 0 || !S_ISREG(info.st_mode)) return std::nullopt;
    std::string content(static_cast<std::size_t>(info.st_size), '\0');
    std::size_t done = 0;
    while (done < content.size()) {
        ssize_t n = ::read(file.fd, content.data() + done, content.size() - done);
        if (n < 0 && errno == EINTR) continue;
        if (n < 0) return std::nullopt;
        if (n == 0) break;
        done += static_cast<std::size_t>(n);
    }
    content.resize(done);
    return content;
}

int& diskWaits() {
    thread_local int waits = 0;
    return waits;
}

bool write(const Path& name, std::string_view content, std::string* error) {
    const Path path = behindLinks(name);
    ++diskWaits();
    static std::atomic<unsigned> counter{0};
    Path temporary = path;
    temporary += join(".", ::getpid(), "-", counter++, ".new");
    auto failed = [&](const char* what) {
        if (error) *error = join(what, ": ", std::strerror(errno));
        ::unlink(temporary.c_str());
        return false;
    };
    const auto open = [&] { return ::open(temporary.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0644); };
    {
        Descriptor file{open()};
        if (file.fd < 0 && errno == EEXIST) {  // a crash may have left one, and process numbers repeat
            ::unlink(temporary.c_str());
            file.fd = open();
        }
        if (file.fd < 0) return failed("open");
        while (!content.empty()) {
            ssize_t n = ::write(file.fd, content.data(), content.size());
            if (n < 0 && errno == EINTR) continue;
            if (n <= 0) return failed("write");
            content.remove_prefix(static_cast<std::size_t>(n));
        }
        if (::fsync(file.fd) != 0) return failed("flush");
    }
    if (::rename(temporary.c_str(), path.c_str()) != 0) return failed("rename");
    Path folder = path.parent_path();
    Descriptor parent{::open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)};
    if (parent.fd >= 0) ::fsync(parent.fd);  // the new name itself must survive a power cut too
    tellChange(path);
    return true;
}

bool copy(const Path& from, const Path& to) {
    auto content = read(from);
    return content && write(to, *content);
}

bool rename(const Path& from, const Path& to) {
    std::error_code error;
    fs::rename(from, to, error);
    tellChange(from);
    tellChange(to);
    return !error;
}

bool remove(const Path& path) {
    std::error_code error;
    if (!fs::remove(path, error) || error) return false;
    tellChange(path);
    return true;
}

bool removeTree(const Path& path, const Path& root) {
    std::error_code error;
    // The folder's own name is taken as it stands: a link is removed, never followed.
    Path inside = fs::weakly_canonical(path.parent_path(), error) / path.filename();
    Path relative = inside.lexically_relative(fs::weakly_canonical(root, error));
    if (error || relative.empty() || relative == "." || *relative.begin() == "..") return false;
    fs::remove_all(inside, error);
    tellChange(inside);
    return !error;
}

DateTime lastWrite(const Path& path) {
    struct stat info {};
    if (::stat(path.c_str(), &info) != 0) return DateTime::of(1601, 1, 1, 0, 0, 0, DateTimeKind::UTC);
    DateTime epoch = DateTime::of(1970, 1, 1, 0, 0, 0, DateTimeKind::UTC);
    return epoch + TimeSpan{info.st_mtim.tv_sec * kTicksPerSecond + info.st_mtim.tv_nsec / 100};
}

TemporaryFolder::TemporaryFolder() {
    std::error_code ignored;
    std::string name = (fs::temp_directory_path(ignored) / "engine-XXXXXX").string();
    if (::mkdtemp(name.data())) path_ = name;
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code ignored;
    if (!path_.empty()) fs::remove_all(path_, ignored);
}

}  // namespace engine::files
