#pragma once
// Walks the units of the host model in list order: kingdoms, their teams, their units.
#include <type_traits>

#include "battle/model/HostServerGameManager.h"
#include "battle/model/ServerSoldier.h"

enum class UnitSide { ENEMY, OWN, BOTH };

// Which units a walk meets. As it stands: all that an ordinary attack can hurt.
struct UnitFilter {
    UnitSide Side = UnitSide::ENEMY;
    bool WallArchers = false;
    bool Deploying = false;
    bool Dead = false;
    SoldierTypes Types{SOLDIER_TYPE::GROUND, SOLDIER_TYPE::AIR, SOLDIER_TYPE::TOWER};

    bool accepts(const ServerTeamSoldier& team) const {
        return (WallArchers || team.TeamBestJob != SOLDIER_CLASS::BOW_MAN) &&
               (Deploying || team.State != TEAM_STATE::DEPLOY) && (Dead || team.State != TEAM_STATE::DEATH);
    }
    bool accepts(const ServerSoldier& soldier) const {
        return (Dead || soldier.State != SOLDIER_STATE::DEATH) && Types.contains(soldier.SoldierType);
    }
};

// Calls visit(unit) for each, seen from the side of `own`. The visitor may hurt, add and remove units; one that returns
// a bool ends the walk with false.
template <class Visit>
void walkUnits(const ServerKingdom& own, const UnitFilter& filter, Visit visit) {
    auto& kingdoms = own.GetHost().ServerKingdoms;
    for (std::size_t k = 0; k < kingdoms.size(); ++k) {
        ServerKingdom& kingdom = *kingdoms[k];
        if (filter.Side != UnitSide::BOTH && (&kingdom == &own) != (filter.Side == UnitSide::OWN)) continue;
        for (std::size_t t = 0; t < kingdom.TeamSoldiers.size(); ++t) {
            ServerTeamSoldier& team = *kingdom.TeamSoldiers[t];
            if (!filter.accepts(team)) continue;
            for (std::size_t s = 0; s < team.Soldiers.size(); ++s) {
                ServerSoldier& soldier = *team.Soldiers[s];
                if (!filter.accepts(soldier)) continue;
                if constexpr (std::is_same_v<std::invoke_result_t<Visit&, ServerSoldier&>, bool>) {
                    if (!visit(soldier)) return;
                } else {
                    visit(soldier);
                }
            }
        }
    }
}
