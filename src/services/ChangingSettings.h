#pragma once
// The settings that change: each device has its own.
#include <string>

#include "engine/scene/World.h"
#include "names/Enumerations.h"

namespace GAME_SETTING {

// The mode of the battle that runs or comes next.
inline engine::WorldValue<::GAME_MODE> GAME_MODE{::GAME_MODE::ONLINE};

// How far the computer's trophies may lie from the player's. The remote configuration may set other limits.
struct TrophiesRange {
    int least = -25, most = 25;
};
inline engine::WorldValue<TrophiesRange> BOT_TROPHIES_RANGE;

// Settings of an installation. An empty code refuses every input, an empty address opens nothing.
inline engine::WorldValue<std::string> ULTIMATE_THANK_YOU_CODE{"QZ4815"};
inline engine::WorldValue<std::string> MAKER_LINK;  // our own page
inline engine::WorldValue<std::string> FACEBOOK_LINK;
inline engine::WorldValue<std::string> PLAY_STORE_URL;

}  // namespace GAME_SETTING
