/*
 * Supplies compile-time constants, grouped in structs that serve as mere scopes and hold no state.
 * Some strings are complete and can be handed on as they are; others are pieces that make a path
 * only when joined, as with units and stickers. The repetitive pairs come from two macros: CHEST
 * is used on the spot, while LOOK takes its rows from names/UnitClasses.def. All strings are views
 * of literals, so they may be kept for as long as the program runs. The colours at the end are
 * constants too, apart from sideColor, which chooses one by side.
 */
#pragma once
// Templates, skeletons, sprites and colours by the names that code, layouts and saved data share. What stands below
// "Unread" is asked for by nobody and needs no asset.
#include <string_view>

#include "engine/base/Vec.h"

// Paths of the resource store; assets/index.xml says what answers them.
struct GAME_PATH {
    using Text = std::string_view;

    // These strings are keys, so a change here has to be matched by the entry in the index that
    // answers it.
    static constexpr Text KINGDOM_PREFAB_PATH = "Prefabs/Kingdoms/Kingdom",
                          TEAM_PREFAB_PATH = "Prefabs/Kingdoms/TeamSoldier",
                          WATER_FOOT_PREFAB_PATH = "Prefabs/Effects/Particle/Water_footstep";
    static constexpr Text GUI_TOME_BOOK_DISPLAY_EFFECT = "Prefabs/GUI/Effects/TomeBookSelectedEffect";

    // Treasure chests. The treasure dialog tells them by the skeleton.
#define CHEST(name, path) \
    static constexpr Text name##_SKELETON_DATA_ASSET = path "_SkeletonData", name##_MATERIAL = path "_Material";
    // Each line makes two constants. This one gives DEFAULT_TREASURE_SKELETON_DATA_ASSET,
    // "Spines/BonusChest/treasure_level_SkeletonData", and DEFAULT_TREASURE_MATERIAL,
    // "Spines/BonusChest/treasure_level_Material". The path must be a string literal, because the
    // ending is attached by placing two literals side by side. Two chests must not share a path,
    // or the dialog could not tell them apart.
    CHEST(DEFAULT_TREASURE, "Spines/BonusChest/treasure_level")
    CHEST(TREASURE_XP_TOME_BOOK, "Spines/BonusChest/TreasureXp/treasure_exp")
    CHEST(TREASURE_TROPHY_TOME_BOOK, "Spines/BonusChest/TreasureTrophy/treasure_cup")
    CHEST(DAILY_TREASURE_LV1, "Spines/BonusChest/Chest_lv1/treasure_level")
    CHEST(DAILY_TREASURE_LV2, "Spines/BonusChest/Chest_lv2/treasure_level_02")
    CHEST(DAILY_TREASURE_LV3, "Spines/BonusChest/Chest_lv3/treasure_level_03")
#undef CHEST

    // The pieces of a unit's skeleton path; ResourceManager::GetSoldierSpineDataAssets puts them together.
    static constexpr Text SOLDIER_HUMAN_DATA_FOLDER_PATH = "Spines/Chars/Human",
                          SOLDIER_ELF_DATA_FOLDER_PATH = "Spines/Chars/Elf",
                          SOLDIER_ORC_DATA_FOLDER_PATH = "Spines/Chars/Orc",
                          SOLDIER_UNDEAD_DATA_FOLDER_PATH = "Spines/Chars/Undead",
                          SOLDIER_TITAN_DATA_FOLDER_PATH = "Spines/Chars/Titan",
                          SOLDIER_NONE_DATA_FOLDER_PATH = "Spines/Chars/None";  // the wall's archers
    // The normal look has an empty affix, so it can be joined like the others and needs no case of
    // its own.
    static constexpr Text SOLDIER_NORMAL_DATA_FOLDER_AFFIX = "", SOLDIER_GOLDEN_DATA_FOLDER_AFFIX = "_Golden",
                          SOLDIER_ULTIMATE_DATA_FOLDER_AFFIX = "_Ultimate";
    // Not interchangeable with the folder affixes above: a golden unit has "_Golden" in its folder
    // but "_Gold" in its file. Only the normal and ultimate affixes are the same in both.
    static constexpr Text SPINE_DATA_NORMAL_FILE_AFFIX = "", SPINE_DATA_GOLD_FILE_AFFIX = "_Gold",
                          SPINE_DATA_ULTIMATE_FILE_AFFIX = "_Ultimate";
    // The side appears twice in a path, as a folder without an underscore and as a part of the
    // file name with one.
    static constexpr Text SOLDIER_TEAM_BLUE_FOLDER_NAME = "Blue", SOLDIER_TEAM_RED_FOLDER_NAME = "Red",
                          SPINE_DATA_TEAM_BLUE_FILE_NAME = "_Blue", SPINE_DATA_TEAM_RED_FILE_NAME = "_Red";
    // The endings bring their own underscore, like the other parts of the file name, so they can
    // follow it directly. They differ from the "_SkeletonData" and "_Material" of chests and
    // stickers by the "_Ske" in front.
    static constexpr Text SPINE_DATA_MATERIAL_FILE_AFFIX = "_Ske_Material",
                          SPINE_DATA_SKELETON_ANIMATION_FILE_DATA_AFFIX = "_Ske_SkeletonData";
    // SPINE_DATA_SWORDMAN_FOLDER_NAME, SPINE_DATA_SWORDMAN_FILE_NAME and so on.
#define LOOK(class, folder, file, ...) \
    static constexpr Text SPINE_DATA_##class##_FOLDER_NAME = folder, SPINE_DATA_##class##_FILE_NAME = file;
#include "names/UnitClasses.def"

    // Sticker sets: a skeleton's path without its affix, and the small pictures.
    static constexpr Text SPINE_SKELETON_DATA_AFFIX = "_SkeletonData", SPINE_MATERIAL_AFFIX = "_Material";
    // Each needs one of the two affixes above. STICKER_AXE_SPINE_DATA with
    // SPINE_SKELETON_DATA_AFFIX becomes "Spines/Stickers/OrcAxe/emoticons_orc_SkeletonData". The
    // file names follow no common pattern, as "sticky_queen" and "emotion_text" show, so a path
    // cannot be worked out from the name of its set.
    static constexpr Text STICKER_TREANT_SPINE_DATA = "Spines/Stickers/ElfTreant/emoticons_elf",
                          STICKER_GUNNER_SPINE_DATA = "Spines/Stickers/HumanGunner/emoticons_human",
                          STICKER_AXE_SPINE_DATA = "Spines/Stickers/OrcAxe/emoticons_orc",
                          STICKER_QUEEN_SPINE_DATA = "Spines/Stickers/Queen/sticky_queen",
                          STICKER_TEXT_SPINE_DATA = "Spines/Stickers/Text/emotion_text";
    // The same five sets in the same order as the skeletons, but with folders of their own:
    // "ElfTreant" there is "Treant" here. A new set needs an entry in both lists.
    static constexpr Text STICKER_TREANT_AVATAR_PACK_PATH = "Images/Stickers/Treant/TreantStickers",
                          STICKER_GUNNER_AVATAR_PACK_PATH = "Images/Stickers/Gunner/GunnerStickers",
                          STICKER_AXE_AVATAR_PACK_PATH = "Images/Stickers/Axe/AxeStickers",
                          STICKER_QUEEN_AVATAR_PACK_PATH = "Images/Stickers/Queen/QueenStickers",
                          STICKER_TEXT_AVATAR_PACK_PATH = "Images/Stickers/Text/TextStickers";

    static constexpr Text DESIGN_SCO_RESOURCE_PATH = "ScriptableObject";

    // Unread
    static constexpr Text GRASS_LAND_PATH = "Prefabs/BG_Detail/MapGrounds/GrassLandGround",
                          VOLCANO_PATH = "Prefabs/BG_Detail/MapGrounds/VolcanoGround",
                          ICEBERG_PATH = "Prefabs/BG_Detail/MapGrounds/IcebergGround",
                          SMUG_PATH = "Prefabs/BG_Detail/MapGrounds/SmugLandGround",
                          WEATHER_RAINNY = "Prefabs/BG_Detail/Weathers/Weather_Rainny",
                          WEATHER_SNOW = "Prefabs/BG_Detail/Weathers/Weather_Snowy",
                          WEATHER_SUNSHINE = "Prefabs/BG_Detail/Weathers/Weathers_Sunshine";
    static constexpr Text GUI_GEM_DISPLAY_EFFECT = "Prefabs/GUI/Effects/PremiumShopItemEffect";
    static constexpr Text SPINE_DATA_QUEEN_IN_GRASSLAND_PATH = "Spines/Chars/Queen/Grassland",
                          SPINE_DATA_QUEEN_IN_ICEBERG_PATH = "Spines/Chars/Queen/Iceberg",
                          SPINE_DATA_QUEEN_IN_SMUGLAND_PATH = "Spines/Chars/Queen/Smugland",
                          SPINE_DATA_QUEEN_IN_VOCALNO_PATH = "Spines/Chars/Queen/Vocalno",
                          SPINE_DATA_QUEEN_TEAM_BLUE_FOLDER = "Blue", SPINE_DATA_QUEEN_TEAM_RED_FOLDER = "Red",
                          SPINE_DATA_QUEEN_IN_GRASSLAND_AFFIX = "", SPINE_DATA_QUEEN_IN_ICEBERG_AFFIX = "_iceberg",
                          SPINE_DATA_QUEEN_IN_SMUGLAND_AFFIX = "_orc", SPINE_DATA_QUEEN_IN_VOCALNO_AFFIX = "_volcano";
};

// Bare sprite names without a folder, unlike the paths in GAME_PATH, so they go to a getter that
// knows where to look. ShopTreasureTomeBookSlot, for one, passes its name to
// ResourceManager::GetMenuGUISprite. A name that occurs in both structs, such as
// TREASURE_TROPHY_TOME_BOOK, is a picture here and the beginning of a skeleton's or material's
// name there.
struct SPRITE_NAME_RESOURCE {
    using Text = std::string_view;

    // The number is the size of the trade, from 1 to 6. ShopPremiumTradingItemSlot does not read
    // these constants but joins "shop_coin_" and the size itself, so a picture that is renamed has
    // to be changed there as well. Size 4, for example, is the box of coins.
    static constexpr Text PREMIUM_TRADING_HANDFUL_OF_COINS = "shop_coin_1",
                          PREMIUM_TRADING_BUNDLE_OF_COINS = "shop_coin_2",
                          PREMIUM_TRADING_SACK_OF_COINS = "shop_coin_3", PREMIUM_TRADING_BOX_OF_COINS = "shop_coin_4",
                          PREMIUM_TRADING_CHEST_OF_COINS = "shop_coin_5",
                          PREMIUM_TRADING_MEGA_CHEST_OF_COINS = "shop_coin_6";
    // The strings say gem, yet the shop shows these pictures for talent stones; gems are what the
    // player pays with. The slot builds these names from the size, too.
    static constexpr Text PREMIUM_TRADING_HANDFUL_OF_TALENT_STONE = "shop_gem_1",
                          PREMIUM_TRADING_BUNDLE_OF_TALENT_STONE = "shop_gem_2",
                          PREMIUM_TRADING_SACK_OF_TALENT_STONE = "shop_gem_3",
                          PREMIUM_TRADING_BOX_OF_TALENT_STONE = "shop_gem_4",
                          PREMIUM_TRADING_CHEST_OF_TALENT_STONE = "shop_gem_5",
                          PREMIUM_TRADING_MEGA_CHEST_OF_TALENT_STONE = "shop_gem_6";
    // The picture and the skeleton of a chest need not share a file name. The trophy chest is
    // "treasure_cup" in both, but the XP chest is "treasure_level" here and "treasure_exp" in its
    // skeleton's path, where "treasure_level" belongs to the default chest.
    static constexpr Text TREASURE_XP_TOME_BOOK = "treasure_level", TREASURE_TROPHY_TOME_BOOK = "treasure_cup";
    static constexpr Text USED_STICKER = "clock";
    // Small pictures of the loading screens.
    static constexpr Text SPLASH_SCREEN_DEFAULT = "SplashScreen_Default_mini",
                          SPLASH_SCREEN_ICEBERG = "SplashScreen_Iceberg_mini",
                          SPLASH_SCREEN_SMUGLAND = "SplashScreen_Smugland_mini",
                          SPLASH_SCREEN_VOCALNO = "SplashScreen_Vocalno_mini";

    // Unread
    static constexpr Text DAILY_TREASURE = "treasure_wood",
                          DAILY_DIALOG_ACTIVE_BACKGROUND = "Rounded Rectangle 38 copy",
                          DAILY_DIALOG_DISABLE_BACKGROUND = "board_daily_reward_disable",
                          DAILY_TREASURE_LV_1 = "treasure_lv1", DAILY_TREASURE_LV_2 = "treasure_lv2",
                          DAILY_TREASURE_LV_3 = "treasure_lv3", DAILY_BG_NORMAL = "flag_red",
                          DAILY_BG_DISABLE = "flag_gray", DAILY_SLOT_LOCK_REWARD = "lock_dailyreward";
    static constexpr Text VIP_LEVEL_1 = "vip1", VIP_LEVEL_2 = "vip2", VIP_LEVEL_3 = "vip3", VIP_LEVEL_4 = "vip4",
                          VIP_LEVEL_5 = "vip5";
    static constexpr Text ULTIMATE_REWARD_GIFT = "event_icon", ULTIMATE_REWARD_GIFT_DISABLE = "event_icon_disable";
};

// Effects that hang on a unit while a debuff lasts: name of the template, of the pool entry and of the child object.
struct BUFF_EFFECT_PREFAB_NAME {
    // As one string serves all three uses, a template cannot be renamed alone: the pool entry and
    // the child would still be sought under the old name.
    static constexpr std::string_view ATTACK_DOWN_DEBUFF_NAME = "AttackDownBuffAvatar";
    static constexpr std::string_view SLOW_DOWN_DEBUFF_NAME = "BombSlowEffect";
};

// Tints of what was hit or broken on the battlefield.
struct CUSTOME_COLOR {
    // Parts run from 0 to 1, with alpha last, and all three tints are opaque. Equal parts make the
    // two greys, 0.57 being the lighter; the fence turns brown because red outweighs green and
    // green outweighs blue.
    static constexpr engine::Color FenceBreak{0.32f, 0.219f, 0.145f, 1}, FenceWallSmoking{0.57f, 0.57f, 0.57f, 1},
        WallBreak{0.5f, 0.5f, 0.5f, 1};
};

// The sides on the battlefield, brighter than `team` in the style sheets. Blue is also the lighter one, for players who
// tell them apart by little else.
constexpr engine::Color sideColor(bool isHome) { return engine::Color::rgb(isHome ? 0x4db8ff : 0xee1a12); }
