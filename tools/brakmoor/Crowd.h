#pragma once
// Fills a battle with random teams, always for the smaller side, as long as there are fewer units on the field than
// asked for: to look at a full battle, and to measure it. The home side also raises its kingdom when it can.
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/session/GameManagerController.h"
#include "battle/session/NetworkServerController.h"
#include "battle/session/PlayerOrders.h"
#include "engine/pictures/Figure.h"
#include "engine/scene/Resources.h"
#include "names/UnitClass.h"
#include "services/ResourceManager.h"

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
        if (!battle || !battle->Pace.BattleTimeManager.Running || battle->IsCompleteBattle) return;
        upgradeKingdom(*battle);
        const KingdomManagerClient& views = *KingdomManagerClient::current();
        const int home = units(views.HomeKingdom()), enemy = units(views.EnemyKingdom());
        if (home + enemy < size_)
            deploy(*battle, home <= enemy ? *battle->Sides.home() : *battle->Sides.enemy());
        else if (!std::exchange(isPacked_, true))
            packPictures();
    }

    static int units() {
        const KingdomManagerClient* views = KingdomManagerClient::current();
        return views ? units(views->HomeKingdom()) + units(views->EnemyKingdom()) : 0;
    }

private:
    // As a battle does with the units of its two decks, here with all who may come.
    void packPictures() {
        for (int i = 0; i < engine::enumCount<SOLDIER_CLASS>; ++i)
            for (const bool isEnemy : {false, true})
                if (const UnitClass& unit = unitClass(static_cast<SOLDIER_CLASS>(i)); unit.isCard())
                    figures_.push_back(engine::share<engine::Figure>(ResourceManager::GetSoldierSpineDataAssets(
                        unit.Race, unit.Class, isEnemy, SOLDIER_SKIN_TYPE::NORMAL)));
        KingdomManagerClient::current()->packPictures();
    }
    static int units(const ClientKingdom* side) {
        int count = 0;
        if (side)
            for (const ClientTeamSoldier* team : side->Army) count += static_cast<int>(team->Soldiers.size());
        return count;
    }
    void deploy(GameManagerController& battle, const BattleSide& side) {
        const UnitClass* unit;
        do unit = &unitClass(static_cast<SOLDIER_CLASS>(dice_.below(1, engine::enumCount<SOLDIER_CLASS>)));
        while (!unit->isCard());
        float x = dice_.real(0.6f, 2.2f) * (side.IsHome ? -1.0f : 1.0f), y = dice_.real(-1.8f, 1.6f);
        battle.NetworkServer_GC->ExecuteOnHost(
            SpawnArmy{side.ClientID, 0, unit->Race, unit->Class, side.Level, {x, y}});
    }

    int size_;
    bool isPacked_ = false;
    std::vector<std::shared_ptr<const engine::Figure>> figures_;
    engine::Random dice_{7};
};
