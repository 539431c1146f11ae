/*
 * Keeps the lookup keys of shop, connection and lucky refill texts in one place, so that code need
 * not spell them out. The values are keys and not the words shown, so a changed value must also
 * change in the texts.
 */
#pragma once
// Ids of the texts that code asks for by name (DesignHelper::GetDesignText). Those of units stand in UnitClasses.def.
#include <string_view>

// The spaces and small letters belong to the keys.
struct LANGUAGE_TEXT_ID {
    // Titles and descriptions of the groups in the shop.
    static constexpr std::string_view SHOP_TAB_TITLE_GOLDEN_AVATAR_ID = "golden avatar";
    static constexpr std::string_view SHOP_TAB_TITLE_BOOK_OF_KNOWLEDGE_ID = "book xp";
    static constexpr std::string_view SHOP_TAB_TITLE_BOOK_OF_TROPHY_ID = "book trophy";
    static constexpr std::string_view SHOP_TAB_TITLE_TREASURE_OF_BOOK_ID = "book treasure";
    static constexpr std::string_view SHOP_TAB_TITLE_TERRAIN_ID = "terrain";
    static constexpr std::string_view SHOP_TAB_TITLE_GEM_ID = "gem";
    static constexpr std::string_view SHOP_TAB_TITLE_STICKER_ID = "sticker";
    // A description's key cannot be derived from its title's: golden avatar goes with desc avatar,
    // but book xp with desc xp book. Each needs its own constant.
    static constexpr std::string_view SHOP_TAB_TITLE_DESC_AVATAR = "desc avatar";
    static constexpr std::string_view SHOP_TAB_TITLE_DESC_XP_BOOK = "desc xp book";
    static constexpr std::string_view SHOP_TAB_TITLE_DESC_TROPHY_BOOK = "desc trophy book";
    static constexpr std::string_view SHOP_TAB_TITLE_DESC_TERRAIN = "desc terrain";
    static constexpr std::string_view SHOP_TAB_TITLE_DESC_STICKER = "desc sticker";
    static constexpr std::string_view SHOP_TAB_TITLE_DESC_TREASURE_TOME_BOOK = "desc treasure";
    // The keys for coins and talent stones end in title, unlike the descriptions above, which
    // begin with desc.
    static constexpr std::string_view SHOP_TAB_TITLE_DESC_COIN = "coin title";
    static constexpr std::string_view SHOP_TAB_TITLE_DESC_TALENT_STONE = "talent stone title";
    static constexpr std::string_view DISCONNECT_WARNING_OTHER_PLAYER = "disconnect user";  // follows the player's name
    static constexpr std::string_view DISCONNECT_WARNING_OWN_PLAYER = "disconnect from game";
    static constexpr std::string_view TITLE_LUCKY_REFILL = "title lucky refill";
    static constexpr std::string_view DESC_LUCKY_REFILL = "desc lucky refill";
};
