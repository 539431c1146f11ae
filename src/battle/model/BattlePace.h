#pragma once
// Decides when the things happen that the host model waits for, and tells it: joined, ready, ready to fight, a team has
// dropped in. Hears every command that the views get and answers by itself, whether or not anything is drawn; views ask
// it how long their animations last. Its chance comes from World::pace.
#include <functional>
#include <string>
#include <vector>

#include "battle/model/BattleSide.h"
#include "engine/base/Random.h"

// Seconds of a running battle. There is no time limit.
class TimeMananger {
public:
    bool Running = false;
    float BattleTime = 0;

    void StartRunning() { Running = true; }
    void Stop() { Running = false; }
    void Reset(bool isRunning) { Running = isRunning, BattleTime = 0; }
    void UpdateTime(float updateTime) { BattleTime += Running ? updateTime : 0; }
    std::string GetFullTime() const;  // "05:09"
};

// How one team comes onto the field, in seconds: its clock pops in, counts down, and then the units land.
struct DropIn {
    std::string ClientID;
    int TeamID = 0;
    float ClockPopIn = 0, Countdown = 0;
    std::vector<float> UnitDelays;  // from the end of the countdown until each unit starts to fall
    float Landing = 0;              // from the end of the countdown until the team is complete

    float Age = 0;
};

class BattlePace {
public:
    using Decide = std::function<void(Command)>;  // brings a decision to the host

    BattlePace(BattleSides& sides, Decide decide) : sides_(sides), decide_(std::move(decide)) {}

    // Of the versus screen, from the moment both sides are ready.
    static constexpr float kVersusSeconds = 4.27f;

    void onCommand(const Command& command, engine::Random& dice);
    void update(float updateTime);
    // Both sides are ready: the versus screen or the fight is on, or over.
    bool hasBegun() const { return hasBegun_; }
    // The clock runs, and the opponent has come to the fight too: from now on the battle counts.
    bool isFightOn() const { return BattleTimeManager.Running && hasOpponent_; }
    // A team that is still dropping in, else null. There from the moment the views hear of the team.
    const DropIn* dropIn(const std::string& clientID, int teamID) const;

    TimeMananger BattleTimeManager;

private:
    void startDropIn(const TeamStartDeploy& deploy, engine::Random& dice);
    void startFight();

    BattleSides& sides_;
    Decide decide_;
    std::vector<DropIn> dropIns_;
    float untilFight_ = 0;  // seconds left of the versus screen
    bool saidReady_ = false, hasBegun_ = false, hasOpponent_ = false;
};
