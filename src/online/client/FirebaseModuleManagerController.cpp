#include "online/client/FirebaseModuleManagerController.h"

#include "engine/base/Log.h"
#include "online/client/AnalyticGoogleController.h"
#include "online/client/AuthenticationController.h"
#include "online/client/CopyKeeper.h"
#include "online/client/CurrentWire.h"
#include "online/client/FirebaseStorageController.h"
#include "online/client/RealtimeDatabaseController.h"
#include "online/client/RealtimeService.h"
#include "online/client/RemoteConfigController.h"
#include "services/DeviceUtil.h"

namespace {
constexpr float kFixTime = 1;  // seconds; a game that is just closing lets go of the service's folder meanwhile
}

// A scene may bring another one along: it does nothing and goes with its scene.
void FirebaseModuleManagerController::created() {
    VornGameObject::created();
    if (Instance) return;
    _IsPrimary = true;
    CreateSingleton(Instance, true, true);
    Authentication_GC = &object().add<AuthenticationController>();
    Analytic_GC = &object().add<AnalyticGoogleController>();
    RemoteConfig_GC = &object().add<RemoteConfigController>();
    RealtimeDatabase_GC = &object().add<RealtimeDatabaseController>();
    Storage_GC = &object().add<FirebaseStorageController>();
    object().add<CopyKeeper>();
    if (HasService()) Realtime = &object().add<online::RealtimeService>();
    Initialize();
}

bool FirebaseModuleManagerController::HasService() const {
    return online::currentWire.get() && dependencyStatus != BROKEN;
}

void FirebaseModuleManagerController::Initialize() {
    if (!_IsPrimary || !HasService() || tryStart()) return;
    after(kFixTime, [this] {
        if (!tryStart()) engine::log::error("The online service is not available: status ", dependencyStatus);
    });
}

bool FirebaseModuleManagerController::tryStart() {
    if (dependencyStatus == AVAILABLE) return true;
    dependencyStatus = online::currentWire.get()->checkDependencies();
    if (dependencyStatus == AVAILABLE) InitializeFirebase();
    return dependencyStatus == AVAILABLE;
}

void FirebaseModuleManagerController::InitializeFirebase() {
    Authentication_GC->Initialize();
    Analytic_GC->Initialize();
    RemoteConfig_GC->Initialize();
    RealtimeDatabase_GC->Initialize();
    Storage_GC->Initialize();
}

void FirebaseModuleManagerController::Ask(online::Request request,
                                          std::function<void(const online::Answer&)> callback) {
    Authentication_GC->Ask(std::move(request), [callback = std::move(callback)](const online::Answer& answer) {
        VornUtil::isNetworkReachable = answer.status != 0;
        callback(answer);
    });
}

// The player may have ended the other game by now. Nobody is asked before the account has been read: he would be taken
// for a new guest.
void FirebaseModuleManagerController::Probe(std::function<void(bool)> callback) {
    if (HasService() && !tryStart()) return world().post([callback = std::move(callback)] { callback(false); });
    // Who is signed in also learns whether the service still knows him.
    Ask({online::Method::GET, Authentication_GC->User ? "/v1/me/record" : "/v1/health"},
        [callback = std::move(callback)](const online::Answer& answer) { callback(answer.status != 0); });
}
