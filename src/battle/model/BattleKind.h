#pragma once
// What kind of battle this is. It is told when the battle begins; who needs to know asks the battle.
#include "names/Enumerations.h"

class BattleKind {
public:
    BattleKind() = default;
    explicit BattleKind(GAME_MODE mode) : mode_(mode) {}

    bool isOnline() const { return mode_ == GAME_MODE::ONLINE; }    // against another player
    bool isReplay() const { return mode_ == GAME_MODE::REPLAY; }    // of the history: nobody decides anything
    bool isLesson() const { return mode_ == GAME_MODE::TUTORIAL; }  // a new player's first battle
    bool isAgainstComputer() const { return mode_ == GAME_MODE::OFFLINE || isLesson(); }
    bool isInEarnest() const { return !isReplay() && !isLesson(); }  // titans come, and leaving has its price

private:
    GAME_MODE mode_ = GAME_MODE::ONLINE;
};
