#pragma once
#include <functional>
#include <string>

namespace engine {

// The player's web browser; one part of each world. Without a platform that has one, nothing opens.
class Browser {
public:
    std::function<void(const std::string&)> opener;  // from the platform
    // Whether saved files outlive the page that the game runs in; also from the platform, when there is one.
    std::function<bool()> keepsFiles;
    bool isPage() const { return keepsFiles != nullptr; }  // the game runs in one, which may forget all its files
    // Of a page: whether all that a scene begins with has come over the line.
    std::function<bool()> hasScenes;
    bool isFetching() const { return hasScenes && !hasScenes(); }
    // What the page has filled of its own bar and name, 0 to 1, when the game's first picture goes on in the same
    // place.
    float loaded = 0;
    // Of a page: whether its service offers a newer one by now, and how to have it.
    std::function<void(std::function<void(bool isThere)>)> findNewer;
    std::function<void()> reload;

    // False with one line for anything but an https address; an empty one is no fault and does nothing.
    bool open(const std::string& address) const;
};

}  // namespace engine
