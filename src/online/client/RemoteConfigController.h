#pragma once
// Values that the online service may change for every installed copy. Before they have come, and for those that the
// service doesn't set, the defaults hold.
#include <array>
#include <map>
#include <string>
#include <string_view>

#include "battle/session/NetworkManager.h"
#include "services/VornGameObject.h"

class RemoteConfigController : public VornGameObject {
public:
    void Initialize() { FetchData(); }
    void FetchData();

    bool IsFetchSuccessful = false;  // once, in this run
    bool IsFetchThrotted = false;    // the service has refused one since the last success: there were too many

    int GetNewestVersion() const { return number("GameVersion"); }
    std::string GetUpdateVersionUrl() const { return value("GameUrlUpdate"); }
    int GetOffsetLevel() const { return number("UserFindLevelHigherLower"); }
    void GetBotTrophiesRange(int& min, int& max) const;
    bool GetActiveUltimateRewardEvent() const { return number("event_ultimate_thanks_enable") > 0; }
    std::vector<std::string> GetPhotonSettingBestRegion() const;
    std::string GetRegionAddress(const std::string& region) const;  // of its service; empty: the one that is asked here
    bool IsIdentityElsewhere(const std::string& kind) const;        // "games", "social": another's page proves it
    std::vector<std::pair<std::string, float>> GetWaitingBattleTimeInRegions() const;  // "wait_time_us" and seconds
    MatchmakingSettings GetMatchmaking() const;                                        // all that a search needs
    std::array<std::string, 4> GetRotationHeroes() const;                              // design names, or "NONE"

private:
    std::string value(std::string_view key) const;
    int number(std::string_view key) const;  // 0 for what is none
    void activate(const std::string& fetched);

    std::map<std::string, std::string, std::less<>> fetched_;
};
