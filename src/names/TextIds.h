#pragma once
// Ids of the texts that code asks for by name (DesignHelper::GetDesignText, and GetSoldierDesc for the …_DESC_ID).
#include <string_view>

struct LANGUAGE_TEXT_ID {
    using Text = std::string_view;

    static constexpr Text HUMAN_RACE_ID = "race human", ELF_RACE_ID = "race elf", ORC_RACE_ID = "race orc",
                          UNDEAD_RACE_ID = "race undead";

    // SWORDMAN_ID, SWORDMAN_DESC_ID and so on; some go by a second name.
#define UNIT(class, race, table, row, design, talent, name, description, ...) \
    static constexpr Text class##_ID = name, class##_DESC_ID = description;
#include "names/UnitClasses.def"
    static constexpr Text CENTAUR_ID = CENTAURUS_ID, WIND_RIDER_ID = WINGS_RIDER_ID, BOMBBATS_ID = BOMB_BAT_ID,
                          BOMBSHIP_ID = BOMB_SHIP_ID, CENTAUR_DESC_ID = CENTAURUS_DESC_ID,
                          BOMBBAT_DESC_ID = BOMB_BAT_DESC_ID, BOMBSHIP_DESC_ID = BOMB_SHIP_DESC_ID;

    static constexpr Text TUT_TEXT_1_ID = "tutorial text 1", TUT_TEXT_2_ID = "tutorial text 2";
    static constexpr Text XP_TOME_BOOK_DESCRIPTION_ID = "xp desc", TROPHY_TOME_BOOK_DESCRIPTION_ID = "trophy desc";
    // Titles and descriptions of the groups in the shop.
    static constexpr Text SHOP_TAB_TITLE_GOLDEN_AVATAR_ID = "golden avatar",
                          SHOP_TAB_TITLE_BOOK_OF_KNOWLEDGE_ID = "book xp",
                          SHOP_TAB_TITLE_BOOK_OF_TROPHY_ID = "book trophy",
                          SHOP_TAB_TITLE_TREASURE_OF_BOOK_ID = "book treasure", SHOP_TAB_TITLE_TERRAIN_ID = "terrain",
                          SHOP_TAB_TITLE_GEM_ID = "gem", SHOP_TAB_TITLE_STICKER_ID = "sticker",
                          SHOP_TAB_TITLE_DESC_AVATAR = "desc avatar", SHOP_TAB_TITLE_DESC_XP_BOOK = "desc xp book",
                          SHOP_TAB_TITLE_DESC_TROPHY_BOOK = "desc trophy book",
                          SHOP_TAB_TITLE_DESC_TERRAIN = "desc terrain", SHOP_TAB_TITLE_DESC_STICKER = "desc sticker",
                          SHOP_TAB_TITLE_DESC_TREASURE_TOME_BOOK = "desc treasure",
                          SHOP_TAB_TITLE_DESC_COIN = "coin title",
                          SHOP_TAB_TITLE_DESC_TALENT_STONE = "talent stone title";
    static constexpr Text DISCONNECT_WARNING_OTHER_PLAYER = "disconnect user",  // follows the player's name
        DISCONNECT_WARNING_WINNER = "disconnect winner",                        // follows that
        DISCONNECT_WARNING_OWN_PLAYER = "disconnect from game";
    // While friends look for each other.
    static constexpr Text FRIENDS_LINK = "friend link", FRIENDS_WORD = "friend word", FRIEND_SEARCH = "friend search",
                          FRIEND_IS_HERE = "friend here", GAME_IS_LOADING = "game loading",
                          FRIEND_WAITED_FOR = "friend waited for";
    static constexpr Text TITLE_LUCKY_REFILL = "title lucky refill", DESC_LUCKY_REFILL = "desc lucky refill";
};
