#pragma once
// The road from scene to scene. The loading screen takes everybody over it; a world without one changes at once.
#include <string>
#include <string_view>

#include "engine/scene/World.h"

class ISceneLoader {
public:
    static inline engine::Singleton<ISceneLoader> Instance;
    virtual ~ISceneLoader() = default;
    virtual void LoadingScene(std::string_view sceneName) = 0;

    static void open(std::string_view sceneName) {
        if (Instance)
            Instance->LoadingScene(sceneName);
        else
            engine::World::current().loadScene(std::string(sceneName));
    }
};
