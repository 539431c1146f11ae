#include "app/LoadingController.h"

#include "battle/session/GameManagerController.h"
#include "engine/base/Log.h"
#include "engine/scene/ComponentTable.h"
#include "names/GameSettings.h"
#include "profile/GameDesignScriptableObject.h"

using namespace engine;

namespace {
constexpr float kLoaded = 0.98f;  // of the bar; the rest is the new scene

bool isBattle(std::string_view scene) { return scene == SCENE_NAME::GAMEPLAY || scene == SCENE_NAME::TUT_GAMEPLAY; }
}  // namespace

void LoadingController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
    if (Instance.get() != this) return;
    ISceneLoader::Instance = this;
    SetEnableCanvasGroup(false);
}

void LoadingController::destroyed() {
    if (ISceneLoader::Instance.get() == this) ISceneLoader::Instance = nullptr;
    VornGameObject::destroyed();
}

void LoadingController::SetEnableCanvasGroup(bool enable) {
    CanvasGroup_CP->setAlpha(enable ? 1 : 0);
    CanvasGroup_CP->isInteractable = CanvasGroup_CP->blocksTouches = enable;
}

void LoadingController::LoadingScene(std::string_view sceneName) {
    loading_.stop();
    loading_ = start(load(std::string(sceneName)));
}

void LoadingController::LoadingSceneImmediate(std::string_view sceneName) {
    loading_.stop();
    SetEnableCanvasGroup(false);
    world().setTimeScale(1);
    world().loadScene(std::string(sceneName));
}

bool LoadingController::ScenePrepareDone() const {
    const GameManagerController* battle = GameManagerController::Instance;
    return !isBattle(world().sceneName()) || (battle && battle->Pace.hasBegun());
}

// By frames, not by game time: a paused battle is left this way too.
Routine LoadingController::fade(float to) {
    const float step = kStep / std::max(FADE_ANIM_DURATION, kStep) * (to > CanvasGroup_CP->alpha() ? 1 : -1);
    while (CanvasGroup_CP->alpha() != to) {
        co_await nextFrame();
        CanvasGroup_CP->setAlpha(CanvasGroup_CP->alpha() + step);
    }
}

Routine LoadingController::load(std::string sceneName) {
    LoadingBar->fillAmount = 0;
    CanvasGroup_CP->isInteractable = CanvasGroup_CP->blocksTouches = true;
    co_await fade(1);
    for (float filled = 0; filled < kLoaded; filled += SpeedBar * kStep) {
        LoadingBar->fillAmount = filled;
        co_await nextFrame();
    }
    LoadingBar->fillAmount = 1;
    world().setTimeScale(1);
    if (GameDesignDataController::Instance) GameDesignDataController::Instance->UnloadAllDesignScriptableObject();
    world().loadScene(sceneName);
    co_await nextFrame();

    for (float waited = 0; !ScenePrepareDone(); waited += kStep) {
        if (waited > LongestWait) {
            log::error("The battle did not get ready");
            sceneName = SCENE_NAME::MENU;
            world().loadScene(sceneName);
        }
        co_await nextFrame();
    }
    co_await fade(0);
    SetEnableCanvasGroup(false);
}

COMPONENT(LoadingController) {
    NEEDS(CanvasGroup_CP, LoadingBar);
    TAKES(FADE_ANIM_DURATION, SpeedBar, LongestWait);
}
