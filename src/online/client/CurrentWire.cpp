#include "online/client/CurrentWire.h"

#include "engine/base/Log.h"

namespace online {

engine::files::Path folderOf(const engine::World& world) {
    engine::files::Path folder = world.dataFolder().lexically_normal();
    if (!folder.has_filename()) folder = folder.parent_path();  // "saves/"
    folder += "-online";
    return folder;
}

bool writeSecret(const engine::World& world, const std::string& name, std::string_view content) {
    namespace fs = std::filesystem;
    // Nobody else may look into the folder from the start, so the file is never open to anybody.
    const fs::path folder = folderOf(world);
    std::error_code failure;
    fs::create_directories(folder, failure);
    if (!failure) fs::permissions(folder, fs::perms::owner_all, failure);
    std::string error = failure.message();
    if (!failure && engine::files::write(folder / name, content, &error)) {
        fs::permissions(folder / name, fs::perms::owner_read | fs::perms::owner_write, failure);
        if (!failure) return true;
        error = failure.message();
    }
    engine::log::error("The file ", name, " of the online service is not saved: ", error);
    return false;
}

}  // namespace online
