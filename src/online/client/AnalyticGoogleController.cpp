#include "online/client/AnalyticGoogleController.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/client/AuthenticationController.h"
#include "online/client/FirebaseModuleManagerController.h"

namespace {
constexpr double kInterval = 30;  // seconds
constexpr std::size_t kMostWaiting = 500, kMostInBatch = 100;

long long secondsSince1970(engine::DateTime time) { return (time - engine::DateTime::of(1970, 1, 1)).wholeSeconds(); }
}  // namespace

void AnalyticGoogleController::Initialize() {
    engine::log::info("Enabling data collection.");
    engine::log::info("Set user properties.");
    IAnalytics::Instance = this;
    nextSending_ = world().unscaledTime() + kInterval;
}

void AnalyticGoogleController::destroyed() {
    if (IAnalytics::Instance.get() == this) IAnalytics::Instance = nullptr;
    VornGameObject::destroyed();
}

void AnalyticGoogleController::LogEvent(std::string_view eventName, std::string_view eventID,
                                        std::string_view eventValue) {
    if (waiting_.size() == kMostWaiting) waiting_.pop_front();
    waiting_.push_back({std::string(eventName), std::string(eventID), std::string(eventValue),
                        secondsSince1970(world().clock().utcNow())});
}

void AnalyticGoogleController::update(float) {
    if (world().unscaledTime() >= nextSending_) send();
}

// Who leaves the game may not come back.
void AnalyticGoogleController::paused(bool isPaused) {
    if (isPaused) send();
}

void AnalyticGoogleController::send() {
    nextSending_ = world().unscaledTime() + kInterval;
    FirebaseModuleManagerController& services = *FirebaseModuleManagerController::Instance;
    if (isSending_ || !services.Authentication_GC->User) return;
    if (batch_.events.empty()) {
        const auto end = waiting_.begin() + static_cast<std::ptrdiff_t>(std::min(waiting_.size(), kMostInBatch));
        batch_ = {engine::newIdentity(), {waiting_.begin(), end}};
        waiting_.erase(waiting_.begin(), end);
    }
    if (batch_.events.empty()) return;
    isSending_ = true;
    services.Ask({online::Method::POST, "/v1/me/events", "", engine::json::toText(batch_)},
                 [this](const online::Answer& answer) {
                     isSending_ = false;
                     // What was refused would be refused again; everything else is repeated, and counts once.
                     if (answer.isGood() || answer.status == 400 || answer.status == 413) batch_ = {};
                 });
}
