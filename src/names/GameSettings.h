#pragma once
// What the whole game reads directly: its limits, the names of its scenes and object tags. Settings that change stand
// in services/ChangingSettings.h.
#include <string_view>

#include "names/Enumerations.h"

namespace GAME_SETTING {
inline constexpr int MAX_LEVEL = 3;  // of a kingdom; also the number of talent choices of a unit kind
inline constexpr int MAX_PLAYER_LEVEL = 15, MAX_CLAN_LEVEL = 15;
inline constexpr ::LANGUAGE LANGUAGE = ::LANGUAGE::ENGLISH;
inline constexpr bool IS_USE_POOLING_SYSTEM = true;  // battle views reuse units, projectiles and short effects
inline constexpr int MAX_SAVE_USED_STICKER = 6;
inline constexpr int REQUIRE_LEVEL_TOURNAMENT = 0;  // below it the tournament tab shows the level it needs
inline constexpr int TARGET_FPS = 50;
// Players of different versions don't meet, and a newer one in the remote configuration asks for an update.
inline constexpr int LASTEST_VERSION = 23;
inline constexpr int NUMBER_BATTLES_TO_UPLOAD_TO_STORAGE = 3;
inline constexpr int TOTAL_BATTLE_TO_RATING_GAME = 10;  // a negative number never asks for a rating

// The kind that the thank-you code brings.
inline constexpr SOLDIER_RACE ULTIMATE_THANKYOU_SOLDIER_RACE = SOLDIER_RACE::HUMAN;
inline constexpr SOLDIER_CLASS ULTIMATE_THANKYOU_SOLDIER_CLASS = SOLDIER_CLASS::GIANT;
inline constexpr SOLDIER_SKIN_TYPE ULTIMATE_THANKYOU_SOLDIER_SKIN_TYPE = SOLDIER_SKIN_TYPE::ULTIMATE;
}  // namespace GAME_SETTING

struct SCENE_NAME {
    static constexpr std::string_view MENU = "Menu";
    static constexpr std::string_view GAMEPLAY = "GameScene";
    static constexpr std::string_view REPLAY = "ReplayScene";
    static constexpr std::string_view SPLASH = "Splash";
    static constexpr std::string_view TUT_GAMEPLAY = "TutorialGameScene", TUT_MENU = "TutorialMenuScene";
};

struct GAME_TAG {
    static constexpr std::string_view SOLDIER = "Soilder", BACKGROUND = "Background";
    static constexpr std::string_view REVIEW_UNIT = "ReviewUnit";
    static constexpr std::string_view REVIEW_DUMMY = "ReviewDummy";
    static constexpr std::string_view REVIEW_LAND = "ReviewLand";
};
