#pragma once
// Before the menu can be used: is there a connection, is somebody signed in, is this version new enough? Whoever was
// never signed in becomes a guest.
#include <optional>

#include "menu/shell/Menu.h"
#include "services/VornGameObject.h"

class FreeBaseDialog;
class VertifyDialog;

class VertifyFirebaseController : public VornGameObject {
public:
    // Each of them may be missing; then nothing is shown.
    void Initialize(FreeBaseDialog* vertify, FreeBaseDialog* lostConnection, FreeBaseDialog* versionUpdate);
    // Calls back when everything is well and its dialog is closed. A new call takes the place of a running one.
    void StartVertify(Action completeCallback);
    void paused(bool isInBackground) override;

private:
    engine::Routine check();
    void renewPage();
    void signIn();
    void pass();

    VertifyDialog* VertifyDialog_GO = nullptr;
    FreeBaseDialog *LostConnectionDialog_GO = nullptr, *VersionUpdateDialog_GO = nullptr;
    Action complete_;
    engine::RoutineHandle checking_;
    std::optional<bool> isReached_;  // by the last probe
    bool isLookingForNewer_ = false;
};
