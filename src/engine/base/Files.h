#pragma once
// Files and folders. Every write replaces the old file in one move, so that a crash, a full disk or a pulled plug
// leaves either the old content or the new one.
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/DateTime.h"

namespace engine::files {

using Path = std::filesystem::path;

bool exists(const Path& path);
bool makeFolder(const Path& path);
std::vector<std::string> folders(const Path& path);  // names of the folders in it, sorted
std::vector<std::string> list(const Path& path);     // names of the files in it, sorted
std::optional<std::string> read(const Path& path);
// False with the reason in `error`, if asked for; the old file is then untouched.
bool write(const Path& path, std::string_view content, std::string* error = nullptr);
bool copy(const Path& from, const Path& to);  // replaces what is there
bool rename(const Path& from, const Path& to);
bool remove(const Path& path);
// Deletes a folder with all in it, but only inside `root`, and never what a link points to.
bool removeTree(const Path& path, const Path& root);
DateTime lastWrite(const Path& path);  // UTC; a missing file gives the year 1601
// How often this thread has waited for the disk to take a file. While a player sees things move it must not.
int& diskWaits();

// A new empty folder of its own that goes with the object. Tests, pictures and benchmarks keep their data there.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;
    const Path& path() const { return path_; }

private:
    Path path_;
};

}  // namespace engine::files
