#pragma once
// A small animated emote that a player sends in a battle.
#include <string>

#include "engine/Fields.h"
#include "foundation/Enumerations.h"

struct Sticker {
    STICKER_SET SetID = STICKER_SET::USED_STICKERS;
    std::string AnimNameID;  // names the animation, its small picture and the sticker in messages
    FIELDS(SetID, AnimNameID)
    bool operator==(const Sticker&) const = default;
};
