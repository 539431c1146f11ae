#pragma once
// The one way to the online service, from the start of the program to its end:
//
//   FirebaseModuleManagerController::Instance->RemoteConfig_GC->GetNewestVersion()
//
// All services stand on its object. Their answers come in a later frame, exactly once; whoever may be gone by then
// keeps a Ref.
#include <functional>

#include "online/wire/Wire.h"
#include "services/VornGameObject.h"

class AnalyticGoogleController;
class AuthenticationController;
class FirebaseStorageController;
class RealtimeDatabaseController;
class RemoteConfigController;
namespace online {
class RealtimeService;
}

class FirebaseModuleManagerController : public VornGameObject {
public:
    static inline engine::Singleton<FirebaseModuleManagerController> Instance;

    void created() override;

    AuthenticationController* Authentication_GC = nullptr;
    AnalyticGoogleController* Analytic_GC = nullptr;
    RemoteConfigController* RemoteConfig_GC = nullptr;
    RealtimeDatabaseController* RealtimeDatabase_GC = nullptr;
    FirebaseStorageController* Storage_GC = nullptr;

    static constexpr int AVAILABLE = 0, BROKEN = 1, UNAVAILABLE = 7;
    int dependencyStatus = UNAVAILABLE;
    // False in a world that plays alone: by its own choice, or since the service inside the game is broken.
    bool HasService() const;

    // Whether the service answers at all: the readiness check's probe.
    void Probe(std::function<void(bool isReached)> callback);
    // Asks with this device's key. Without a service the answer is "not reached".
    void Ask(online::Request request, std::function<void(const online::Answer&)> callback);
    online::RealtimeService* Realtime = nullptr;  // for the NetworkManager; null without a service

private:
    void Initialize();
    bool tryStart();  // false while another game holds the service, or when it is broken
    void InitializeFirebase();

    bool _IsPrimary = false;
};
