#include "app/SplashManagerController.h"

#include "engine/controls/Image.h"
#include "engine/controls/ShowSoon.h"
#include "engine/scene/Browser.h"
#include "engine/scene/ComponentTable.h"
#include "engine/scene/TexturePages.h"
#include "engine/templates/SceneLoad.h"
#include "menu/shell/MenuController.h"
#include "names/GameSettings.h"
#include "names/VornUtil.h"
#include "online/client/AuthenticationController.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"
#include "services/ExtensionHelper.h"

using namespace engine;

namespace {
constexpr float kAppear = 1, kAppearAndRest = 1.1f;  // seconds
constexpr float kHold = 0.1f;                        // with a full bar
constexpr float kLoaded = 0.99f;                     // before that the bar stays as it is
constexpr float kAgain = 1;                          // seconds until the service is asked again
constexpr int kAttempts = 5;                         // to fetch the files of one who may have none there
constexpr int kAsked = -1;
}  // namespace

// ---- the land ----

void BackSplashScreenController::created() {
    VornGameObject::created();
    _CanvasGroup_CP = object().component<CanvasGroup>();
}

void BackSplashScreenController::Initialize() { ResetToInit(); }

void BackSplashScreenController::ResetToInit() {
    IsCompletedRole = false;
    UpdateCanvasGroupAlpha(0);
}

void BackSplashScreenController::StartAnim() { start(appear()); }

Routine BackSplashScreenController::appear() {
    tween::fade(object(), *_CanvasGroup_CP, 1, kAppear);
    co_await seconds(kAppearAndRest);
    IsCompletedRole = true;
}

// ---- the name ----

void FrontSlashScreenController::Initialize() {
    LogoSkeleton->onEvent(*this, [this](const std::string& event, const SkeletonEntryPtr& entry) {
        if (event != LOGO_APPEARANCE_ANIM_EVENT_NAME || entry->name != LOGO_APPEARANCE_ANIM_NAME) return;
        Stay();
    });
    ResetToInit();
}

void FrontSlashScreenController::ResetToInit() {
    IsCompletedRole = false;
    LogoSkeleton->clear();
    LogoSkeleton->setColor(VornUtil::COLOR_ZERO_ALPHA);
}

void FrontSlashScreenController::Stay() {
    IsCompletedRole = true;
    SetLogoAnim("title_play", true);
}

void FrontSlashScreenController::SetLogoAnim(std::string_view animName, bool isLoop) {
    LogoSkeleton->setColor({});
    LogoSkeleton->set(animName, isLoop)->mixDuration = 0;
}

// ---- both ----

void SplashManagerController::created() {
    VornGameObject::created();
    // The game may begin anew while the last one still fades out over the menu.
    if (SplashManagerController* last = Instance) last->DestroyVornGameObject();
    Instance = nullptr;
    CreateSingleton(Instance, true, true);
}

void SplashManagerController::started() {
    // A battle lays its pictures on new pages while they are still seen here: see packSprites.
    for (Image* image : object().findAll<Image>())
        if (image->sprite) image->sprite = &sprites_.emplace_back(*image->sprite);
    Back_GC->Initialize();
    Front_GC->Initialize();
    start(StartLoadingMenu(std::exchange(world().part<Browser>().loaded, 0.0f)));
}

// A web page may find nothing, or nothing that can be read, although somebody has played here. Only the service knows
// that nobody has, so an answer that gets lost is asked for again.
Routine SplashManagerController::BringBack() {
    const FirebaseModuleManagerController* services = FirebaseModuleManagerController::Instance;
    if (!world().part<Browser>().isPage() || !services || !services->HasService() || GameDataHelper::LoadPlayerData())
        co_return;
    const auto isAnswered = [this] { return answer_ != kAsked; };
    for (answer_ = services->Authentication_GC->User ? 200 : 0; answer_ != 200;) {
        answer_ = kAsked;
        services->Authentication_GC->ComeBack([self = Ref(this)](int status) {
            if (self) self->answer_ = status;
        });
        co_await until(isAnswered);
        if (answer_ == 404 || answer_ == 403) co_return;  // a page that may not ask has nobody to bring back
        if (answer_ != 200) co_await seconds(kAgain);
    }
    for (int attempt = 1; attempt <= kAttempts; ++attempt) {
        answer_ = kAsked;
        GameDataHelper::DownloadPlayerDataFilesFromServer(*this, [this](bool isGood) { answer_ = isGood; });
        co_await until(isAnswered);
        if (answer_) co_return;
        co_await seconds(kAgain);
    }
}

// A page that has filled a part of its bar has shown the name too.
Routine SplashManagerController::StartLoadingMenu(const float before) {
    float fill = before;
    ExtensionHelper::SetLocalScaleX(*LoadingBar, fill);
    const TexturePages& pictures = texturePages();
    texturePages().isCovered = true;
    showSoon(object());  // it comes in one piece
    co_await until([&pictures] { return pictures.arrived == 1; });
    Back_GC->StartAnim();
    before > 0 ? Front_GC->Stay() : Front_GC->StartAnim();
    const RoutineHandle comingBack = start(BringBack());
    co_await until([this, &comingBack] { return Back_GC->IsCompletedRole && !comingBack.isRunning(); });
    texturePages().cover = object().drawable();

    PlayerData::Instance->LoadPlayerData();
    PlayerData::Instance->InitializePlayerDeckData();
    // Who has never fought would meet no more of the menu than its way to the first battle.
    const bool isNew = !PlayerData::Instance->PlayerDataFile.IsPassedGamePlayTutorial && !MatchSearch::IsMeeting;
    if (isNew) MenuController::PrepareTutorialBattle();
    const std::string_view name = isNew ? SCENE_NAME::TUT_GAMEPLAY : SCENE_NAME::MENU;
    const std::shared_ptr<SceneLoad> next = loadSceneAsync(world(), std::string(name));
    while (fill < 1) {
        co_await nextFrame();
        // Its pictures are asked for as soon as it lies below this screen.
        if (fill < next->progress() && next->progress() > kLoaded)
            fill = std::max(fill, std::min(before + (1 - before) * pictures.arrived, fill + SpeedBar * kStep));
        ExtensionHelper::SetLocalScaleX(*LoadingBar, fill);
    }
    co_await seconds(kHold);
    texturePages().isCovered = false;
    texturePages().cover = nullptr;
    for (float t = 0; t < FadeOutDuration; t += world().deltaTime()) {
        CanvasGroup_CP->setAlpha(1 - t / FadeOutDuration);
        co_await nextFrame();
    }
    OnCompleteLoading();
}

COMPONENT(BackSplashScreenController) {}
COMPONENT(FrontSlashScreenController) { NEEDS(LogoSkeleton); }
COMPONENT(SplashManagerController) {
    NEEDS(CanvasGroup_CP, LoadingBar, Back_GC, Front_GC);
    TAKES(SpeedBar, FadeOutDuration);
}
