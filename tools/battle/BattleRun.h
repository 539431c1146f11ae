#pragma once
// One whole battle without a window, as fast as the machine can. The program `battle`, the benchmark and the recorded
// battles of the tests all run it.
#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/World.h"
#include "names/CharacterSoldierKind.h"
#include "profile/SavedBattle.h"

class AwayPlayer;
class GameManagerController;
class Player;
struct Command;

using Deck = std::array<CharacterSoldierKind, 5>;

enum class Side { HOME, AWAY };

// A move of a scripted player. It waits until he can pay for it, and the next one waits behind it.
struct Move {
    float time = 0;  // battle seconds
    Side side = Side::HOME;
    std::optional<CharacterSoldierKind> card;  // none: a kingdom upgrade
    engine::Vec2 place;                        // world units; home is on the left
};

struct BattleOptions {
    std::uint64_t seed = 1;
    int level = 1;  // of both players
    Deck deck = {{{SOLDIER_RACE::HUMAN, SOLDIER_CLASS::SWORDMAN},
                  {SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GUNNER},
                  {SOLDIER_RACE::HUMAN, SOLDIER_CLASS::CAVALRY},
                  {SOLDIER_RACE::HUMAN, SOLDIER_CLASS::GIANT},
                  {SOLDIER_RACE::ELF, SOLDIER_CLASS::HUNTRESS}}};
    std::optional<Deck> opponent;  // none: the computer opponent
    MINI_MAP map = MINI_MAP::HOLLY;
    std::vector<Move> script;  // in the order of time; a side without moves plays by a simple rule
    float limit = 600;         // battle seconds
    bool isShown = false;      // with the views that a player sees
    bool isPaid = false;       // changes the profile and goes into the history, as a shown one always does
    bool isWritten = true;     // the report has the battle's commands as text
};

// The same with a level, a land and both players' cards at random.
BattleOptions randomBattle(BattleOptions battle, engine::Random& dice);

struct BattleReport {
    std::string winner = "none";  // "home", "away", or "none" at the limit
    float seconds = 0;            // of the battle's clock
    int scoreHome = 0, scoreAway = 0;
    std::int64_t steps = 0;
    double timesRealTime = 0;
    SavedBattleData commands;  // of one that is written
    SavedBattleResultData result;
    // Faults that ended nothing.
    int failures = 0;      // caught and logged
    int endlessTeams = 0;  // stood where they were for a minute
    bool isBotStuck = false;

    std::size_t streamBytes() const;
    std::string hash() const;  // of the commands
    std::string text() const;  // one line of JSON
};

// Gets every command of the stream.
using CommandLog = std::function<void(double time, std::uint32_t frame, const Command& command)>;

// A battle to be stepped by hand, in a world of its own that is the current one while this lives.
class HeadlessBattle {
public:
    explicit HeadlessBattle(const BattleOptions& options, const CommandLog& log = {});
    ~HeadlessBattle();
    bool step();  // one frame; false once the battle is over or has reached its limit

    engine::World& world() { return world_; }
    GameManagerController& battle() { return *battle_; }
    float seconds() const;  // of the battle's clock

private:
    BattleOptions options_;
    engine::World world_;
    engine::World::Use use_;
    CommandLog log_;
    GameManagerController* battle_;
    std::unique_ptr<Player> home_;
    std::unique_ptr<AwayPlayer> away_;
    bool isFighting_ = false;
};

// Plays one to its end.
BattleReport runBattle(const BattleOptions& options, const CommandLog& log = {});
