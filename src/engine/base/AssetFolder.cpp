/*
 * Looks for the two data folders once per process, by climbing from the program's own place, and
 * keeps the answers.
 */
#include "engine/base/AssetFolder.h"

#include "engine/base/Log.h"

namespace engine {

namespace {
files::Path findAbove(const char* name, const char* marker) {
    std::error_code ignored;
    files::Path program = std::filesystem::read_symlink("/proc/self/exe", ignored);
    for (files::Path folder = program.parent_path();; folder = folder.parent_path()) {
        if (files::exists(folder / name / marker)) return folder / name;
        // The root is its own parent, and so is an empty path, which is what a failed read_symlink
        // leaves.
        if (folder == folder.parent_path()) break;
    }
    log::error("no folder ", name, " above ", program.string());
    return name;
}
}  // namespace

const files::Path& assetFolder() {
    static const files::Path folder = findAbove("assets", "ScriptableObject");
    return folder;
}

const files::Path& bakedFolder() {
    // The marker "." asks only that the folder itself exists.
    static const files::Path folder = findAbove("baked", ".");
    return folder;
}

bool& bakedFilesCome() {
    static bool come = false;
    return come;
}

}  // namespace engine
