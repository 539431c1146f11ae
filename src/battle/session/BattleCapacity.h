#pragma once
// What a battle can hold. A host decides his battle, but he tells of no more than this, or it would bring the other
// player's device to a stand.
#include <map>
#include <string>
#include <utility>

struct PipeCommand;

class BattleCapacity {
public:
    // Counts what the group brings at this time (seconds). False when no battle can have it.
    bool holds(const PipeCommand& group, double time);

private:
    std::map<std::pair<std::string, int>, int> living_;  // teams by side and id
    int teams_ = 0;                                      // all of them
    // What has come and time has not made room for yet.
    double newTeams_ = 0, arrows_ = 0, lastTime_ = 0;
};
