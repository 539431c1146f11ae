#pragma once
// What a battle can hold. A host decides his battle, but he tells of no more than this, or it would bring the other
// player's device to a stand.
#include <map>
#include <string>
#include <utility>

#include "engine/base/Allowance.h"

struct PipeCommand;

class BattleCapacity {
public:
    // Counts what the group brings at this time (seconds). False when no battle can have it.
    bool holds(const PipeCommand& group, double time);

private:
    std::map<std::pair<std::string, int>, int> living_;  // teams by side and id
    int teams_ = 0;                                      // all of them
    engine::Allowance newTeams_, arrows_;
};
