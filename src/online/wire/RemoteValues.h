#pragma once
// Values that the service may change for every installed copy. Until they have come, and for those that it doesn't set,
// the game has these.
#include <string_view>

namespace online {

struct RemoteValue {
    enum Kind {
        TEXT,
        NUMBER,  // 0 or more
        DIFFERENCE,
        UNIT,    // its design name, or "NONE"
        LINK,    // for the player's browser
        CODES,   // of regions: "us;eu"
        PLACES,  // the services of regions: "eu=https://eu.example.org;asia=https://asia.example.org"
        PAGES,   // "https://play.example.org;https://eu.example.org"
    };
    std::string_view name, standard;
    Kind kind;
};

inline constexpr RemoteValue kRemoteValues[] = {
    {"PhotonSerVerID", "", RemoteValue::TEXT},
    {"GameVersion", "0", RemoteValue::NUMBER},  // a desktop with a lower LASTEST_VERSION asks for the new one
    {"GameUrlUpdate", "", RemoteValue::LINK},   // where it is
    {"UserFindLevelHigherLower", "3", RemoteValue::NUMBER},
    {"trophies_min", "-25", RemoteValue::DIFFERENCE},
    {"trophies_max", "25", RemoteValue::DIFFERENCE},
    {"event_ultimate_thanks_enable", "0", RemoteValue::NUMBER},
    {"Photon_Setting_Zone", "us", RemoteValue::CODES},
    {"wait_time_us", "30", RemoteValue::NUMBER},
    {"wait_time_eu", "30", RemoteValue::NUMBER},
    {"wait_time_asia", "30", RemoteValue::NUMBER},
    {"HeroRotation1", "NONE", RemoteValue::UNIT},
    {"HeroRotation2", "NONE", RemoteValue::UNIT},
    {"HeroRotation3", "NONE", RemoteValue::UNIT},
    {"HeroRotation4", "NONE", RemoteValue::UNIT},
    {"regions", "", RemoteValue::PLACES},
    {"pages", "", RemoteValue::PAGES},  // which may play at this service though another one offers them
};

}  // namespace online
