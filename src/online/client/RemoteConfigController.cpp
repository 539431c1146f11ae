#include "online/client/RemoteConfigController.h"

#include <algorithm>
#include <charconv>
#include <limits>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/client/FirebaseModuleManagerController.h"
#include "online/wire/RemoteValues.h"
#include "online/wire/Requests.h"
#include "services/ChangingSettings.h"

namespace {

constexpr const char* kWaitingTimes[] = {"wait_time_us", "wait_time_eu", "wait_time_asia"};

}  // namespace

std::string RemoteConfigController::value(std::string_view key) const {
    if (const auto found = fetched_.find(key); found != fetched_.end()) return found->second;
    for (const online::RemoteValue& known : online::kRemoteValues)
        if (known.name == key) return std::string(known.standard);
    return {};
}

int RemoteConfigController::number(std::string_view key) const {
    const std::string text = value(key);
    long long number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return 0;
    return static_cast<int>(
        std::clamp<long long>(number, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

void RemoteConfigController::FetchData() {
    engine::log::info("<>===### Fetching data...");
    FirebaseModuleManagerController::Instance->Ask(
        {online::Method::GET, "/v1/config"}, [this](const online::Answer& answer) {
            if (answer.isGood()) return activate(answer.body);
            if (answer.status != 429) return engine::log::info("<>===### Fetch failed: ", answer.status);
            IsFetchThrotted = true;
            engine::log::info("<>===### Fetch throttled for ", answer.retryAfter, " s");
        });
}

void RemoteConfigController::activate(const std::string& fetched) {
    const auto answer = engine::json::fromText<online::ConfigAnswer>(fetched);
    if (!answer) return engine::log::error("<>===### The remote values can't be read");
    fetched_.clear();
    for (const online::Setting& setting : answer->settings) fetched_[setting.name] = setting.value;
    IsFetchSuccessful = true;
    IsFetchThrotted = false;
    GetBotTrophiesRange(GAME_SETTING::BOT_TROPHIES_RANGE->least, GAME_SETTING::BOT_TROPHIES_RANGE->most);
    engine::log::info("<>===### Current Data");
    for (const online::RemoteValue& known : online::kRemoteValues)
        engine::log::info("<>===### ", known.name, ": ", value(known.name));
}

void RemoteConfigController::GetBotTrophiesRange(int& min, int& max) const {
    min = number("trophies_min");
    max = number("trophies_max");
}

std::vector<std::string> RemoteConfigController::GetPhotonSettingBestRegion() const {
    return engine::split(value("Photon_Setting_Zone"), ';');
}

// "regions" is "eu=https://eu.example.org;asia=https://asia.example.org".
std::string RemoteConfigController::GetRegionAddress(const std::string& region) const {
    for (const std::string& entry : engine::split(value("regions"), ';'))
        if (entry.starts_with(region + "=")) return entry.substr(region.size() + 1);
    return {};
}

bool RemoteConfigController::IsIdentityElsewhere(const std::string& kind) const {
    const auto kinds = engine::split(value("identities_elsewhere"), ' ');
    return std::ranges::find(kinds, kind) != kinds.end();
}

std::vector<std::pair<std::string, float>> RemoteConfigController::GetWaitingBattleTimeInRegions() const {
    std::vector<std::pair<std::string, float>> times;
    for (const char* key : kWaitingTimes) times.emplace_back(key, static_cast<float>(number(key)));
    return times;
}

MatchmakingSettings RemoteConfigController::GetMatchmaking() const {
    return {GetPhotonSettingBestRegion(), GetWaitingBattleTimeInRegions(), GetOffsetLevel()};
}

std::array<std::string, 4> RemoteConfigController::GetRotationHeroes() const {
    return {value("HeroRotation1"), value("HeroRotation2"), value("HeroRotation3"), value("HeroRotation4")};
}
