#pragma once
// The battle model that decides everything. Lives on the device that hosts; steps the kingdoms, carries out the
// players' decisions, keeps the score and ends the battle. What it does to the views leaves it as commands.
#include <cstring>
#include <memory>
#include <string>
#include <vector>

#include "battle/model/IModelSurroundings.h"
#include "battle/model/ServerKingdom.h"
#include "battle/protocol/BattleSnapshot.h"
#include "battle/protocol/Command.h"

// Where all units stand, for the question who touches whom. It is asked for every pair in every frame, so it is
// answered for four at a time.
class UnitPlaces {
public:
    void clear() { xs_.clear(), ys_.clear(), radii_.clear(), units_.clear(); }
    std::size_t size() const { return units_.size(); }
    void add(ServerSoldier& unit, float radius);  // its place is set next
    void move(std::size_t index, engine::Vec2 place) { xs_[index] = place.x, ys_[index] = place.y; }

    // Calls visit(unit) for each whose body touches that circle, in the order of adding. Nobody may move meanwhile.
    template <class Visit>
    void touching(engine::Vec2 place, float radius, Visit visit) const {
        for (std::size_t i = 0; i < units_.size(); i += kWidth) {
            const Floats x = at(xs_, i) - place.x, y = at(ys_, i) - place.y, reach = at(radii_, i) + radius;
            const auto isFar = x * x + y * y > reach * reach;  // all bits set where it is so
            const Halves far = reinterpret_cast<const Halves&>(isFar);
            if ((far[0] & far[1]) == -1) continue;
            for (std::size_t k = 0; k < kWidth; ++k)
                if (!isFar[k]) visit(*units_[i + k]);
        }
    }

private:
    static constexpr std::size_t kWidth = 4;
    using Floats __attribute__((vector_size(16), may_alias)) = float;
    using Halves __attribute__((vector_size(16), may_alias)) = long long;

    static Floats at(const std::vector<float>& values, std::size_t index) {
        Floats floats;
        std::memcpy(&floats, values.data() + index, sizeof floats);
        return floats;
    }

    std::vector<float> xs_, ys_, radii_;  // filled up to full groups, with places that nobody touches
    std::vector<ServerSoldier*> units_;
};

class HostServerGameManager {
public:
    explicit HostServerGameManager(IModelSurroundings& surroundings);
    ~HostServerGameManager();

    IModelSurroundings& surroundings() const { return surroundings_; }
    void UpdateGame(float updateTime);
    // One decision of a player. Unknown kingdoms and teams are ignored, and so is what is no decision.
    void ExcuteCommand(const Command& command);

    ServerKingdom* GetKingdom(const std::string& clientID) const;
    ServerKingdom* GetEnemyKingdom(const std::string& clientID) const;  // the first other one
    void OnPillarDestroy(const std::string& clientID, const std::string& attackerClientID);
    void OnKingdomCrush(const std::string& clientID);
    KingdomManagerJSONData GetHostNetworkData() const;
    // A team that the model itself calls in, with the talents of its kingdom's deck.
    void UseSpawnCommand(const std::string& clientID, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level,
                         engine::Vec3 position);
    // With its buildings, archers and cannon.
    ServerKingdom& CreateNewServerKingdom(const KingdomJoin& join);

    std::vector<std::unique_ptr<ServerKingdom>> ServerKingdoms;  // in the order of joining
    bool IsCompleteBattle = false;                               // no longer stepped
    // Of all that stood on the field when the frame began, without the archers on the walls; in list order.
    UnitPlaces Places;

private:
    void collectUnitPlaces();
    void execute(const KingdomJoin& join);
    void execute(const Ready& input);
    void execute(const ReadyToFight& input);
    void execute(const DeployComplete& input);
    void execute(const SpawnArmy& input);
    void execute(const KingdomUpgrade& input);
    void execute(const StaminaProcess& input);

    IModelSurroundings& surroundings_;
    int _NumberClientReady = 0;
};
