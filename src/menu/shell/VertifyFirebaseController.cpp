#include "menu/shell/VertifyFirebaseController.h"

#include "engine/base/Log.h"
#include "engine/scene/Browser.h"
#include "menu/shell/ConnectionDialogs.h"
#include "names/GameSettings.h"
#include "online/client/AuthenticationController.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/client/RealtimeDatabaseController.h"
#include "online/client/RemoteConfigController.h"
#include "profile/PlayerData.h"
#include "services/ChangingSettings.h"

using namespace engine;

namespace {

constexpr double kLongestFetch = 12;  // seconds for the remote values; a request alone gives up after 10

void show(FreeBaseDialog* dialog) {
    if (dialog) dialog->ShowDialog(nullptr, true);
}

}  // namespace

void VertifyFirebaseController::Initialize(FreeBaseDialog* vertify, FreeBaseDialog* lostConnection,
                                           FreeBaseDialog* versionUpdate) {
    VertifyDialog_GO = dynamic_cast<VertifyDialog*>(vertify);
    LostConnectionDialog_GO = lostConnection;
    VersionUpdateDialog_GO = versionUpdate;
}

void VertifyFirebaseController::StartVertify(Action completeCallback) {
    complete_ = std::move(completeCallback);
    checking_.stop();
    const FirebaseModuleManagerController* services = FirebaseModuleManagerController::Instance;
    if (!services || !services->HasService()) return complete_();  // this world plays alone
    auto begin = [this] { checking_ = start(check()); };
    if (VertifyDialog_GO)
        VertifyDialog_GO->ShowRefreshDialog(begin, true);
    else
        begin();
}

void VertifyFirebaseController::pass() {
    const FirebaseModuleManagerController& services = *FirebaseModuleManagerController::Instance;
    services.RealtimeDatabase_GC->CheckDataBaseExist(services.Authentication_GC->UserID(),
                                                     PlayerData::Instance->PlayerDataFile.PlayerName);
    if (VertifyDialog_GO)
        VertifyDialog_GO->HideDialog(complete_, true);
    else
        complete_();
}

Routine VertifyFirebaseController::check() {
    FirebaseModuleManagerController& services = *FirebaseModuleManagerController::Instance;
    RemoteConfigController& config = *services.RemoteConfig_GC;
    isReached_.reset();
    auto answer = [self = Ref(this)](bool isReached) {
        if (self) self->isReached_ = isReached;
    };
    services.Probe(answer);
    renewPage();
    co_await until([this] { return isReached_.has_value() && !isLookingForNewer_; });
    if (!*isReached_) {
        log::info("<>=### Lost Connection Dialog: ");
        show(LostConnectionDialog_GO);
        co_return;
    }
    if (!services.Authentication_GC->User) {
        signIn();
        co_return;
    }
    if (!config.IsFetchSuccessful && !config.IsFetchThrotted) {
        config.FetchData();
        const double end = world().unscaledTime() + kLongestFetch;
        co_await until([this, &config, end] {
            return config.IsFetchSuccessful || config.IsFetchThrotted || world().unscaledTime() > end;
        });
    }
    const bool isOld = GAME_SETTING::LASTEST_VERSION < config.GetNewestVersion();
    if (config.IsFetchSuccessful && isOld && !world().part<Browser>().isPage()) {  // a page renews itself
        log::info("<>=### Remote Need upgrade: ");
        show(VersionUpdateDialog_GO);
    } else if (config.IsFetchSuccessful || config.IsFetchThrotted) {
        log::info(config.IsFetchSuccessful ? "<>=### Remote Successfull: " : "<>=### Remote Throtted but still pass: ");
        pass();
    } else {
        log::info("<>=### Remote Failed: ");
        show(LostConnectionDialog_GO);
    }
}

// A page that was opened before its service got a new version has the new one from here on; in a battle it stays.
void VertifyFirebaseController::renewPage() {
    const Browser& browser = world().part<Browser>();
    if (!browser.findNewer || isLookingForNewer_) return;
    isLookingForNewer_ = true;
    browser.findNewer([self = Ref(this), reload = browser.reload](bool isThere) {
        if (!self) return;
        self->isLookingForNewer_ = false;
        IMenuScreen* screen = IMenuScene::Instance ? IMenuScene::Instance->screen() : nullptr;
        const IHomeTab* home = screen ? screen->GetTabStartBattleGUI() : nullptr;
        if (isThere && screen && !(home && home->IsSearchingBattle())) reload();
    });
}

void VertifyFirebaseController::paused(bool isInBackground) {
    if (!isInBackground && GAME_SETTING::GAME_MODE != GAME_MODE::TUTORIAL) renewPage();
}

// With the key that this device has, or as a new guest.
void VertifyFirebaseController::signIn() {
    log::info("<>=### Authentication sign in: ");
    auto signedIn = [self = Ref(this)](bool isSuccess, AUTHENTICATION_METHOD method) {
        if (!self) return;
        if (!isSuccess) return show(self->LostConnectionDialog_GO);
        log::info("<>=### Authentication sign in successful: ");
        const FirebaseModuleManagerController& services = *FirebaseModuleManagerController::Instance;
        const FirebaseUser& user = *services.Authentication_GC->User;
        PlayerData& player = *PlayerData::Instance;
        if (user.IsAnonymous) player.SetAuthenticationMethod(method);
        services.RealtimeDatabase_GC->CreateDataForDatabase(user.UserId, player.PlayerDataFile.PlayerName);
        self->StartVertify(self->complete_);
    };
    FirebaseModuleManagerController::Instance->Authentication_GC->AnonymousSignIn(signedIn);
}
