#include "battle/model/BattlePace.h"

#include <algorithm>

#include "battle/protocol/Command.h"
#include "engine/base/Step.h"
#include "names/UnitClass.h"
#include "names/VornUtil.h"

namespace {
constexpr float kClockPopIn = 0.5f;
constexpr float kLatestFall = 0.2f;  // a unit starts to fall at most so long after its team's countdown
constexpr float kFall = 0.3f;        // with a moment to settle
constexpr float kTitanLanding = 1.5f, kBurstFromShip = 1.02f, kSettleAfterRaise = 0.1f;
constexpr float kTutorialWait = 3;  // before the tutorial's battle starts, without a versus screen
}  // namespace

std::string TimeMananger::GetFullTime() const { return VornUtil::GetClockText(BattleTime); }

void BattlePace::onCommand(const Command& command, engine::Random& dice) {
    if (command.as<KingdomJoin>()) {
        const BattleSide* home = sides_.home();
        if (!home || !sides_.enemy() || saidReady_) return;
        saidReady_ = true;
        decide_(Ready{home->ClientID, home->Name});
    } else if (command.as<BattleReady>()) {
        hasBegun_ = true;
        if (!BattleTimeManager.Running)
            untilFight_ = sides_.Kind.isLesson() ? kTutorialWait : engine::kStep + kVersusSeconds;
    } else if (const auto* fight = command.as<KingdomStartBattle>()) {
        hasOpponent_ |= fight->ClientID != sides_.homeID();
    } else if (const auto* deploy = command.as<TeamStartDeploy>()) {
        hasOpponent_ |= deploy->ClientID != sides_.homeID();  // whatever he says
        startDropIn(*deploy, dice);
    } else if (command.as<BattleOver>()) {
        BattleTimeManager.Stop();
    }
}

void BattlePace::startDropIn(const TeamStartDeploy& deploy, engine::Random& dice) {
    DropIn team{deploy.ClientID, deploy.TeamID, {}, {}, {}, {}, {}};
    const BattleSide* side = sides_.find(team.ClientID);
    if (!side) return;

    if (deploy.Race == SOLDIER_RACE::TITAN && !sides_.Kind.isLesson()) {
        team.Landing = kTitanLanding;
    } else {
        Ser_Soldier design = side->design(deploy.Race, deploy.Class, deploy.Level);
        team.ClockPopIn = kClockPopIn;
        team.Countdown = design.Deploy_Time;
        if (deploy.Class == SOLDIER_CLASS::BOMB_SHIP_MINION) {
            team.Landing = kBurstFromShip;
        } else if (unitClass(deploy.Class).isMinion()) {
            team.Landing = design.RaiseFrameTimes + kSettleAfterRaise;
        } else {
            for (int i = 0; i < design.Size; ++i) team.UnitDelays.push_back(dice.real(0, kLatestFall));
            team.Landing = kFall;
            if (!team.UnitDelays.empty()) team.Landing += *std::ranges::max_element(team.UnitDelays);
        }
    }
    dropIns_.push_back(std::move(team));
}

const DropIn* BattlePace::dropIn(const std::string& clientID, int teamID) const {
    for (const DropIn& team : dropIns_)
        if (team.TeamID == teamID && team.ClientID == clientID) return &team;
    return nullptr;
}

void BattlePace::update(float updateTime) {
    if (untilFight_ > 0 && (untilFight_ -= updateTime) <= 0) startFight();
    for (std::size_t i = 0; i < dropIns_.size();) {
        DropIn& team = dropIns_[i];
        team.Age += updateTime;
        if (team.Age < team.ClockPopIn + team.Countdown + team.Landing) {
            ++i;
            continue;
        }
        decide_(DeployComplete{{team.ClientID, team.TeamID}});
        dropIns_.erase(dropIns_.begin() + static_cast<std::ptrdiff_t>(i));
    }
    BattleTimeManager.UpdateTime(updateTime);
}

void BattlePace::startFight() {
    decide_(ReadyToFight{sides_.homeID()});
    BattleTimeManager.StartRunning();
    sides_.startClocks();
}
