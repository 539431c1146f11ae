#pragma once
// What the whole game reads directly: its limits, the mode it runs in, the names of its scenes and object tags.
#include <string>
#include <string_view>

#include "engine/scene/World.h"
#include "names/Enumerations.h"

struct GAME_SETTING {
    static constexpr int MAX_LEVEL = 3;  // of a kingdom; also the number of talent choices of a unit kind
    static constexpr int MAX_PLAYER_LEVEL = 15, MAX_CLAN_LEVEL = 15;
    static constexpr ::LANGUAGE LANGUAGE = ::LANGUAGE::ENGLISH;
    static constexpr bool IS_USE_POOLING_SYSTEM = true;  // battle views reuse units, projectiles and short effects
    static constexpr int MAX_SAVE_USED_STICKER = 6;
    static constexpr int REQUIRE_LEVEL_TOURNAMENT = 0;  // below it the tournament tab shows the level it needs
    static constexpr int TARGET_FPS = 50;
    // Players of different versions don't meet, and a newer one in the remote configuration asks for an update.
    static constexpr int LASTEST_VERSION = 23;
    static constexpr int NUMBER_BATTLES_TO_UPLOAD_TO_STORAGE = 3;
    static constexpr int TOTAL_BATTLE_TO_RATING_GAME = 10;  // a negative number never asks for a rating

    // The kind that the thank-you code brings.
    static constexpr SOLDIER_RACE ULTIMATE_THANKYOU_SOLDIER_RACE = SOLDIER_RACE::HUMAN;
    static constexpr SOLDIER_CLASS ULTIMATE_THANKYOU_SOLDIER_CLASS = SOLDIER_CLASS::GIANT;
    static constexpr SOLDIER_SKIN_TYPE ULTIMATE_THANKYOU_SOLDIER_SKIN_TYPE = SOLDIER_SKIN_TYPE::ULTIMATE;

    // The mode of the battle that runs or comes next.
    static inline engine::WorldValue<::GAME_MODE> GAME_MODE{::GAME_MODE::ONLINE};

    // Settings of an installation. An empty code refuses every input, an empty address opens nothing.
    static inline engine::WorldValue<std::string> ULTIMATE_THANK_YOU_CODE{"QZ4815"};
    static inline engine::WorldValue<std::string> MAKER_LINK;  // our own page
    static inline engine::WorldValue<std::string> FACEBOOK_LINK;
    static inline engine::WorldValue<std::string> PLAY_STORE_URL;
};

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
