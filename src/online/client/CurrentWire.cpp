#include "online/client/CurrentWire.h"

namespace online {

engine::files::Path folderOf(const engine::World& world) {
    engine::files::Path folder = world.dataFolder().lexically_normal();
    if (!folder.has_filename()) folder = folder.parent_path();  // "saves/"
    folder += "-online";
    return folder;
}

}  // namespace online
