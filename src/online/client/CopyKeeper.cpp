#include "online/client/CopyKeeper.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/scene/Browser.h"
#include "online/client/AuthenticationController.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "profile/GameDataHelper.h"
#include "profile/PlayerData.h"

namespace files = engine::files;
using online::Answer;
using online::Method;

namespace {

constexpr float kSoon = 1, kPause = 3;  // seconds after a change, and after a copy

constexpr std::array kFiles{GameDataHelper::DATA_PLAYER_SAVE_GAME, GameDataHelper::DATA_PLAYER_DECKS_SAVE_GAME,
                            GameDataHelper::DATA_PLAYER_STUFF_SAVE_GAME};
constexpr std::size_t kSyncRecord = 2;  // says how far the others are

struct SyncFile {
    SavedPlayerStuffData SavedPlayerStuffData;
    FIELDS(SavedPlayerStuffData)
};

files::Path own(const char* name) { return GameDataHelper::GetGameDirectorySavePath() / name; }
const AuthenticationController& accounts() { return *FirebaseModuleManagerController::Instance->Authentication_GC; }

}  // namespace

CopyKeeper::Stamps CopyKeeper::stamps() {
    Stamps stamps;
    std::ranges::transform(kFiles, stamps.begin(), [](const char* name) { return files::lastWrite(own(name)); });
    return stamps;
}

bool CopyKeeper::isDue() const {
    return accounts().User && PlayerData::Instance->IsSaved() && (accounts().UserID() != uid_ || stamps() != copied_);
}

void CopyKeeper::started() {
    if (world().part<engine::Browser>().isPage()) start(keep());
}

engine::Routine CopyKeeper::keep() {
    auto isAnswered = [this] { return missing_ == 0; };
    for (;;) {
        co_await engine::seconds(kSoon);
        if (!isDue()) continue;
        GameDataHelper::CompletePlayerDataFiles();
        const Stamps now = stamps();
        const std::string uid = accounts().UserID();
        auto goesOn = [&] { return areGood_ && uid == accounts().UserID(); };
        areGood_ = true;
        compare();
        co_await engine::until(isAnswered);
        if (goesOn() && !isFurther_) {
            send(0);
            send(1);
            co_await engine::until(isAnswered);
            if (goesOn()) send(kSyncRecord);
            co_await engine::until(isAnswered);
        }
        if (goesOn()) {
            copied_ = now;
            // The answer has a cookie, for another year.
            if (std::exchange(uid_, uid) != uid) ask({Method::POST, "/v1/session"}, &Answer::isGood);
        }
        co_await engine::seconds(kPause);
    }
}

// A page that goes may never come back. It can't wait for answers; but a guest has no other device that could have gone
// further.
void CopyKeeper::paused(bool isInBackground) {
    if (!isInBackground || !isDue() || uid_ != accounts().UserID() || !accounts().User->IsAnonymous || isFurther_)
        return;
    for (std::size_t i = 0; i < kFiles.size(); ++i) send(i);
}

void CopyKeeper::ask(online::Request request, std::function<bool(const Answer&)> isGood) {
    ++missing_;
    FirebaseModuleManagerController::Instance->Ask(std::move(request),
                                                   [this, isGood = std::move(isGood)](const Answer& answer) {
                                                       --missing_;
                                                       areGood_ &= isGood(answer);
                                                   });
}

// This browser may have lost more than it knows. The copy stays then, and the next visit of the menu fetches it.
void CopyKeeper::compare() {
    ask({Method::GET, engine::join("/v1/me/files/", kFiles[kSyncRecord])}, [this](const Answer& answer) {
        const auto copy = engine::json::fromText<SyncFile>(answer.isGood() ? answer.body : "{}");
        isFurther_ = copy && !PlayerData::Instance->CompareHigherLevel(copy->SavedPlayerStuffData.SyncXp);
        return copy && (answer.isGood() || answer.status == 404);
    });
}

void CopyKeeper::send(std::size_t file) {
    ask({Method::PUT, engine::join("/v1/me/files/", kFiles[file]), "", files::read(own(kFiles[file])).value_or(""),
         true},
        &Answer::isGood);
}
