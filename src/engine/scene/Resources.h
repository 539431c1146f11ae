#pragma once
// What the files became, by the paths that the code asks for:
//
//   const Template* arrow = load<Template>("Prefabs/Arrow");
//   const Sprite* plus = load<Sprite>("screen/icons/icon_plus");       set, then the exact name in it
//   std::shared_ptr<const SpriteSet> icons = share<SpriteSet>("screen/icons");
//   std::shared_ptr<const AudioClip> clip = share<AudioClip>("Sounds/Horn");
//   std::shared_ptr<const Figure> figure = share<Figure>("Spines/…");  skeleton data and its look
//
// Everything is loaded once, shared and never changed: copy what you change. What is missing gives null without a line,
// for the caller to log. What is broken gives null and one line with file and place, once. Single sprites stay as long
// as their world; all else goes at a change of scene when nobody shares it any more, and templates always.
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/AssetIndex.h"
#include "engine/scene/World.h"

namespace engine {

struct ResourceFamily;  // what the numbers of the kinds count

class Resources {
public:
    explicit Resources(World& world) : world_(world) {}
    World& world() const { return world_; }

    template <class T>
    std::shared_ptr<const T> get(std::string_view path) {
        return std::static_pointer_cast<const T>(find(typeNumber<T>(), path));
    }
    template <class T>
    std::vector<std::shared_ptr<const T>> loaded() const {  // all of a kind that are there now
        std::vector<std::shared_ptr<const T>> all;
        if (typeNumber<T>() < loaded_.size())
            for (const auto& [path, resource] : loaded_[typeNumber<T>()])
                if (resource) all.push_back(std::static_pointer_cast<const T>(resource));
        return all;
    }
    void releaseUnused();

    // How a kind of resource is made: null when there is no such thing, an exception when it is broken. Said once,
    // beside the loader:  static const Resources::Kind<AudioClip> clips(loadClip);
    template <class T>
    struct Kind {
        explicit Kind(std::shared_ptr<const T> (*load)(World&, const Asset&), bool staysLoaded = false) {
            addKind(typeNumber<T>(), {[load](World& world, const Asset& asset) -> std::shared_ptr<const void> {
                                          return load(world, asset);
                                      },
                                      staysLoaded});
        }
    };

private:
    struct Loader {
        std::function<std::shared_ptr<const void>(World&, const Asset&)> load;
        bool staysLoaded = false;
    };
    template <class T>
    static std::size_t typeNumber() {
        return World::typeNumber<ResourceFamily, T>();
    }
    static void addKind(std::size_t type, Loader loader);
    static std::vector<Loader>& loaders();
    std::shared_ptr<const void> find(std::size_t type, std::string_view path);

    World& world_;
    std::vector<std::map<std::string, std::shared_ptr<const void>, std::less<>>> loaded_;  // by kind
};

// From the store of the current world.
template <class T>
std::shared_ptr<const T> share(std::string_view path) {
    return World::current().part<Resources>().get<T>(path);
}
template <class T>
Checked<const T> load(std::string_view path) {
    return share<T>(path).get();
}

// For loading in the background: ask once a frame. It is never done in the frame that made it, and what is missing or
// of another kind gives null in the end.
template <class T>
class LoadRequest {
public:
    explicit LoadRequest(std::string path) : path_(std::move(path)), madeIn_(World::current().frame()) {}
    bool isDone() const { return World::current().frame() > madeIn_; }
    std::shared_ptr<const T> get() const { return isDone() ? share<T>(path_) : nullptr; }

private:
    std::string path_;
    std::uint64_t madeIn_;
};

}  // namespace engine
