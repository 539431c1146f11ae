#pragma once
// The host model of a battle on its own: two sides that have joined, nobody deployed, no clock running. What it tells
// the views is kept as text.
//
//   HostBattle battle;
//   ServerSoldier& unit = battle.add(battle.home, plainUnit(), {0, 0.5f});
//   battle.run(1);
//   EXPECT_EQ(battle.told({20}), "20 1 2 0");
#include <string>
#include <vector>

#include "battle/model/HostServerGameManager.h"
#include "battle/model/ServerSoldier.h"
#include "battle/protocol/CommandText.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Step.h"

// A plain unit of round figures: strikes for 10, 0.3 s after its round of 1 s; the whole blow takes 0.6 s.
inline Ser_Soldier plainUnit() {
    Ser_Soldier unit;
    unit.Level = 1;
    unit.Race = SOLDIER_RACE::HUMAN;
    unit.JobClass = SOLDIER_CLASS::SWORDMAN;
    unit.Hp = 100;
    unit.MinDamage = 10;
    unit.Attack_Speed = 1;
    unit.AttackDealDamageFrameIndex = 0.3f;
    unit.AttackFrames = 0.6f;
    unit.Speed = 1;
    unit.Range = 0.2f;
    unit.RangeFind = 3;
    unit.RangeBack = 0.5f;
    unit.Target_Types = {SOLDIER_TYPE::GROUND};
    unit.Mass = 1;
    unit.BoundRange = unit.PhysicsBodySizeRadius = 0.1f;
    return unit;
}

class HostBattle : private IModelSurroundings {
public:
    explicit HostBattle(std::uint64_t seed = 1) : chance(seed), host(*this), home(join("1")), enemy(join("2")) {}

    ServerKingdom& join(const std::string& clientID) {
        KingdomJoin side;
        side.ClientID = clientID;
        side.Name = "Player " + clientID;
        return host.CreateNewServerKingdom(side);
    }

    // A team that waits to be deployed; the first unit stands at the place, the others on it.
    ServerTeamSoldier& addTeam(ServerKingdom& side, const Ser_Soldier& unit, engine::Vec3 place, int size = 1) {
        Ser_TeamController team;
        team.ClientID = side.ClientID;
        team.TeamID = side.TeamCount;
        team.PositionX = place.x;
        team.PositionY = place.y;
        team.Soldiers.assign(static_cast<std::size_t>(size), unit);
        for (int i = 0; i < size; ++i) {
            team.Soldiers[i].ClientID = side.ClientID;
            team.Soldiers[i].TeamID = side.TeamCount;
            team.Soldiers[i].SoldierID = i;
        }
        return *side.AddNewArmy(team);
    }
    // One unit that looks for its enemies at once.
    ServerSoldier& add(ServerKingdom& side, const Ser_Soldier& unit, engine::Vec3 place) {
        ServerTeamSoldier& team = addTeam(side, unit, place);
        team.SetFightState(false);
        return *team.Soldiers[0];
    }

    void step() {
        host.UpdateGame(engine::kStep);
        for (std::size_t i = 0; i < calls_.size(); ++i) {  // a call may add others
            calls_[i].first -= engine::kStep;
            if (calls_[i].first <= 0 && calls_[i].second) std::exchange(calls_[i].second, nullptr)();
        }
        std::erase_if(calls_, [](const auto& call) { return !call.second; });
        seconds += engine::kStep;
    }
    void run(float time) {
        for (int i = 0, steps = engine::roundToInt(time / engine::kStep); i < steps; ++i) step();
    }
    // Steps until the condition holds; false when it never does.
    template <class Condition>
    bool runUntil(Condition condition, float longest = 60) {
        for (float end = seconds + longest; !condition(); step())
            if (seconds > end) return false;
        return true;
    }

    // What the model has told since the last time.
    std::vector<Command> commands() { return std::exchange(told_, {}); }
    // The same as text: "21 1 2 0 …; 36 1 2 0", only the given commands if any.
    std::string told(std::initializer_list<int> only = {}) {
        std::string all;
        for (const Command& command : commands()) {
            const int id = static_cast<int>(command.id());
            if (only.size() && std::find(only.begin(), only.end(), id) == only.end()) continue;
            if (!all.empty()) all += "; ";
            appendWords(all, command);
        }
        return all;
    }

private:
    void report(Command&& command) override { told_.push_back(std::move(command)); }
    void after(float time, std::function<void()> call) override { calls_.emplace_back(time, std::move(call)); }
    engine::Random& dice() override { return chance; }
    bool standsLeft(const std::string& clientID) const override { return clientID == "1"; }
    float titanPower() const override { return powerOfTitans; }

    std::vector<Command> told_;
    std::vector<std::pair<float, std::function<void()>>> calls_;

public:
    engine::log::Capture log;
    engine::Random chance;
    HostServerGameManager host;
    ServerKingdom &home, &enemy;  // "1" on the left, "2" on the right
    float seconds = 0, powerOfTitans = 0;
};
