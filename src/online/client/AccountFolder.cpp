#include "online/client/AccountFolder.h"

#include <unistd.h>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "online/client/AuthenticationController.h"

namespace fs = std::filesystem;
namespace files = engine::files;
using files::Path;

namespace online {

namespace {

constexpr const char* kTaken = "taken";  // marks a folder that was copied and could not be removed

bool copyTree(const Path& from, const Path& to) {
    if (!files::makeFolder(to)) return false;
    for (const std::string& name : files::list(from))
        if (!files::copy(from / name, to / name)) return false;
    for (const std::string& name : files::folders(from))
        if (!copyTree(from / name, to / name)) return false;
    return true;
}

struct Account {  // as far as it says who it belongs to
    FirebaseUser User;
    FIELDS(User)
};

bool isGuests(const Path& folder) {
    const auto account = engine::json::fromText<Account>(files::read(folder / "account").value_or(""));
    return !account || account->User.IsAnonymous;
}

bool isWaiting(const Path& folder) {
    std::error_code none;
    return !fs::is_empty(folder, none) && !none && !files::exists(folder / kTaken);
}

// At every moment there is a whole account, in the one place or the other. It can't be moved to another disk, or out of
// a folder in which nothing may be changed; then it is copied.
bool move(const Path& from, const Path& to) {
    if (files::rename(from, to)) return true;
    const Path copy = to.string() + ".new", root = to.parent_path();
    files::removeTree(copy, root);  // of a time that was cut off
    std::error_code failure;
    if (!copyTree(from, copy)) return false;
    fs::permissions(copy, fs::perms::owner_all, failure);
    if (failure || !files::rename(copy, to)) return false;
    files::write(from / kTaken, "");
    files::removeTree(from, from.parent_path());
    return true;
}

Path find(const engine::World& world) {
    Path saves = world.dataFolder().lexically_normal();
    if (!saves.has_filename()) saves = saves.parent_path();  // "saves/"
    const Path folder = saves / "online", beside = saves.string() + "-online";
    if (!isWaiting(beside)) return folder;
    if (files::exists(folder)) {
        // An earlier version makes a new guest there, who takes nobody's place.
        if (isGuests(beside)) return folder;
        // Somebody has put it there. The account that is in use goes aside whole, so that the two never mix.
        if (::access(beside.c_str(), W_OK) != 0) return folder;  // it would come back every time
        Path aside;
        for (int i = 1; aside.empty() || files::exists(aside); ++i) aside = engine::join(folder.string(), ".", i);
        if (!files::rename(folder, aside)) return folder;
        engine::log::info("Another account was put beside the saved games; the last one lies in ", aside.string());
    }
    return move(beside, folder) ? folder : beside;
}

struct Found {
    Path path;
};

}  // namespace

// Looked for once: whatever is put there later may not be whole yet.
const Path& folderOf(engine::World& world) {
    Path& found = world.part<Found>().path;
    if (found.empty()) found = find(world);
    return found;
}

bool writeSecret(engine::World& world, const std::string& name, std::string_view content) {
    // Nobody else may look into the folder from the start, so the file is never open to anybody.
    const Path& folder = folderOf(world);
    std::error_code failure;
    fs::create_directories(folder, failure);
    if (!failure) fs::permissions(folder, fs::perms::owner_all, failure);
    std::string error = failure.message();
    if (!failure && files::write(folder / name, content, &error)) {
        fs::permissions(folder / name, fs::perms::owner_read | fs::perms::owner_write, failure);
        if (!failure) return true;
        error = failure.message();
    }
    engine::log::error("The file ", name, " of the online service is not saved: ", error);
    return false;
}

}  // namespace online
