#pragma once
// Decks for the computer's side.
#include <span>
#include <vector>

#include "engine/base/Random.h"
#include "names/CharacterSoldierKind.h"

// Takes one of them out of the pool; an empty kind when it is empty.
CharacterSoldierKind drawKind(std::vector<CharacterSoldierKind>& pool, engine::Random& dice);

// For each card of the player's the best answer that the pool has, each one once, filled up with random ones. Shorter
// when the pool is too small.
std::vector<CharacterSoldierKind> counterDeck(std::span<const CharacterSoldierKind> player,
                                              std::vector<CharacterSoldierKind> pool, engine::Random& dice);
