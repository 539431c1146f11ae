#include "battle/session/BattleCapacity.h"

#include "battle/session/PipeCommandController.h"

// Of 10,000 battles the fullest had 53 teams, and the wildest 26 new ones and 100 arrows of volleys in ten seconds. A
// line that was cut brings all that in a moment.
bool BattleCapacity::holds(const PipeCommand& group, double time) {
    constexpr int kMostTeams = 150, kMostNewInFrame = 19;
    int newTeams = 0;
    std::size_t arrows = 0;
    for (const Command& command : group.CommandListInFrame) {
        if (const auto* team = command.as<TeamStartDeploy>()) {
            ++living_[{team->ClientID, team->TeamID}];
            ++teams_, ++newTeams;
        } else if (const auto* dead = command.as<TeamDeath>()) {
            const auto living = living_.find({dead->Team.ClientID, dead->Team.TeamID});
            if (living == living_.end()) continue;
            if (--living->second == 0) living_.erase(living);
            --teams_;
        } else if (const auto* volley = command.as<FletcherTargets>()) {
            arrows += volley->Places.size();
        } else if (const auto* pair = command.as<HuntressTargets>()) {
            arrows += pair->Places.size();
        }
    }
    const bool isSlowEnough =
        newTeams_.take(newTeams, 60, 4, time) && arrows_.take(static_cast<double>(arrows), 500, 50, time);
    return isSlowEnough && teams_ <= kMostTeams && newTeams <= kMostNewInFrame;
}
