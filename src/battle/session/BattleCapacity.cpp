#include "battle/session/BattleCapacity.h"

#include <algorithm>

#include "battle/session/PipeCommandController.h"

namespace {
// Of 10,000 battles the fullest had 53 teams, and the wildest 26 new ones and 100 arrows of volleys in ten seconds. A
// line that was cut brings all that in a moment.
constexpr int kMostTeams = 150, kMostNewInFrame = 19;
constexpr double kMostNewTeams = 60, kNewTeamsASecond = 4;
constexpr double kMostArrows = 500, kArrowsASecond = 50;
}  // namespace

bool BattleCapacity::holds(const PipeCommand& group, double time) {
    const double passed = time - std::exchange(lastTime_, time);
    newTeams_ = std::max(newTeams_ - passed * kNewTeamsASecond, 0.0);
    arrows_ = std::max(arrows_ - passed * kArrowsASecond, 0.0);
    int newInFrame = 0;
    for (const Command& command : group.CommandListInFrame) {
        if (const auto* team = command.as<TeamStartDeploy>()) {
            ++living_[{team->ClientID, team->TeamID}];
            ++teams_, ++newTeams_, ++newInFrame;
        } else if (const auto* dead = command.as<TeamDeath>()) {
            const auto living = living_.find({dead->Team.ClientID, dead->Team.TeamID});
            if (living == living_.end()) continue;
            if (--living->second == 0) living_.erase(living);
            --teams_;
        } else if (const auto* volley = command.as<FletcherTargets>()) {
            arrows_ += static_cast<double>(volley->Places.size());
        } else if (const auto* pair = command.as<HuntressTargets>()) {
            arrows_ += static_cast<double>(pair->Places.size());
        }
    }
    return teams_ <= kMostTeams && newInFrame <= kMostNewInFrame && newTeams_ <= kMostNewTeams &&
           arrows_ <= kMostArrows;
}
