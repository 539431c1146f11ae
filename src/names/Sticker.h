#pragma once
// A small animated emote that a player sends in a battle.
#include <string>
#include <string_view>

#include "engine/base/Fields.h"
#include "names/Enumerations.h"

struct Sticker {
    STICKER_SET SetID = STICKER_SET::USED_STICKERS;
    std::string AnimNameID;  // names the animation, its small picture and the sticker in messages
    FIELDS(SetID, AnimNameID)
    bool operator==(const Sticker&) const = default;
};

// By set: those of the units, the texts and the queen.
struct STICKER_ANIM_NAME_ID {
    static constexpr std::string_view ANGRY = "angry", BRAVO = "bravo", CRY = "cry", HAPPY = "happy",
                                      SURPRISE = "surprise", TAUNT = "taunt";
    static constexpr std::string_view GOOD_GAME = "goodgame", GOODLUCK = "goodluck", LOL = "lol", OKAY = "okay",
                                      WELL_PLAYED = "wellplayed", WHOOPS = "Whoops";
    static constexpr std::string_view CHANH_CHOE = "01_chanhchoe", LO_SO = "02_loso", BUC_MINH = "03_bucminh",
                                      KE_BAY = "04_kebay", LA_LANG = "05_lalang", NU_QUYEN = "06_nuquyen";
};
