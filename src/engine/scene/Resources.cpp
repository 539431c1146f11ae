/*
 * Hands out resources by kind and path, calling the kind's loader on the first request. Loaders
 * are shared by the whole process, results belong to one store. A null result is remembered too,
 * while StillComing removes the entry so that the next request tries again.
 */
#include "engine/scene/Resources.h"

#include "engine/base/Log.h"
#include "engine/scene/StillComing.h"

namespace engine {

std::vector<Resources::Loader>& Resources::loaders() {
    static std::vector<Loader> all;
    return all;
}

void Resources::addKind(std::size_t type, Loader loader) {
    if (type >= loaders().size()) loaders().resize(type + 1);
    loaders()[type] = std::move(loader);
}

std::shared_ptr<const void> Resources::find(std::size_t type, std::string_view path) {
    if (type >= loaded_.size()) loaded_.resize(type + 1);
    if (auto found = loaded_[type].find(path); found != loaded_[type].end()) return found->second;

    // What asks for itself while it is being loaded finds nothing.
    loaded_[type].emplace(path, nullptr);
    std::shared_ptr<const void> made;
    try {
        if (type < loaders().size() && loaders()[type].load)
            made = loaders()[type].load(world_, AssetIndex::shared().find(path));
    } catch (StillComing) {
        loaded_[type].erase(loaded_[type].find(path));
        return nullptr;
    } catch (const std::exception& e) {
        log::error(e.what());
    }
    // Looked up afresh: the loader may have asked for another kind and made loaded_ grow, which
    // ends references into it.
    return loaded_[type].find(path)->second = std::move(made);
}

void Resources::releaseUnused() {
    // A count of 1 is the store's own share. Remembered nulls count 0 and stay.
    for (std::size_t type = 0; type < loaded_.size(); ++type)
        if (type < loaders().size() && !loaders()[type].staysLoaded)
            std::erase_if(loaded_[type], [](const auto& entry) { return entry.second.use_count() == 1; });
}

}  // namespace engine
