#pragma once
// Templates, sprites and colours that code asks for by name. What belongs to one unit class stands in UnitClasses.def.
#include <array>
#include <string_view>

#include "engine/Vec.h"

struct GAME_PATH {
    static constexpr std::string_view KINGDOM_PREFAB_PATH = "Prefabs/Kingdoms/Kingdom";
    static constexpr std::string_view TEAM_PREFAB_PATH = "Prefabs/Kingdoms/TeamSoldier";
    static constexpr std::string_view WATER_FOOT_PREFAB_PATH = "Prefabs/Effects/Particle/Water_footstep";
    static constexpr std::string_view GUI_TOME_BOOK_DISPLAY_EFFECT = "Prefabs/GUI/Effects/TomeBookSelectedEffect";
    // The looks of a treasure chest.
    static constexpr std::string_view TREASURE_TROPHY_TOME_BOOK_SKELETON_DATA_ASSET =
        "Spines/BonusChest/TreasureTrophy/treasure_cup_SkeletonData";
    static constexpr std::string_view TREASURE_TROPHY_TOME_BOOK_MATERIAL =
        "Spines/BonusChest/TreasureTrophy/treasure_cup_Material";
    static constexpr std::string_view DAILY_TREASURE_LV1_SKELETON_DATA_ASSET =
        "Spines/BonusChest/Chest_lv1/treasure_level_SkeletonData";
    static constexpr std::string_view DAILY_TREASURE_LV2_SKELETON_DATA_ASSET =
        "Spines/BonusChest/Chest_lv2/treasure_level_02_SkeletonData";
    static constexpr std::string_view DAILY_TREASURE_LV3_SKELETON_DATA_ASSET =
        "Spines/BonusChest/Chest_lv3/treasure_level_03_SkeletonData";
};

struct SPRITE_NAME_RESOURCE {
    // Trades of gems for coins and then for talent stones, in the order of their shop items.
    static constexpr std::array<std::string_view, 12> PREMIUM_TRADING = {
        "shop_coin_1", "shop_coin_2", "shop_coin_3", "shop_coin_4", "shop_coin_5", "shop_coin_6",
        "shop_gem_1",  "shop_gem_2",  "shop_gem_3",  "shop_gem_4",  "shop_gem_5",  "shop_gem_6"};
    static constexpr std::string_view TREASURE_XP_TOME_BOOK = "treasure_level";
    static constexpr std::string_view TREASURE_TROPHY_TOME_BOOK = "treasure_cup";
    static constexpr std::string_view USED_STICKER = "clock";
    // Small pictures of the loading screens, by MINI_MAP.
    static constexpr std::array<std::string_view, 4> SPLASH_SCREENS = {
        "SplashScreen_Default_mini", "SplashScreen_Iceberg_mini", "SplashScreen_Smugland_mini",
        "SplashScreen_Vocalno_mini"};
};

// Effects that hang on a unit while a debuff lasts: name of the template, of the pool entry and of the child object.
struct BUFF_EFFECT_PREFAB_NAME {
    static constexpr std::string_view ATTACK_DOWN_DEBUFF_NAME = "AttackDownBuffAvatar";
    static constexpr std::string_view SLOW_DOWN_DEBUFF_NAME = "BombSlowEffect";
};

// Tints of what was hit or broken on the battlefield.
struct CUSTOME_COLOR {
    static constexpr engine::Color FenceBreak{0.32f, 0.219f, 0.145f, 1}, FenceWallSmoking{0.57f, 0.57f, 0.57f, 1},
        WallBreak{0.5f, 0.5f, 0.5f, 1};
};
