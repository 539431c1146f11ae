#include "online/client/RealtimeDatabaseController.h"

#include <cstdio>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/client/AuthenticationController.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "profile/PlayerData.h"

using online::Answer;
using online::Method;

namespace {

constexpr float kWatchInterval = 300;  // seconds

// "2024-05-01 14:05 PM"
std::string minuteText(engine::DateTime time) {
    char text[40];
    std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d %s", time.year(), time.month(), time.day(), time.hour(),
                  time.minute(), time.hour() < 12 ? "AM" : "PM");
    return text;
}

FirebaseModuleManagerController& services() { return *FirebaseModuleManagerController::Instance; }

}  // namespace

// The service knows no other record than the own one.
bool RealtimeDatabaseController::isOwn(const std::string& userID) const {
    if (!userID.empty() && userID == services().Authentication_GC->UserID()) return true;
    engine::log::error("<>===### This device is not signed in as the player whose record it wants");
    return false;
}

void RealtimeDatabaseController::CreateDataForDatabase(const std::string& userID, const std::string& playerName) {
    if (PlayerData::Instance->PlayerStuffDataFile.AuthenticationMethod <= AUTHENTICATION_METHOD::ANONYMOUS)
        return CreateNewPlayerNode(userID, playerName);
    watching_.stop();
    watching_ = start(watch());
}

engine::Routine RealtimeDatabaseController::watch() {
    for (;;) {
        if (services().Authentication_GC->User)
            CheckDataBaseExist(services().Authentication_GC->UserID(), PlayerData::Instance->PlayerDataFile.PlayerName);
        co_await engine::seconds(kWatchInterval);
    }
}

void RealtimeDatabaseController::CreateNewPlayerNode(const std::string& userID, const std::string& playerName) {
    if (!isOwn(userID)) return;
    PlayerDatabaseNode node;
    node.UserID = userID;
    node.PlayerName = playerName;
    node.StorageUrl = "...";
    node.LastTimePlaying = minuteText(world().clock().utcNow());
    node.AuthenticationType = "NONE";
    services().Ask({Method::PUT, "/v1/me/record", "", engine::json::toText(node)}, [](const Answer& answer) {
        if (!answer.isGood()) engine::log::info("<>===### The player's record was not written: ", answer.status);
    });
}

void RealtimeDatabaseController::CheckDataBaseExist(const std::string& userID, const std::string& playerName) {
    if (!isOwn(userID)) return;
    services().Ask({Method::GET, "/v1/me/record"}, [this, userID, playerName](const Answer& answer) {
        if (answer.isGood()) return;
        if (answer.status != 404) return engine::log::info("<>===### CheckDataBaseExist task faulted");
        engine::log::info("<>==### Realtime Database NOT EXSIT, we will re-create the database");
        // Somebody else may have signed in meanwhile.
        if (userID == services().Authentication_GC->UserID()) CreateNewPlayerNode(userID, playerName);
    });
}

void RealtimeDatabaseController::GetDataBaseAsync(
    const std::string& userID, std::function<void(bool, const std::optional<PlayerDatabaseNode>&)> callback) {
    if (!isOwn(userID)) return world().post([callback = std::move(callback)] { callback(false, std::nullopt); });
    services().Ask({Method::GET, "/v1/me/record"}, [callback = std::move(callback)](const Answer& answer) {
        callback(answer.isGood() || answer.status == 404,
                 answer.isGood() ? engine::json::fromText<PlayerDatabaseNode>(answer.body) : std::nullopt);
    });
}
