#include "battle/session/BattleCapacity.h"

#include <algorithm>

#include "battle/session/PipeCommandController.h"

namespace {
// Of 10,000 battles the fullest had 53 teams, and the wildest 26 new ones in ten seconds, which a line that was cut
// brings in a moment.
constexpr int kMostTeams = 150, kMostInFrame = 19;
constexpr double kMostAtOnce = 60, kEverySecond = 4;
}  // namespace

bool BattleCapacity::holds(const PipeCommand& group, double time) {
    atOnce_ = std::max(atOnce_ - (time - lastTime_) * kEverySecond, 0.0);
    lastTime_ = time;
    int inFrame = 0;
    for (const Command& command : group.CommandListInFrame) {
        if (const auto* team = command.as<TeamStartDeploy>()) {
            ++living_[{team->ClientID, team->TeamID}];
            ++teams_, ++atOnce_, ++inFrame;
        } else if (const auto* dead = command.as<TeamDeath>()) {
            const auto team = living_.find({dead->Team.ClientID, dead->Team.TeamID});
            if (team == living_.end()) continue;
            if (--team->second == 0) living_.erase(team);
            --teams_;
        }
    }
    return teams_ <= kMostTeams && inFrame <= kMostInFrame && atOnce_ <= kMostAtOnce;
}
