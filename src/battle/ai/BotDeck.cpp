#include "battle/ai/BotDeck.h"

#include <algorithm>

#include "battle/ai/AIDesigns.h"

CharacterSoldierKind drawKind(std::vector<CharacterSoldierKind>& pool, engine::Random& dice) {
    if (pool.empty()) return {};
    const auto drawn = pool.begin() + dice.below(0, static_cast<int>(pool.size()));
    const CharacterSoldierKind kind = *drawn;
    pool.erase(drawn);
    return kind;
}

std::vector<CharacterSoldierKind> counterDeck(std::span<const CharacterSoldierKind> player,
                                              std::vector<CharacterSoldierKind> pool, engine::Random& dice) {
    std::vector<CharacterSoldierKind> deck;
    for (const CharacterSoldierKind& card : player) {
        for (const CharacterSoldierKind& counter : countersOf(card.SoldierClass)) {
            const auto found = std::ranges::find(pool, counter.SoldierClass, &CharacterSoldierKind::SoldierClass);
            if (found == pool.end()) continue;
            deck.push_back(*found);
            pool.erase(found);
            break;
        }
    }
    while (deck.size() < player.size() && !pool.empty()) deck.push_back(drawKind(pool, dice));
    return deck;
}
