/*
 * Loads a scene ahead of the change to it, one request at a time. loadSceneAsync() hands a shared
 * SceneLoad to the caller, and the loader's step() loads the template in a later frame, then asks
 * the world for the scene as soon as isAllowed is set.
 */
#include "engine/templates/SceneLoad.h"

#include <utility>

#include "engine/templates/Template.h"

namespace engine {

// Steps last in a frame, just before scenes change.
class SceneLoader : public FrameSystem {
public:
    static constexpr Stage kStage = Stage::LAYOUT;

    std::shared_ptr<SceneLoad> begin(World& world, std::string name, bool isAllowed) {
        // The older request is given up, and whoever waits for its isDone() must not wait for
        // ever.
        if (load_) load_->done_ = true;
        load_ = std::make_shared<SceneLoad>();
        load_->scene_ = std::move(name);
        load_->madeIn_ = world.frame();
        load_->isAllowed = isAllowed;
        return load_;
    }

    void step(World& world, float) override {
        if (!load_ || load_->madeIn_ == world.frame()) return;
        if (load_->progress_ < 1) load<Template>("Scenes/" + load_->scene_);
        load_->progress_ = 1;
        if (load_->isAllowed) {
            load_->done_ = true;
            world.loadScene(load_->scene_);
        }
        // A count of 1 means that only the loader still holds the request, so nobody can allow it
        // any more.
        if (load_->isAllowed || load_.use_count() == 1) load_ = nullptr;
    }

private:
    std::shared_ptr<SceneLoad> load_;
};

std::shared_ptr<SceneLoad> loadSceneAsync(World& world, std::string name, bool isAllowed) {
    return world.system<SceneLoader>().begin(world, std::move(name), isAllowed);
}

}  // namespace engine
