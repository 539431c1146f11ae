/*
 * Builds the list of all cards and the decks a player starts with. Only the classes are written
 * down here; cards() adds each one's race from the unit table, so the two cannot disagree.
 */
#include "foundation/Decks.h"

#include "foundation/UnitClass.h"

namespace {

template <std::size_t N>
std::array<CharacterSoldierKind, N> cards(const SOLDIER_CLASS (&classes)[N]) {
    std::array<CharacterSoldierKind, N> kinds;
    for (std::size_t i = 0; i < N; ++i) kinds[i] = {unitClass(classes[i]).Race, classes[i]};
    return kinds;
}

using enum SOLDIER_CLASS;

// Must stay above the values that copy it, since globals in one file are initialised in order. It
// needs at least kDeckSlots cards.
const auto kFirstDeck = cards({SWORDMAN, GUNNER, CAVALRY, GIANT, HUNTRESS});

// Fills every deck of the grid with one member of the first deck's cards, the race or the class.
template <class T>
EQUIPPMENT_SLOTS::Grid<T> firstDecks(T CharacterSoldierKind::*part) {
    EQUIPPMENT_SLOTS::Grid<T> grid;
    for (auto& deck : grid)
        for (int i = 0; i < kDeckSlots; ++i) deck[i] = kFirstDeck[i].*part;
    return grid;
}

}  // namespace

// The 27 must match the list, or this does not compile.
const std::array<CharacterSoldierKind, 27> ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS =
    cards({SWORDMAN,  GUNNER, GIANT,       CAVALRY,  PRIEST,   LANCER,      BALLOON,  GLADIATOR, HUNTRESS,
           CENTAURUS, DRUID,  TREANT,      GROVE,    ANGEL,    BEAST,       SPEARMAN, SHAMAN,    RIDER,
           AXE,       HORDE,  WINGS_RIDER, SKELETON, FLETCHER, NECROMANCER, DRAGON,   BOMB_BAT,  BOMB_SHIP});

engine::WorldValue<EQUIPPMENT_SLOTS::Grid<SOLDIER_RACE>> EQUIPPMENT_SLOTS::SOLDIER_RACES{
    firstDecks(&CharacterSoldierKind::SoldierRace)};
engine::WorldValue<EQUIPPMENT_SLOTS::Grid<SOLDIER_CLASS>> EQUIPPMENT_SLOTS::SOLDIER_CLASSES{
    firstDecks(&CharacterSoldierKind::SoldierClass)};
engine::WorldValue<std::array<CharacterSoldierKind, kDeckSlots>> PLAYER_SCENE_DATA::SLOTS{kFirstDeck};
