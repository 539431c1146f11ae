#include "app/LoadingController.h"

#include "battle/screen/ReplayBattleController.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkManager.h"
#include "design/DesignHelper.h"
#include "engine/base/Log.h"
#include "engine/controls/ShowSoon.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/TexturePages.h"
#include "engine/templates/SceneLoad.h"
#include "menu/shell/MatchSearch.h"
#include "names/GameSettings.h"
#include "names/TextIds.h"
#include "profile/GameDesignScriptableObject.h"
#include "services/DotsAnimation.h"
#include "services/ExtensionHelper.h"

using namespace engine;

namespace {
constexpr float kLoaded = 0.5f;                   // of the bar; the rest are the new scene's pictures
constexpr float kFarSpeed = 20, kNearSpeed = 60;  // pixels a second
constexpr int kPatience = 100;                    // frames
constexpr float kUsualWait = 2;                   // seconds for the other player
constexpr float kTurn = 1100;                     // from the middle, where nobody sees it on the widest display

bool isBattle(std::string_view scene) {
    return scene == SCENE_NAME::GAMEPLAY || scene == SCENE_NAME::TUT_GAMEPLAY || scene == SCENE_NAME::REPLAY;
}
}  // namespace

void LoadingController::created() {
    VornGameObject::created();
    CreateSingleton(Instance, true, true);
    if (Instance.get() != this) return;
    ISceneLoader::Instance = this;
    SetEnableCanvasGroup(false);
    waiting_ = WaitingTxt->component<DotsAnimation>()->PreDefineText;
}

void LoadingController::destroyed() {
    if (ISceneLoader::Instance.get() == this) ISceneLoader::Instance = nullptr;
    VornGameObject::destroyed();
}

// What passes the left edge comes back at the right one. By frames: the game's time may stand still.
void LoadingController::update(float) {
    if (CanvasGroup_CP->alpha() <= 0) return;
    auto pass = [](const std::vector<SceneObject*>& things, float speed) {
        for (SceneObject* thing : things) {
            const float x = thing->localPosition().x - speed * kStep;
            ExtensionHelper::SetLocalPositionX(*thing, x < -kTurn ? x + 2 * kTurn : x);
        }
    };
    pass(FarImgs, kFarSpeed);
    pass(NearImgs, kNearSpeed);
}

void LoadingController::SetEnableCanvasGroup(bool enable) {
    CanvasGroup_CP->object().setActive(enable);
    CanvasGroup_CP->setAlpha(enable ? 1 : 0);
    CanvasGroup_CP->isInteractable = CanvasGroup_CP->blocksTouches = enable;
}

void LoadingController::LoadingScene(std::string_view sceneName) {
    loading_.stop();
    loading_ = start(load(std::string(sceneName)));
}

void LoadingController::letGo() const {
    world().setTimeScale(1);
    if (GameDesignDataController::Instance) GameDesignDataController::Instance->UnloadAllDesignScriptableObject();
}

bool LoadingController::ScenePrepareDone() const {
    if (!isBattle(world().sceneName())) return true;
    const GameManagerController* battle = GameManagerController::Instance;
    const ReplayBattleController* replay = ReplayBattleController::Instance;
    if (replay && replay->isDamaged()) return true;
    return battle && (battle->Pace.hasBegun() || battle->IsCompleteBattle);  // the opponent may have left by now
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
    auto fill = [this](float part) { ExtensionHelper::SetLocalScaleX(*LoadingBar, part); };
    fill(0);
    WaitingTxt->setActive(false);
    WaitingTxt->component<DotsAnimation>()->PreDefineText =
        MatchSearch::IsForFriend() ? DesignHelper::GetDesignText(LANGUAGE_TEXT_ID::FRIEND_WAITED_FOR) : waiting_;
    const float shown = CanvasGroup_CP->alpha();
    SetEnableCanvasGroup(true);
    CanvasGroup_CP->setAlpha(shown);
    TexturePages& pictures = texturePages();
    // The old scene stays until this screen can come in one piece.
    for (int frames = 0; pictures.comeLater && !showSoon(object()) && frames < kPatience; ++frames)
        co_await nextFrame();
    co_await fade(1);
    pictures.isCovered = true;
    pictures.cover = object().drawable();
    const std::shared_ptr<SceneLoad> scene = loadSceneAsync(world(), sceneName, false);
    for (float filled = 0; filled < kLoaded;) {
        fill(filled);
        co_await nextFrame();
        if (scene->progress() > 0) filled += SpeedBar * kStep;
    }
    letGo();
    scene->isAllowed = true;
    co_await nextFrame();

    float filled = kLoaded;
    for (float waited = 0; !ScenePrepareDone() || filled < 1; waited += pictures.arrived == 1 ? kStep : 0) {
        filled = std::max(filled, std::min(filled + SpeedBar * kStep, kLoaded + (1 - kLoaded) * pictures.arrived));
        fill(filled);
        WaitingTxt->setActive(waited > kUsualWait);
        if (waited > LongestWait) {
            log::error("The battle did not get ready");
            if (NetworkManager* network = NetworkManager::Instance)
                network->DestroyGameObject();  // so the other one hears it
            sceneName = SCENE_NAME::MENU;
            world().loadScene(sceneName);
        }
        co_await nextFrame();
    }
    pictures.isCovered = false;
    pictures.cover = nullptr;
    co_await fade(0);
    SetEnableCanvasGroup(false);
}

COMPONENT(LoadingController) {
    NEEDS(CanvasGroup_CP, LoadingBar, WaitingTxt);
    TAKES(FarImgs, NearImgs, FADE_ANIM_DURATION, SpeedBar, LongestWait);
}
