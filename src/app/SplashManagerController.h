#pragma once
// The first picture of the game, and of every restart after the player's files were replaced: it fades in, loads
// profile and menu behind it, fills its bar and fades out over the menu, which runs by then. A new player comes to his
// first battle instead.
#include <deque>

#include "engine/controls/CanvasGroup.h"
#include "engine/pictures/Skeleton.h"
#include "services/VornGameObject.h"

// The land with its heroes.
class BackSplashScreenController : public VornGameObject {
public:
    void created() override;
    void Initialize();
    void ResetToInit();
    void StartAnim();
    void UpdateCanvasGroupAlpha(float alpha) { _CanvasGroup_CP->setAlpha(alpha); }
    bool IsCompletedRole = false;  // its motion has ended

private:
    engine::Routine appear();
    engine::Checked<engine::CanvasGroup> _CanvasGroup_CP;
};

// The game's name: it drops in letter by letter, then it lives.
class FrontSlashScreenController : public VornGameObject {
public:
    static constexpr std::string_view LOGO_APPEARANCE_ANIM_NAME = "title_appear2",
                                      LOGO_APPEARANCE_ANIM_EVENT_NAME = "end_anim";
    void Initialize();
    void ResetToInit();
    void StartAnim() { SetLogoAnim(LOGO_APPEARANCE_ANIM_NAME, false); }
    void Stay();  // it is there already
    void SetLogoAnim(std::string_view animName, bool isLoop);
    bool IsCompletedRole = false;

    engine::Skeleton* LogoSkeleton = nullptr;
};

class SplashManagerController : public VornGameObject {
public:
    static inline engine::Singleton<SplashManagerController> Instance;

    void created() override;
    void started() override;

    engine::CanvasGroup* CanvasGroup_CP = nullptr;
    engine::SceneObject* LoadingBar = nullptr;  // its x scale is the fill
    float SpeedBar = 1;                         // the bar takes a second at 1
    float FadeOutDuration = 1;                  // seconds
    BackSplashScreenController* Back_GC = nullptr;
    FrontSlashScreenController* Front_GC = nullptr;

private:
    engine::Routine BringBack();
    engine::Routine StartLoadingMenu(float before);
    void OnCompleteLoading() { DestroyVornGameObject(); }
    int answer_ = 0;  // of the service

    std::deque<engine::Sprite> sprites_;  // its own copies
};
