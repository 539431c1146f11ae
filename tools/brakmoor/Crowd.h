#pragma once
// Fills a battle with random teams of both sides, as long as there are fewer units on the field than asked for: to look
// at a full battle, and to measure it.
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/core/GameManagerController.h"
#include "battle/core/NetworkServerController.h"
#include "foundation/UnitClass.h"

class Crowd : public engine::Component {
public:
    explicit Crowd(int size) : size_(size) {}
    static void add(engine::World& world, int size) {
        engine::SceneObject& object = world.create("Crowd");
        object.keep();
        object.add<Crowd>(size);
    }

    void update(float) override {
        GameManagerController* battle = GameManagerController::Instance;
        if (!battle || !battle->Pace.BattleTimeManager.Running || battle->IsCompleteBattle || units() >= size_) return;
        for (BattleSide* side : {battle->Sides.home(), battle->Sides.enemy()}) deploy(*battle, *side);
    }

    static int units() {
        int count = 0;
        if (KingdomManagerClient* views = KingdomManagerClient::current())
            for (ClientKingdom* side : {views->HomeKingdom(), views->EnemyKingdom()})
                if (side)
                    for (ClientTeamSoldier* team : side->Army) count += static_cast<int>(team->Soldiers.size());
        return count;
    }

private:
    void deploy(GameManagerController& battle, const BattleSide& side) {
        const UnitClass* unit;
        do unit = &unitClass(static_cast<SOLDIER_CLASS>(dice_.below(1, engine::enumCount<SOLDIER_CLASS>)));
        while (!unit->isCard());
        float x = dice_.real(0.6f, 2.2f) * (side.IsHome ? -1.0f : 1.0f), y = dice_.real(-1.8f, 1.6f);
        battle.NetworkServer_GC->ExecuteOnHost(
            {COMMAND_ID::SPAWN_ARMY, {side.ClientID, 0, unit->Race, unit->Class, side.Level, x, y, 0.0f}});
    }

    int size_;
    engine::Random dice_{7};
};
