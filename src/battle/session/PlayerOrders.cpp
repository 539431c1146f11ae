#include "battle/session/PlayerOrders.h"

#include "battle/session/BattleScript.h"
#include "battle/session/NetworkServerController.h"
#include "names/GameSettings.h"

bool deployArmy(GameManagerController& battle, SOLDIER_RACE race, SOLDIER_CLASS soldierClass, engine::Vec2 place,
                int pendingID) {
    BattleSide* home = battle.Sides.home();
    if (!home || !home->card(race, soldierClass)) return false;
    if (!home->StaminaManager.SpendStamina(home->design(race, soldierClass).Cost)) return false;
    battle.NetworkServer_GC->SendCommandToServerPipeCommand(SpawnArmy{
        home->ClientID, pendingID, race, soldierClass, home->Level, {place.x * battle.GetFlipFromWorld().x, place.y}});
    if (battle.Opponent_GC) battle.Opponent_GC->OnPlayerDeplayUnit(race, soldierClass);
    if (battle.Script_GC) battle.Script_GC->tellDeploy({race, soldierClass}, place);
    return true;
}

bool upgradeKingdom(GameManagerController& battle) {
    BattleSide* home = battle.Sides.home();
    if (!home || battle.IsIntoReplayMode() || home->Level >= GAME_SETTING::MAX_LEVEL || !home->ServerUpgradeAvaible ||
        !home->UpgradeManager.ReadyToUpgrade(home->StaminaManager.GetCurrentStamina()))
        return false;
    battle.NetworkServer_GC->SendCommandToServerPipeCommand(KingdomUpgrade{home->ClientID});
    home->upgrade();
    if (battle.Script_GC) battle.Script_GC->tellUpgrade();
    return true;
}
