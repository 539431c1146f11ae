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
    virtual ~Player() = default;
    void update(GameManagerController& battle);

protected:
    // False when he cannot do it now.
    virtual bool deploy(GameManagerController& battle, const CharacterSoldierKind& card, engine::Vec2 place) = 0;
    virtual bool upgrade(GameManagerController& battle) = 0;
    int costOf(const CharacterSoldierKind& card, const BattleSide& side, int level);

private:
    engine::Vec2 somePlace(const CharacterSoldierKind& card);

    Side side_;
    Deck deck_;
    std::vector<Move> script_;
    std::size_t next_ = 0;
    engine::Random dice_;
    std::map<std::pair<SOLDIER_CLASS, int>, int> costs_;  // by level: asked for in every frame
    std::optional<CharacterSoldierKind> wish_;
    float savesUntil_ = 0;  // battle time; now and then he waits for an upgrade of his kingdom
};

// The player of this device.
class HomePlayer : public Player {
public:
    explicit HomePlayer(const BattleOptions& options) : Player(Side::HOME, options) {}

private:
    bool deploy(GameManagerController& battle, const CharacterSoldierKind& card, engine::Vec2 place) override;
    bool upgrade(GameManagerController& battle) override;
};

// An opponent who sits beside the host model, as the computer opponent does.
class AwayPlayer : public Player {
public:
    explicit AwayPlayer(const BattleOptions& options) : Player(Side::AWAY, options), options_(options) {}
    void join(GameManagerController& battle);
    void startFight(GameManagerController& battle);

private:
    bool deploy(GameManagerController& battle, const CharacterSoldierKind& card, engine::Vec2 place) override;
    bool upgrade(GameManagerController& battle) override;
    const BattleOptions& options_;
};
