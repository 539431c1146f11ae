/*
 * Checks whether a side can afford a decision, then passes it on as a command by the road that
 * fits the side. This device's own side sends it towards the host and changes its own state here
 * at once, while another side's order is carried out directly on the host model. The short
 * overloads at the end fill in the home side.
 */
#include "battle/session/PlayerOrders.h"

#include "battle/session/BattleScript.h"
#include "battle/session/NetworkServerController.h"

bool deployArmy(GameManagerController& battle, const KingdomEconomy& side, SOLDIER_RACE race,
                SOLDIER_CLASS soldierClass, engine::Vec2 place, int pendingID) {
    const bool isHome = battle.GetIsHome(side.ClientID);
    // Only the home side must hold the card; for another side the price alone decides.
    if (isHome && !side.card(race, soldierClass)) return false;
    const int price = side.design(race, soldierClass).Cost;
    if (!side.canPay(price)) return false;
    // The x is turned from this device's view into the world's: with a flip of -1, a place at x 3
    // goes out as -3, while y stays.
    const SpawnArmy order{side.ClientID, pendingID,  race,
                          soldierClass,  side.Level, {place.x * battle.GetFlipFromWorld().x, place.y}};
    if (!isHome) {
        battle.NetworkServer_GC->ExecuteOnHost(order);
        return true;
    }
    // The side came in as const, so the payment goes through the battle's own home side.
    battle.Sides.home()->pay(price);
    battle.NetworkServer_GC->SendCommandToServerPipeCommand(order);
    if (battle.Opponent_GC) battle.Opponent_GC->OnPlayerDeplayUnit(race, soldierClass);
    if (battle.Script_GC) battle.Script_GC->tellDeploy({race, soldierClass}, place);
    return true;
}

bool upgradeKingdom(GameManagerController& battle, const KingdomEconomy& side, bool isOnCredit) {
    // Credit counts only in this check; the command carries nothing but the client id.
    if (battle.kind().isReplay() || !side.canUpgrade(isOnCredit)) return false;
    if (side.IsComputer) {
        // Everybody's road, except that the record holds only the host's answer.
        battle.NetworkServer_GC->Execute(battle.NetworkServer_GC->KeyFrameIndex, KingdomUpgrade{side.ClientID});
    } else if (!battle.GetIsHome(side.ClientID)) {
        battle.NetworkServer_GC->ExecuteOnHost(KingdomUpgrade{side.ClientID});
    } else {
        BattleSide& home = *battle.Sides.home();
        // Asked before anything is sent, so a refusal leaves both the host and this side
        // untouched.
        if (!home.ServerUpgradeAvaible) return false;
        battle.NetworkServer_GC->SendCommandToServerPipeCommand(KingdomUpgrade{side.ClientID});
        home.upgrade();
        if (battle.Script_GC) battle.Script_GC->tellUpgrade();
    }
    return true;
}

bool deployArmy(GameManagerController& battle, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, engine::Vec2 place,
                int pendingID) {
    const BattleSide* home = battle.Sides.home();
    // Without a home side the && stops before the pointer is followed, and the answer is false.
    return home && deployArmy(battle, *home, race, soldierClass, place, pendingID);
}

bool upgradeKingdom(GameManagerController& battle) {
    const BattleSide* home = battle.Sides.home();
    return home && upgradeKingdom(battle, *home);
}
