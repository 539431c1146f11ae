#pragma once
#include <memory>
#include <string>

#include "engine/scene/World.h"

namespace engine {

// A scene whose files are loaded while the old one goes on.
class SceneLoad {
public:
    float progress() const { return progress_; }  // 0 to exactly 1
    bool isAllowed = true;                        // until then the scene waits, loaded or not
    bool isDone() const { return done_; }         // it comes now, or a newer one has taken its place

private:
    friend class SceneLoader;
    std::string scene_;
    std::uint64_t madeIn_ = 0;  // frame
    float progress_ = 0;
    bool done_ = false;
};

// It is loaded in the next frame. Nobody who holds the answer any more also means that nobody will allow it.
std::shared_ptr<SceneLoad> loadSceneAsync(World& world, std::string name, bool isAllowed = true);

}  // namespace engine
