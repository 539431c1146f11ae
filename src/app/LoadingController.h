#pragma once
// The loading screen, over everything and in every scene. It covers the old scene, changes it, and opens on the new one
// as soon as that has something to show: a battle when both sides are ready and its versus screen begins.
//
// Of overlapping calls the newest wins. A battle that never gets ready leads back to the menu.
#include "engine/controls/CanvasGroup.h"
#include "services/ISceneLoader.h"
#include "services/VornGameObject.h"

class LoadingController : public VornGameObject, public ISceneLoader {
public:
    static inline engine::Singleton<LoadingController> Instance;

    void created() override;
    void update(float) override;
    void destroyed() override;
    void LoadingScene(std::string_view sceneName) override;
    bool ScenePrepareDone() const;  // the present scene has something to show

    engine::CanvasGroup* CanvasGroup_CP = nullptr;
    engine::SceneObject* LoadingBar = nullptr;            // its x scale is the fill
    engine::SceneObject* WaitingTxt = nullptr;            // for the other player, when he takes longer than usual
    std::vector<engine::SceneObject*> FarImgs, NearImgs;  // pass by while heroes run on the spot
    float FADE_ANIM_DURATION = 0.1f;                      // seconds
    float SpeedBar = 1;                                   // the bar takes a second for a whole scene at 1
    float LongestWait = 60;                               // seconds for a battle to get ready, also on the other device

private:
    engine::Routine load(std::string sceneName);
    void letGo() const;  // of what the old scene used
    engine::Routine fade(float to);
    void SetEnableCanvasGroup(bool enable);

    engine::RoutineHandle loading_;
    std::string waiting_;  // what usually stands there
};
