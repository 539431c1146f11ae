#pragma once
// When a player has gone on with two devices at once, neither's copy holds all of it.
#include "profile/SavedPlayerData.h"

struct Kingdom {
    SavedPlayerData profile;
    PlayerDecks decks;
    FIELDS(profile, decks)
};

// Adds what has changed here since both were as `before`, but for what Shares.h has.
void addOwnChanges(const Kingdom& before, const Kingdom& own, Kingdom& other);
