/*
 * Measures battle time against the next due time and, once it is reached, sends a pair of titans
 * and moves clock and count on. In a battle in earnest both devices take this path, but only the
 * host sends the commands. The other one marks itself as waiting and does nothing more here until
 * the flag is taken back or it becomes the host. Initialize() has to come first, since the update
 * reads the battle and the times that it sets.
 */
#include "battle/session/TitanSpawnController.h"

#include <algorithm>

#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "design/DesignHelper.h"

namespace {
constexpr int kNoPendingTeam = -1111;  // no device waits for a team of its own
constexpr float kStartX = 4.5f, kStartY = 0.5f;
}  // namespace

void TitanSpawnController::Initialize(GameManagerController& battle) {
    battle_ = &battle;
    TitanBeginTime = DesignHelper::GetTitanTimeBeginSpawn();
    ContinuousTimeSpawn = DesignHelper::GetTitanTimeSpawn();
    TitanUpgradePercent = DesignHelper::GetTitanStateUpgrade() / 100;
    _State = TITAN_SPAWN_STATE::START;
}

void TitanSpawnController::UpdateTitanSpawn() {
    if (_IsWaitingFromServer && !battle_->GetIsHost()) return;  // a host who has left is waited for no longer
    float time = battle_->Pace.BattleTimeManager.BattleTime;
    float due = hasStarted() ? _SpawnTime + ContinuousTimeSpawn : TitanBeginTime;
    if (hasStarted()) secondsLeft_ = std::max(0.0f, due - time);
    if (time < due) return;

    const BattleSide* home = battle_->Sides.home();
    const BattleSide* enemy = battle_->Sides.enemy();
    if (battle_->kind().isInEarnest() && home && enemy) {
        if (battle_->GetIsHost()) {
            // With a flip of 1, home stands at x -4.5 and the enemy at 4.5; a flip of -1 swaps
            // them.
            const float homeX = -kStartX * battle_->GetFlipFromWorld().x;  // on the right after taking over
            SpawnTitan(home->MiniMap, home->ClientID, {homeX, kStartY});
            SpawnTitan(enemy->MiniMap, enemy->ClientID, {-homeX, kStartY});
        } else {
            _IsWaitingFromServer = true;
        }
        // Raised after both commands, so that the two titans carry the same number: 0 for the
        // first pair, as the count starts at -1, then 1. The waiting device counts too and can
        // take over with the right number.
        ++_NumberPowerStack;
    }
    // Reached even when no pair was sent, so the next due time is always counted from here.
    _SpawnTime = time;
    _State = TITAN_SPAWN_STATE::CONTINUE;
}

SOLDIER_CLASS TitanSpawnController::GetTitanSoldierClass(MINI_MAP map) {
    switch (map) {
        case MINI_MAP::HOLLY: return SOLDIER_CLASS::LEAFAGON;
        case MINI_MAP::ICE: return SOLDIER_CLASS::FREEZAGON;
        case MINI_MAP::SMUG: return SOLDIER_CLASS::SKELEGON;
        case MINI_MAP::VOLCANO: return SOLDIER_CLASS::MAGMAGON;
    }
    return SOLDIER_CLASS::NONE;
}

void TitanSpawnController::SpawnTitan(MINI_MAP map, const std::string& clientID, engine::Vec3 position) {
    battle_->NetworkServer_GC->SendCommandToServerPipeCommand(SpawnArmy{
        clientID, kNoPendingTeam, SOLDIER_RACE::TITAN, GetTitanSoldierClass(map), _NumberPowerStack + 1, position});
}
