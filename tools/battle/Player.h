#pragma once
// A player without hands: plays a script, or by a simple rule: a random card, as soon as it can be paid, at a random
// place of his half.
#include <map>
#include <optional>
#include <vector>

#include "battle/session/GameManagerController.h"
#include "engine/base/Random.h"
#include "tools/battle/BattleRun.h"

class Player {
public:
    Player(Side side, const BattleOptions& options);
    void update(GameManagerController& battle);

private:
    const KingdomEconomy& kingdom(GameManagerController& battle) const;
    // False when he cannot do it now.
    bool deploy(GameManagerController& battle, const CharacterSoldierKind& card, engine::Vec2 place);
    int costOf(const CharacterSoldierKind& card, const KingdomEconomy& kingdom);
    engine::Vec2 somePlace();

    Side side_;
    Deck deck_;
    std::vector<Move> script_;
    std::size_t next_ = 0;
    engine::Random dice_;
    std::map<std::pair<SOLDIER_CLASS, int>, int> costs_;  // by level: asked for in every frame
    std::optional<CharacterSoldierKind> wish_;
    float savesUntil_ = 0;  // battle time; now and then he waits for an upgrade of his kingdom
};

// An opponent who sits beside the host model, as the computer opponent does.
class AwayPlayer : public Player {
public:
    explicit AwayPlayer(const BattleOptions& options) : Player(Side::AWAY, options), options_(options) {}
    void join(GameManagerController& battle);
    void startFight(GameManagerController& battle);

private:
    const BattleOptions& options_;
};
