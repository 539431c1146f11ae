#include "menu/shell/SaveFileComparison.h"

#include "engine/base/Log.h"
#include "engine/scene/Browser.h"
#include "menu/shell/Restart.h"
#include "online/client/AuthenticationController.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"
#include "services/ChangingSettings.h"

using engine::log::info;

namespace {

void tellResult(int code, std::uint64_t cloudSyncXp) {
    const SavedPlayerStuffData& own = PlayerData::Instance->PlayerStuffDataFile;
    info("<>==### CheckCompareVersionData code: ", code, " battles: ", own.SyncGameProcessPerBattle,
         " SyncXp: ", own.SyncXp, " cloud: ", cloudSyncXp);
}

}  // namespace

bool SaveFileComparison::hasCopies() const {
    const FirebaseModuleManagerController* services = FirebaseModuleManagerController::Instance;
    return services && services->Authentication_GC->User && !services->Authentication_GC->User->IsAnonymous;
}

// His browser may have lost more than the page knows. Otherwise there is nothing to do: CopyKeeper sends the copies.
bool SaveFileComparison::isGuestOfPage() const {
    const FirebaseModuleManagerController* services = FirebaseModuleManagerController::Instance;
    return services && services->Authentication_GC->User && !hasCopies() && world().part<engine::Browser>().isPage();
}

void SaveFileComparison::CompareOnVisit(Action callback) {
    if (!hasCopies() && !isGuestOfPage()) return callback();
    visit_ = std::move(callback);
    if (std::exchange(isComparing_, true)) return;
    auto end = [this] { endComparison(); };
    GameDataHelper::CheckCompareVersionData(*this, [this, end](int code, std::uint64_t cloudSyncXp) {
        tellResult(code, cloudSyncXp);
        if (code < 0) return end();
        if (PlayerData::Instance->CompareHigherLevel(cloudSyncXp)) {
            if (isGuestOfPage()) return end();
            info("<>==### CheckCompareVersionData upload");
            return GameDataHelper::UploadPlayerDataFilesToServer(*this, [end](bool) { end(); });
        }
        info("<>==### CheckCompareVersionData donwload");
        GameDataHelper::DownloadPlayerDataFilesFromServer(*this,
                                                          [end](bool isGood) { isGood ? restartGame() : end(); });
    });
}

void SaveFileComparison::endComparison() {
    isComparing_ = false;
    if (const Action callback = std::exchange(visit_, nullptr)) callback();
}

// The menu is blocked meanwhile: what the player would change could be replaced.
void SaveFileComparison::paused(bool isInBackground) {
    info("<>==## PauseStatus: ", isInBackground);
    const bool hasReturned = !isInBackground && std::exchange(isInBackground_, isInBackground);
    isInBackground_ = isInBackground;
    IMenuScreen* screen = IMenuScene::Instance ? IMenuScene::Instance->screen() : nullptr;
    if (!hasReturned || !screen || !hasCopies() || isComparing_ || GAME_SETTING::GAME_MODE == GAME_MODE::TUTORIAL)
        return;
    isComparing_ = true;
    screen->DisplayDeActiveDialog(MENU_BLOCKER::COMPARISON, true);
    GameDataHelper::CheckCompareVersionData(*this, [this, screen](int code, std::uint64_t cloudSyncXp) {
        tellResult(code, cloudSyncXp);
        if (code < 0) return restartGame();
        if (!PlayerData::Instance->CompareHigherLevel(cloudSyncXp))
            return GameDataHelper::DownloadPlayerDataFilesFromServer(*this, [](bool) { restartGame(); });
        GameDataHelper::UploadPlayerDataFilesToServer(*this, [this, screen](bool) {
            screen->DisplayDeActiveDialog(MENU_BLOCKER::COMPARISON, false);
            endComparison();
        });
    });
}
